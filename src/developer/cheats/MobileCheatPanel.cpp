/*
 * Supplies the buttons of the developer's panel and carries out what they do. Changes of coins,
 * resources, lives and level take one path: a section of the offline save is copied, altered and
 * given to applyCheatSave(), which keeps it on this device and, for an online player of a network,
 * also turns to the server. Buttons that need a value ask for it first and go on in the callback.
 * Winning, the last move and the shaking act on the running game instead and do nothing when no
 * level is there.
 */
#include "developer/cheats/MobileCheatPanel.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/config/Preferences.h"
#include "core/net/InternetChecker.h"
#include "core/utils/ObjectUtil.h"
#include "features/promo/PromoDialogs.h"
#include "features/promo/offers/OffersHelper.h"
#include "features/promo/sister/FakeIOSAdvertisementDialog.h"
#include "features/prompts/InactiveController.h"
#include "features/prompts/StartPopupController.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "game/LevelsModel.h"
#include "map/MapController.h"
#include "match3/view/TQGameFieldView.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "server/Timestamp.h"

#include <nlohmann/json.hpp>

using namespace saveSections;
using ObjectUtil::integer;

namespace {

// The text is the line's channel too.
void logCheat(const std::string& what) {
    Log::info("CHEAT!!! :: " + what);
}

// The scheme and the host of the offers' server.
std::string offersSite() {
    const std::string url = AppConfig::offerURL();
    return url.substr(0, url.find('/', std::string_view("https://").size()));
}

// A step of another game, not yet begun.
StepsVO sampleStep() {
    return {.step_id = 80,
            .quest = "level",
            .quest_count = 10,
            .image_icon = offersSite() + "/cdn/offers/104.png",
            .text_json = "<EN>Complete 9 levels and get a reward!</EN>\r\n"
                         "<RU>Пройди 9 уровней и получи награду!</RU>\r\n"
                         "<FR>Termine 9 niveaux et gagne une récompense !</FR>\r\n"
                         "<DE>Schaffe 9 Level und hol dir eine Belohnung!</DE>\r\n"
                         "<IT>Completa 9 livelli e ottieni un premio!</IT>\r\n"
                         "<ES>¡Completa 9 niveles y gana un premio!</ES>\r\n"
                         "<PT>Complete 9 níveis e ganhe um prêmio!</PT>",
            .complete_text_json = "<EN>You have earned a reward!</EN>\r\n"
                                  "<RU>Награда твоя!</RU>\r\n"
                                  "<FR>Tu as gagné une récompense !</FR>\r\n"
                                  "<DE>Du hast dir eine Belohnung verdient!</DE>\r\n"
                                  "<IT>Hai ottenuto un premio!</IT>\r\n"
                                  "<ES>¡Has ganado un premio!</ES>\r\n"
                                  "<PT>Você ganhou um prêmio!</PT>",
            .prize = {{"coins", 30}}};
}

// The entry of a level won with one star. Its score is the first target, or 0 if the level is
// unknown or has no targets.
Json passed(LevelsModel& levels, int id) {
    const auto level = levels.getLevelById(id);
    const int score = level && !level->scoreTargets.empty() ? level->scoreTargets.front() : 0;
    return {{"level", id}, {"score", score}, {"stars", 1}};
}

// The sum stays between 0 and the largest number, whatever the developer has typed.
int sum(const Json& section, const std::string& key, int more) {
    // Added in 64 bits, as an int could overflow: 2147483000 + 1000 is cut to 2147483647, while 50
    // - 80 gives 0.
    const int64_t all = int64_t{integer(section, key)} + more;
    return static_cast<int>(std::clamp<int64_t>(all, 0, std::numeric_limits<int>::max()));
}

}

