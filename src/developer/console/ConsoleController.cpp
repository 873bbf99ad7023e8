/*
 * Scales the console for touch screens, stretches it over the stage's width and fills its menu and
 * its list of dialogs. The constructor sets the style, places the panel, follows later resizes and
 * then adds the entries. The examples of dialogs come from one function that runs when the list is
 * filled and again at each click. The two runs are matched by index alone, so it has to return the
 * same entries in the same order each time.
 */
#include "developer/console/ConsoleController.h"

#include "core/SystemManager.h"
#include "core/config/Device.h"
#include "developer/console/DebugConsole.h"
#include "features/presents/ViralQuest.h"
#include "features/shop/offers/OnePurchaseSaleDialogs.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/ResizeManager.h"
#include "hud/dialogs/SystemDialogs.h"
#include "platform/basics/Random.h"
#include "platform/display/Stage.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>
#include <random>

namespace {

// The label becomes the entry's key in DialogsList, which drops signs such as blanks, so labels
// must still differ without them: "DisconnectDialog True" is listed as "DisconnectDialogTrue".
struct DialogExample {
    const char *label, *tooltip;
    ShowRequest request;
};

// Made anew for each click, because the shop's items and the friends come later than the console.
std::vector<DialogExample> dialogExamples(SystemManager& systemManager) {
    const StuffShopModel& shop = systemManager.getController<ShopController>()->stuffShopModel();
    const auto& friends = systemManager.getController<PlayerController>()->appFriendIDVec();
    // Seeded anew in each call, so the victory dialog gets other numbers at each click.
    Random random(std::random_device{}());
    // Nothing may be left out depending on the state of the game, or the indexes kept by
    // listDialogs would point at other dialogs. That is why OvertakeFriend stays in the list with
    // an empty id when there are no friends.
    return {
        {"DisconnectDialog True", "DisconnectDialog", Disconnected{.isConnected = true}},
        {"DisconnectDialog False", "DisconnectDialog", Disconnected{}},
        {"AskLifeFriendDialog", "AskLifeFriendDialog", AskLives{}},
        {"ViralDialog", "ViralDialog", ViralQuest{}},
        {"InviteFriendDialog", "InviteFriendDialog", InviteFriends{}},
        {"AskResourceFriendDialog", "AskResourceFriendDialog", AskResources{}},
        {"LOSINGDIALOGMOVES", "LoosingDialogMoves", OutOfMoves{2, "plus5"}},
        {"DefeatDialog", "DefeatDialog", Defeat{1}},
        {"ExitGameDialog", "ExitGameDialog", ExitGame{}},
        {"OverCombinationsDialog", "OverCombinationsDialog", OverCombinations{}},
        {"MailDialog", "MailDialog", EventMail{}},
        {"ExitDialog", "ExitDialog", LeaveLevel{}},
        {"BuyLifesDialog", "BuyLifeDialog", BuyLife{}},
        {"FirstPaidDialog", "FirstPaidDialog", FirstPurchase{}},
        {"VIPDialog", "VIPDialog", BuyVip{shop.getVIP30DayStuffItemVO()}},
        {"BuyGoodsDialog", "BuyGoodsDialog", BuyGoods{shop.getAdditionalMovesStuffItemVO()}},
        {"FbConnectDialog", "FbConnectDialog", FbConnect{}},
        {"DailyDialog", "DailyDialog", DailyReward{}},
        {"BeatFriendRecordDialog", "BeatFriendRecordDialog",
         BeatFriendRecord{1, std::make_shared<const Json>(Json::array())}},
        {"RateGameDialog", "RateGameDialog", RateGame{}},
        {"ActionDialog", "ActionDialog", TimedAction{}},
        {"PermissionDialog", "PermissionDialog", AskPermission{}},
        {"CashShopDialog", "CashShopDialog", CashShop{}},
        {"FinishLocationDialog", "FinishLocationDialog", FinishLocation{1}},
        {"OvertakeFriend", "", OvertakeFriend{friends.empty() ? "" : friends.front(), 1}},
        {"winDialog", "",
         Victory{.level = random.between(0, 99),
                 .points = random.between(0, 10000),
                 .stars = random.between(1, 2)}},
    };
}

}

ConsoleController::ConsoleController(SystemManager& systemManager, DebugConsole& console)
    : _systemManager(systemManager),
      _console(console) {
    ResizeManager& resizeManager = *systemManager.resizeManager();
    // Windows keeps the default style. Elsewhere a scale of 0.5 gives a menu font of 50, a trace
    // font of 23, a scroll bar of 75 and a corner square of 50.
    if (const float scale = resizeManager.appScale(); !Device::isWindows())
        console.setStyle({.menuFontSize = 100 * scale,
                          .traceFontSize = 46 * scale,
                          .controlSize = 150 * scale,
                          .scalerSize = 10 * scale * DebugConsole::Style().scalerSize});
    placeConsole();
    // A resize changes the place alone; the sizes above keep the scale that was read at
    // construction.
    _resize = resizeManager.on(ResizeManager::RESIZE, [this] { placeConsole(); });
    console.addMenu(
        "sendMobileLog", [] { Log::sendMobileLog(); }, "sendMobileLog");
    listDialogs();
}

void ConsoleController::placeConsole() {
    // Leaves 5 at either side: a stage 1000 wide gives a panel 990 wide. The height of 200 is a
    // wish, which layOut raises if the menu needs more.
    _console.place({5, 20, Stage::current()->stageWidth() - 10, 200});
}

void ConsoleController::listDialogs() {
    const std::vector<DialogExample> examples = dialogExamples(_systemManager);
    for (size_t index = 0; index < examples.size(); ++index) {
        // Captures the index instead of the request, so that the request is built from the state
        // at the click. The system manager is held by reference and has to outlive the entry.
        const auto show = [&system = _systemManager, index] {
            system.dialogManager()->show(dialogExamples(system)[index].request);
        };
        _console.dialogsList().addDialogToList(examples[index].label, show, examples[index].tooltip);
    }
}
