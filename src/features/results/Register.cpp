// The dialogs that end a level.
#include "core/SystemManager.h"
#include "features/results/AskMovesModel.h"
#include "features/results/DefeatDialog.h"
#include "features/results/ExitDialog.h"
#include "features/results/FinishLocationDialog.h"
#include "features/results/FriendDialogs.h"
#include "features/results/LoosingDialog.h"
#include "features/results/OverCombinationsDialog.h"
#include "features/results/VictoryDialog.h"
#include "framework/dialogs/DialogManager.h"

// Each dialog names its request type in DialogFor, as LoosingDialog does with OutOfMoves, so
// callers can open it by that request without its class.
void registerResults(SystemManager& systemManager) {
    // LoosingDialog uses this model without a null check, so it must be registered before that
    // dialog opens.
    systemManager.registerModel(std::make_shared<AskMovesModel>(systemManager));

    DialogManager& dialogs = *systemManager.dialogManager();
    dialogs.bind<VictoryDialog>();
    dialogs.bind<DefeatDialog>();
    dialogs.bind<LoosingDialog>();
    dialogs.bind<OvertakeFriendDialog>();
    dialogs.bind<BeatFriendRecordDialog>();
    dialogs.bind<FinishLocationDialog>();
    dialogs.bind<ExitDialog>();
    dialogs.bind<OverCombinationsDialog>();
}