std::vector<CoreMobileCheatPanel::Button> MobileCheatPanel::buttonsConfig() {
    // Not the GAP label but a longer one, so it becomes a real button that only logs.
    const Button divider{"------", [] { Log::info("Thank's for missing tap in cheat panel :D "); }};
    // The dialog is captured by value, because the action runs long after this method has
    // returned.
    const auto show = [this](ShowRequest dialog) {
        return [this, dialog] { systemManager().dialogManager()->show(dialog); };
    };
    // Keeps only the pointer `what`, so pass literals. The line is logged before the action, and
    // so is there even if the action fails.
    const auto logged = [](const char* what, std::function<void()> action) {
        return [what, action] {
            logCheat(what);
            action();
        };
    };
    return {
        {"[.....] coins", [this] { askCoins(); }},
        {"Add [.....] resources", [this] { askResources(); }},
        divider,
        {"ResetCoins", logged("ResetCoins", [this] { setInProfile("coins", 0); })},
        {"ResetLives", logged("ResetLives", [this] { resetLives(); })},
        divider,
        {"WIN_1", logged("WIN", [this] { win(1); })},
        {"WIN_2", logged("WIN", [this] { win(2); })},
        {"WIN_3", logged("WIN", [this] { win(3); })},
        {"GOTO_1_MOVE", logged("DEF", [this] { leaveOneMove(); })},
        {"+1 level", logged("+1 level", [this] { changeLevel(1); })},
        {"-1 level", logged("-1 level", [this] { changeLevel(-1); })},
        {"[.....] level", [this] { askLevel(); }},
        {"completeAddLevelInLoc", [this] { passBranch(); }},
        {"centeredYourChest", [this] { askLocation(); }},
        divider,
        {"TutorOff", logged("TutorOff", [] { airAlert("Tutorial is not finished :("); })},
        {"Inactive", [this] { systemManager().getController<InactiveController>()->setInactiveTime(3); }},
        {"RegDate", [this] { askRegistration(); }},
        divider,
        {"SEND_LOG", logged("SendLog", [] { Log::sendMobileLog(); })},
        divider,
        {"don'tTapOutGameScreen", [this] { shakeScreen(); }},
        {"openFakeAdvertisement", show(SisterGameStrip{})},
        divider,
        {"ResetLocal", logged("ResetLocal", [this] { resetLocal(); })},
        {"ResetSoc", [this] { resetSocial(); }},
        {"DelFromMobServer", logged("DelFromMobServer", [this] { resetGuest(); })},
        {"PopupCrossPromo3", show(OffersPromo{})},
        {"PopupCrossPromoGreeting",
         [this] { systemManager().getController<OffersHelper>()->giveGreeting({sampleStep()}); }},
        {"clearStartPopupController", [this] { forgetStartPopups(); }},
        {"offer reward", [this] { systemManager().getController<OffersHelper>()->debugCheckRewards(); }},
    };
}

GameServerManager& MobileCheatPanel::server() const {
    return systemManager().getController<ServerConnection>()->gameServerManager();
}

LevelsModel& MobileCheatPanel::levels() const {
    return *systemManager().getModel<LevelsModel>();
}

// Callers must check for null before they use it.
GameFieldModel* MobileCheatPanel::board() const {
    return levels().gameSessionFieldModel().get();
}

void MobileCheatPanel::askNumber(const char* title, const char* storeKey, std::function<void(int)> done) {
    ask(title, storeKey,
        [done = std::move(done)](const std::string& text) { done(ObjectUtil::toInteger(text)); });
}

// ---- What asks for a value first

void MobileCheatPanel::askCoins() {
    askNumber("[.....] coins", "addcoinsval", [this](int count) {
        logCheat("[" + std::to_string(count) + "] coins ");
        // The number is added to the coins in the save, so a negative one takes some away.
        setInProfile("coins", sum(server().getOfflineSave()[PROFILE], "coins", count));
    });
}

// Two dialogs in turn: the callback of the first opens the second and hands it the type as the
// key.
void MobileCheatPanel::askResources() {
    askNumber("[.....] resources type", "addResourcesTypeval", [this](int type) {
        const std::string key = std::to_string(type);
        logCheat("[Type" + key + "] resources ");
        askNumber("[.....] resources count", "addResourcesCountval", [this, key](int count) {
            Json save = server().getOfflineSave();
            Json& resources = object(save, "resources");
            resources[key] = sum(resources, key, count);
            // The section is passed on whole, with the other types as they were.
            applyCheatSave({{"resources", resources}});
        });
    });
}

