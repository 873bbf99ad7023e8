/*
 * Gives the panel its buttons and carries out what they do to the player's save, the level being
 * played and the map. Most cheats take a copy of the offline save, change a section and pass it to
 * one of the two applyCheatSave, which store it on the device and then let the server know if it
 * can be reached. The board's cheats work directly on the running level and do nothing without
 * one. The list of buttons has two states, the cheats and the dialogs, and is rebuilt when they
 * change.
 */
#include "developer/MobileCheatPanel.h"

#include "core/InternetChecker.h"
#include "core/Log.h"
#include "core/ObjectUtil.h"
#include "core/Preferences.h"
#include "core/SystemManager.h"
#include "developer/DialogsList.h"
#include "developer/LogWindow.h"
#include "features/promo/FakeIOSAdvertisementDialog.h"
#include "features/promo/OffersReward.h"
#include "features/promo/PromoDialogs.h"
#include "features/prompts/InactiveController.h"
#include "features/prompts/StartPopupController.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "game/LevelsModel.h"
#include "map/MapController.h"
#include "match3/view/TQGameFieldView.h"
#include "platform/machine/Machine.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "server/Timestamp.h"

#include <nlohmann/json.hpp>

using namespace saveSections;
using ObjectUtil::integer;

namespace {

// A step of another game, done and not yet paid for.
StepsVO sampleStep() {
    return {.id = 80,
            .quest = "level",
            .questCount = 10,
            .text = "<EN>Complete 9 levels and get a present!</EN>"
                    "<DE>Schaffe 9 Level und erhalte ein Geschenk!</DE>",
            .completeText = "<EN>You have earned a present!</EN>"
                            "<DE>Du hast dir ein Geschenk verdient!</DE>",
            .prizes = {{"coins", 30}}};
}

// An entry for a won level with one star. It gets the lowest score that was listed first for the
// level, or 0 if the level is unknown or has no targets.
Json passed(LevelsModel& levels, int id) {
    const auto level = levels.getLevelById(id);
    const int score = level && !level->scoreTargets.empty() ? level->scoreTargets.front() : 0;
    return {{"level", id}, {"score", score}, {"stars", 1}};
}

// No sum runs over, whatever the developer writes.
int sum(const Json& section, const std::string& key, int more) {
    // Added in 64 bits and then cut: 2147483000 and 1000 give 2147483647, while 5 and -20 give 0.
    const int64_t all = int64_t{integer(section, key)} + more;
    return static_cast<int>(std::clamp<int64_t>(all, 0, std::numeric_limits<int>::max()));
}

}

MobileCheatPanel::MobileCheatPanel(Stage& stage)
    : CoreMobileCheatPanel(stage),
      _log(std::make_shared<LogWindow>(stage)) {
    // Takes the place of the console that was set before, so the lines go to this window from here
    // on.
    Log::console = _log;
}

MobileCheatPanel::~MobileCheatPanel() {
    // The log lets go of the window, so that no line is written to it once the panel is gone.
    Log::console.reset();
}

std::vector<CoreMobileCheatPanel::Button> MobileCheatPanel::buttonsConfig() {
    if (_areDialogsShown)
        return dialogButtons();
    const Button gap{"------"};
    // The request is copied into the button's action, so it can be shown at each tap, long after
    // this list was made.
    const auto show = [this](ShowRequest dialog) {
        return [this, dialog] { systemManager().dialogManager()->show(dialog); };
    };
    return {
        {"Dialogs", [this] { showDialogs(true); }},
        {"Log",
         [this] {
             _log->setVisible(!_log->isVisible());
             build(); // the panel stays on top
         }},
        {"[.....] coins",
         [this] { askNumber("[.....] coins", "addcoinsval", [this](int n) { addCoins(n); }); }},
        {"Add [.....] resources",
         [this] {
             // The second question is asked from the answer to the first, and the type travels
             // along by value until the count is known.
             askNumber("[.....] resources type", "addResourcesTypeval", [this](int type) {
                 askNumber("[.....] resources count", "addResourcesCountval",
                           [this, type](int count) { addResources(type, count); });
             });
         }},
        gap,
        {"ResetCoins", [this] { setInProfile("coins", 0); }},
        {"ResetLives", [this] { resetLives(); }},
        gap,
        {"WIN_1", [this] { win(1); }},
        {"WIN_2", [this] { win(2); }},
        {"WIN_3", [this] { win(3); }},
        {"GOTO_1_MOVE", [this] { leaveOneMove(); }},
        {"+1 level", [this] { setLevel(integer(server().getOfflineSave()[PROFILE], "level") + 1); }},
        {"-1 level", [this] { setLevel(integer(server().getOfflineSave()[PROFILE], "level") - 1); }},
        {"[.....] level",
         [this] { askNumber("[.....] level", "setlevelval", [this](int n) { setLevel(n); }); }},
        {"completeAddLevelInLoc", [this] { passBranch(); }},
        {"centeredYourChest",
         [this] {
             // The developer counts locations from 1 and the map from 0, so 3 opens number 2; 0
             // and less open the first.
             askNumber("[.....] location", "addlocval", [this](int n) {
                 systemManager().getController<MapController>()->showLocationSafely(std::max(n, 1) - 1, true);
             });
         }},
        gap,
        {"TutorOff",
         [] { Machine::current().phone.alert({.title = "error", .text = "Tutorial is not finished :("}); }},
        {"Inactive", [this] { systemManager().getController<InactiveController>()->setInactiveTime(3); }},
        {"RegDate",
         [this] {
             // The field shows the time from the save, not the one written here last.
             ask(
                 "RegDate (enter timestamp)", "regdateval",
                 [this](const std::string& text) { setRegistration(text); },
                 ObjectUtil::toText(
                     ObjectUtil::getValueByKeys(server().getOfflineSave(), {PROFILE, "register"})));
         }},
        gap,
        {"SEND_LOG", [] { Log::sendMobileLog(); }},
        gap,
        {"don'tTapOutGameScreen", [this] { shakeBoard(); }},
        {"openFakeAdvertisement", show(SisterGameStrip{})},
        gap,
        {"ResetLocal", [this] { resetLocal(); }},
        {"ResetSoc", [this] { resetSocial(); }},
        {"DelFromMobServer", [this] { resetGuest(); }},
        {"PopupCrossPromo3", show(OffersPromo{})},
        {"PopupCrossPromoGreeting", show(OffersGreeting{{sampleStep()}})},
        {"clearStartPopupController", [this] { forgetStartPopups(); }},
        {"offer reward", [this] { OffersReward::give(systemManager(), {sampleStep()}); }},
    };
}

