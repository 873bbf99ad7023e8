#include "features/results/OverCombinationsDialog.h"

#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ZButton.h"
#include "game/GameController.h"
#include "hud/motion/DialogTweenHelper.h"
#include "player/PlayerController.h"

void OverCombinationsDialog::assignView() {
    attach<ZButton>("BtnRestart").click([this] {
        GameController& game = *getController<GameController>();
        const MePlayerModel& player = getController<PlayerController>()->mePlayerModel();
        hide();
        if (player.hasLife() || player.isInfiniteLife())
            game.restartGame();
        else
            dialogManager()->show(BuyLife{.level = game.currentLevel(), .levelType = 0, .isReplay = true});
    });
}

void OverCombinationsDialog::onShowComplete() {
    DialogTweenHelper::animateButton(part("BtnRestart").shared_from_this());
}

void OverCombinationsDialog::baseCloseButton_onClick() {
    hide();
    getController<GameController>()->exitGame();
}