// The server needs the whole save too, or its next answer would take the won levels away again.
void MobileCheatPanel::askLevel() {
    askNumber("[.....] level", "setlevelval", [this](int written) {
        logCheat("[" + std::to_string(written) + "] level");
        const int level = std::clamp(written, 0, LevelsModel::MIN_LEVEL);
        // The level typed is the next to play, so those before it count as won: from 10, typing 13
        // adds wins for 10, 11 and 12. Typing 7 adds none and only sets the level back.
        const Json sections = saveAtLevel(level, level - 1);
        applyCheatSave(sections);
        applyCheatSave(sections, "system/setlevel", {{"level", level}});
    });
}

void MobileCheatPanel::askLocation() {
    askNumber("[.....] location", "addlocval", [this](int number) {
        // The developer counts from 1, the map from 0: 3 becomes 2, and 0 or less becomes the
        // first location. The log shows the number of the map.
        const int location = std::max(number, 1) - 1;
        logCheat("[" + std::to_string(location) + "] positionin in this chests ");
        systemManager().getController<MapController>()->showLocationSafely(location, true);
    });
}

void MobileCheatPanel::askRegistration() {
    const auto setRegistration = [this](const std::string& text) {
        const int written = ObjectUtil::toInteger(text);
        // Zero stands for the present moment. 64 bits hold either value.
        const int64_t time = written != 0 ? written : Timestamp::time();
        logCheat("RegDate " + std::to_string(time));
        Json profile = server().getOfflineSave()[PROFILE];
        profile["register"] = time;
        applyCheatSave({{PROFILE, profile}}, "system/setregdate", {{"regDate", time}});
    };
    // Shows the date in the save instead of the one typed last.
    ask("RegDate (enter timestamp)", "regdateval", setRegistration,
        ObjectUtil::text(server().getOfflineSave()[PROFILE], "register"));
}

// ---- The player

bool MobileCheatPanel::isServerThere() const {
    return InternetChecker::isInternetAvailable() && !server().isGuest();
}

// An online guest is synchronized here, because isServerThere() is false for guests and both forms
// of applyCheatSave() leave them to this method. Offline, the change is only kept on the device.
void MobileCheatPanel::saveHere(const Json& sections) {
    server().saveOfflineSave(sections, true);
    if (server().isGuest() && InternetChecker::isInternetAvailable())
        server().synchronize(nullptr, true);
}

// Either one call that both saves and synchronizes, or saveHere(), so the sections aren't written
// twice.
void MobileCheatPanel::applyCheatSave(Json sections) {
    if (isServerThere())
        server().saveOfflineSaveAndSync(sections);
    else
        saveHere(sections);
}

void MobileCheatPanel::applyCheatSave(const Json& sections, const char* method, const Json& parameters) {
    // Comes first and doesn't depend on the connection; only the request does. The answer to it is
    // ignored.
    saveHere(sections);
    if (isServerThere())
        server().sendRequestToSocialServer(method, parameters, [](const Json&) {});
}

void MobileCheatPanel::setInProfile(const char* key, const Json& value) {
    // Starts from a copy of the whole profile, so that the other keys go along unchanged.
    Json profile = server().getOfflineSave()[PROFILE];
    profile[key] = value;
    applyCheatSave({{PROFILE, profile}});
}

// An online player of a network gets both the synchronized profile and a request of its own; for
// the others the change of the profile is all.
void MobileCheatPanel::resetLives() {
    setInProfile("life", 0);
    if (isServerThere())
        server().sendRequestToSocialServer("system/setlife", {{"life", 0}}, [](const Json&) {});
}