std::vector<CoreMobileCheatPanel::Button> MobileCheatPanel::dialogButtons() {
    std::vector<Button> buttons = {{"X", [this] { showDialogs(false); }}};
    // The list of examples is gone after the loop, so each action takes its own copy of the
    // request. The label can stay a pointer, as it points to a literal.
    for (const auto& [label, dialog] : dialogExamples(systemManager()))
        buttons.push_back(
            {label, [this, dialog = dialog] { systemManager().dialogManager()->show(dialog); }});
    return buttons;
}

void MobileCheatPanel::showDialogs(bool areShown) {
    // Set before build, which asks for the buttons anew and finds the list by this flag.
    _areDialogsShown = areShown;
    build();
}

GameServerManager& MobileCheatPanel::server() const {
    return systemManager().getController<ServerConnection>()->gameServerManager();
}

LevelsModel& MobileCheatPanel::levels() const {
    return *systemManager().getModel<LevelsModel>();
}

// Null while no level is played, so callers test it first. The model owns the board; don't keep
// the pointer.
GameFieldModel* MobileCheatPanel::board() const {
    return levels().gameSessionFieldModel().get();
}

// The answer comes after this call has returned, so done is moved into the function that waits for
// it. No range is checked here; that is up to done.
void MobileCheatPanel::askNumber(const char* title, const char* storeKey, std::function<void(int)> done) {
    ask(title, storeKey,
        [done = std::move(done)](const std::string& text) { done(ObjectUtil::toInteger(text)); });
}

// ---- The player

bool MobileCheatPanel::isServerThere() const {
    // A guest counts as having no server even when the internet is there.
    return InternetChecker::isInternetAvailable() && !server().isGuest();
}

// The part both applyCheatSave share. A guest's save goes through synchronize right away, as the
// requests for other players are skipped for guests.
void MobileCheatPanel::saveHere(const Json& sections) {
    server().saveOfflineSave(sections, true);
    if (server().isGuest())
        server().synchronize(nullptr, true);
}

// For changes that have no request of their own: the whole save is synchronized afterwards. The
// sections come by value, because the mark is added to them.
void MobileCheatPanel::applyCheatSave(Json sections) {
    if (isServerThere())
        sections[saveSections::LOST_CONNECTION] = "1"; // it holds what the server does not know
    saveHere(sections);
    server().syncOnline();
}

// For changes the server can make itself: it gets the method with its parameters, so the save
// needs no mark and no synchronization. Without a connection the change stays on the device. The
// answer is ignored.
void MobileCheatPanel::applyCheatSave(const Json& sections, const char* method, const Json& parameters) {
    saveHere(sections);
    if (isServerThere())
        server().sendRequestToSocialServer(method, parameters, [](const Json&) {});
}

void MobileCheatPanel::setInProfile(const char* key, const Json& value) {
    // The whole profile is copied and handed on with one value changed, so that its other values
    // stay in the section.
    Json profile = server().getOfflineSave()[PROFILE];
    profile[key] = value;
    applyCheatSave({{PROFILE, profile}});
}

void MobileCheatPanel::addCoins(int count) {
    setInProfile("coins", sum(server().getOfflineSave()[PROFILE], "coins", count));
}