void MobileCheatPanel::changeLevel(int by) {
    const int now = integer(server().getOfflineSave()[PROFILE], "level");
    const int level = std::clamp(now + by, 0, LevelsModel::MIN_LEVEL);
    // With +1 at level 10 the player comes to 11, and level 10 is entered as won.
    applyCheatSave(saveAtLevel(level, now), "system/setlevel", {{"level", level}});
}

// Works on a copy and saves nothing; the caller has to apply the two sections it returns.
Json MobileCheatPanel::saveAtLevel(int level, int wonUpTo) const {
    Json save = server().getOfflineSave(), wins = Json::array();
    Json& profile = object(save, PROFILE);
    // Must run before `level` is overwritten below, as it starts from the player's old level. If
    // that is above `wonUpTo`, no wins are added.
    for (int id = integer(profile, "level"); id <= wonUpTo; ++id)
        wins.push_back(passed(levels(), id));
    profile["level"] = level;
    addLevels(list(save, USER_LEVELS), wins);
    return {{PROFILE, save[PROFILE]}, {USER_LEVELS, save[USER_LEVELS]}};
}

// ---- The level that is played, and the map

void MobileCheatPanel::win(int stars) {
    if (!board())
        return;
    const std::vector<int>& targets = board()->scoreTargets();
    // `stars` must be 1 to 3 and picks the target by its place: 2 stars give targets[1]. With
    // fewer than three targets the points are 0, which keeps the index in range.
    const int points = targets.size() < 3 ? 0 : targets[stars - 1];
    systemManager().getController<GameController>()->gameWin(points, stars);
}

void MobileCheatPanel::leaveOneMove() {
    if (!board())
        return;
    board()->setCount(1);
    // Sent after the change, so that listeners who read the count find 1.
    board()->dispatch(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE);
}

void MobileCheatPanel::shakeScreen() {
    // Null on another screen than the game's. The board() used below is that of the screen, not
    // this class's, which gives the model.
    auto* screen = dynamic_cast<GameScreen*>(systemManager().screenManager()->currentScreen());
    if (screen && screen->board() && screen->board()->view())
        screen->board()->view()->shake(3);
}

void MobileCheatPanel::passBranch() {
    constexpr int COUNT = 5;
    Log::info("LOG", this, "CHEAT!!! :: WIN");
    // A negative location counts as the first.
    const int location = std::max(0, systemManager().getController<MapController>()->lastSelectedLocation());
    Json save = server().getOfflineSave(), wins = Json::array();
    for (int level = 1; level <= COUNT; ++level)
        wins.push_back(passed(levels(), (location + 1) * LevelsModel::MIN_LEVEL + level));
    addLevels(list(save, USER_LEVELS), wins);
    // Unlike the other changes of levels, this one bypasses applyCheatSave(), so no request or
    // synchronize() follows from here.
    server().saveOfflineSave({{USER_LEVELS, save[USER_LEVELS]}});
}

// ---- Resetting saves

void MobileCheatPanel::resetLocal() {
    for (const char* network : {"no", "vk", "ok", "mm", "fb"})
        server().offlineGameModel().clearSave(network);
    server().saveOfflineSave(Json::object());
}

void MobileCheatPanel::resetSocial() {
    if (server().isGuest())
        return;
    logCheat("ResetSoc");
    // Only the code of the network in use is cleared. Offline, the request below is left out, so
    // the reset stays on this device.
    server().offlineGameModel().clearSave(server().socialNetworkCodeAuthorized());
    applyCheatSave(Json::object(), "system/reset", Json::object());
}

// The order matters: the save is cleared and stored empty before synchronize() runs, which would
// otherwise start from the old one. There is no check for a guest, so it acts on the "no" save for
// other players too.
void MobileCheatPanel::resetGuest() {
    server().offlineGameModel().clearSave("no");
    server().saveOfflineSave(Json::object(), true);
    server().synchronize(nullptr, false, true);
}

void MobileCheatPanel::forgetStartPopups() {
    // Given no key, so don't count on other preferences outliving this button.
    Preferences::clear();
    systemManager().getController<StartPopupController>()->clearShared();
}