void MobileCheatPanel::addResources(int type, int count) {
    Json save = server().getOfflineSave();
    // A reference into the copy, so the resources of other types go back along with the changed
    // one. A type without an entry is given one.
    Json& resources = object(save, "resources");
    const std::string key = std::to_string(type);
    resources[key] = sum(resources, key, count);
    applyCheatSave({{"resources", resources}});
}

void MobileCheatPanel::resetLives() {
    setInProfile("life", 0);
    // The save above is synchronized like any other; the lives are also set by a request of their
    // own.
    if (isServerThere())
        server().sendRequestToSocialServer("system/setlife", {{"life", 0}}, [](const Json&) {});
}

// All levels on the way count as won.
void MobileCheatPanel::setLevel(int level) {
    // Whatever is written or reached by the buttons of one step ends between 0 and MIN_LEVEL.
    level = std::clamp(level, 0, LevelsModel::MIN_LEVEL);
    Json save = server().getOfflineSave();
    Json& profile = object(save, PROFILE);
    Json wins = Json::array();
    // From 3 to 6 the levels 3, 4 and 5 are won. On the way down the loop does not run, so earlier
    // wins stay and only the number in the profile falls.
    for (int id = integer(profile, "level"); id < level; ++id)
        wins.push_back(passed(levels(), id));
    // list gives a reference into save, which is why save[USER_LEVELS] holds the new wins below.
    addLevels(list(save, USER_LEVELS), wins);
    profile["level"] = level;
    applyCheatSave({{PROFILE, profile}, {USER_LEVELS, save[USER_LEVELS]}}, "system/setlevel",
                   {{"level", level}});
}

void MobileCheatPanel::setRegistration(const std::string& text) {
    const int written = ObjectUtil::toInteger(text);
    // A text that gives 0 means now. The same time goes into the save and to the server.
    const int64_t time = written != 0 ? written : Timestamp::time();
    Json profile = server().getOfflineSave()[PROFILE];
    profile["register"] = time;
    applyCheatSave({{PROFILE, profile}}, "system/setregdate", {{"regDate", time}});
}

// ---- The level that is played, and the map

void MobileCheatPanel::win(int stars) {
    if (!board())
        return;
    const std::vector<int>& targets = board()->scoreTargets();
    // stars has to be 1 to 3, as it picks the target: 2 takes targets[1]. A level with fewer than
    // three targets is won with 0 points.
    const int points = targets.size() < 3 ? 0 : targets[stars - 1];
    systemManager().getController<GameController>()->gameWin(points, stars);
}

void MobileCheatPanel::leaveOneMove() {
    if (board())
        board()->setCount(1);
}

void MobileCheatPanel::shakeBoard() {
    // Null on every screen but the game's, and even there the board or its view may be missing.
    auto* screen = dynamic_cast<GameScreen*>(systemManager().screenManager()->currentScreen());
    if (screen && screen->board() && screen->board()->view())
        screen->board()->view()->shake(3);
}

void MobileCheatPanel::passBranch() {
    constexpr int COUNT = 5;
    // Without a current location the id may be negative; then the first one is taken.
    const int location = std::max(0, systemManager().getController<MapController>()->currentLocationId());
    Json save = server().getOfflineSave(), wins = Json::array();
    // Five levels beyond those of the main way: location 0 gets MIN_LEVEL + 1 to MIN_LEVEL + 5,
    // and location 2 starts at 3 * MIN_LEVEL + 1.
    for (int level = 1; level <= COUNT; ++level)
        wins.push_back(passed(levels(), (location + 1) * LevelsModel::MIN_LEVEL + level));
    addLevels(list(save, USER_LEVELS), wins);
    // Only stored on the device; unlike setLevel, no request follows here.
    server().saveOfflineSave({{USER_LEVELS, save[USER_LEVELS]}});
}

// ---- New beginnings

void MobileCheatPanel::resetLocal() {
    // The saves of all these networks are cleared, not just the one the player is signed in to,
    // before an empty save is written.
    for (const char* network : {"no", "vk", "ok", "mm", "fb"})
        server().offlineGameModel().clearSave(network);
    server().saveOfflineSave(Json::object());
}

void MobileCheatPanel::resetSocial() {
    // There is no authorized network whose save could be cleared, and resetGuest does this for
    // guests.
    if (server().isGuest())
        return;
    server().offlineGameModel().clearSave(server().socialNetworkCodeAuthorized());
    // With no sections to store, what counts is the request that resets the player on the server.
    applyCheatSave(Json::object(), "system/reset", Json::object());
}

void MobileCheatPanel::resetGuest() {
    // Clears only what is kept under "no"; the saves of the networks stay.
    server().offlineGameModel().clearSave("no");
    server().saveOfflineSave(Json::object(), true);
    server().synchronize(nullptr, false, true);
}

void MobileCheatPanel::forgetStartPopups() {
    // Two places are emptied: the stored preferences and what the controller itself holds.
    Preferences::clear();
    systemManager().getController<StartPopupController>()->clearShared();
}
