/*
 * Shows the points and stars of a won level and lets the player tell others. The stars are hidden
 * in assignView() and handed to the animation in onShowComplete(). share() either posts and closes
 * the dialog, or starts a guest's login and runs again when that succeeds. post() chooses the
 * message by the range in which the level's number lies.
 */
#include "features/results/VictoryDialog.h"

#include "core/net/InternetChecker.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ZButton.h"
#include "game/LevelsModel.h"
#include "hud/dialogs/SystemDialogs.h"
#include "hud/friends/Sharing.h"
#include "hud/motion/DialogTweenHelper.h"
#include "map/MapBranchesModel.h"
#include "platform/text/Text.h"
#include "resource/MobileBackloadAssetsUpdater.h"
#include "services/CurrentMobile.h"

#include <nlohmann/json.hpp>

void VictoryDialog::assignView() {
    attach<ZButton>("BtnNext").click([this] { hide(); }); // the map leads on
    for (const char* name : {"ButtonTellSocial", "ButtonEnerSocial"})
        attach<ZButton>(name).click([this] { share(); });
    for (int number = 1; number <= 3; ++number) {
        star(number)->setVisible(false);
        star(number)->setTouchable(false);
    }
    // The login state may change while the dialog is open, so the two buttons are chosen again
    // after either event.
    for (const Event<>& event : {SocialManager::INITIALIZED, SocialManager::NOT_INITIALIZED})
        keep(mobile().on(event, [this] { showLoginState(); }));
}

void VictoryDialog::unassignView() {
    for (int number = 1; number <= 3; ++number) // those that still fall
        DialogTweenHelper::removeTweens(*star(number));
}

void VictoryDialog::updateTexts() {
    translate("tfTitle", "win_lvl_title");
    text("tfPoints")
        .setText(languageManager()->get("score_win_lvl_text") + " " + std::to_string(arguments().points));
    showLoginState();
}

// A guest has to log in first.
void VictoryDialog::showLoginState() {
    // Just one of the two buttons is visible at a time, though both lead to share().
    const SocialManager& social = mobile().socialManager();
    const bool isGuest = social.isNoSocialNetwork() || social.isSocOfflineAndNoInitializing();
    part("ButtonEnerSocial").setVisible(isGuest);
    part("ButtonTellSocial").setVisible(!isGuest);
    translate("ButtonEnerSocial.tfEnter", "login_and_share");
    translate("ButtonTellSocial.txt", "share_btn");
}

std::shared_ptr<DisplayObject> VictoryDialog::star(int number) {
    return part("StarsPanel.Star_" + std::to_string(number) + "_popup").shared_from_this();
}

void VictoryDialog::onShowComplete() {
    DialogTweenHelper::Stars won{.title = part("title_bg").shared_from_this()};
    // With 2 stars won, stars 1 and 2 go to the animation and the third stays hidden.
    for (int number = 1; number <= arguments().stars; ++number)
        won.stars.push_back(star(number));
    DialogTweenHelper::animateStars(std::move(won), true);
}

void VictoryDialog::share() {
    const SocialManager& social = mobile().socialManager();
    // A guest's login asks for the download by itself.
    if (!social.isNoSocialNetwork() && MobileBackloadAssetsUpdater::isBaseContentUsed() &&
        InternetChecker::isInternetAvailable())
        dialogManager()->stackAsFirst(LoadOriginContent{});
    // Whoever has a network posts as soon as it can be reached, and the dialog closes after that.
    // So does a player who is offline with nothing initializing. The others go on to the login
    // below.
    if (!social.isNoSocialNetwork() || social.isSocOfflineAndNoInitializing())
        return Sharing::whenReachable([this] {
            post();
            hide();
        });
    // The listener stays after an authorization that brought no social network, so a later one can
    // still lead to the post. endShowing() stops it at the latest.
    _loginListener = getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, [this] {
        if (!mobile().isInSocialNetwork())
            return;
        // Stopped before share() runs again, so that another authorization does not post twice.
        _loginListener.stop();
        share();
    });
    // The login starts after the listener is set, so that even an immediate answer is heard.
    mobile().socialLogIn("fb");
}

void VictoryDialog::post() const {
    const auto tell = [](const char* key, const Json& values) {
        Sharing::post(key, values, "VictoryDialog.onPostComplete");
    };
    // The fields are taken by position, so their order in Victory matters here.
    const auto& [level, points, stars, isBoss] = arguments();
    const std::string id = std::to_string(level);
    const std::string number = languageManager()->get("text_number_" + std::to_string(stars));
    // The highest range is tested first, because its levels are above MIN_LEVEL as well.
    if (level > LevelsModel::MIN_BONUS_LOCATION_LEVEL + LevelsModel::MIN_LEVEL) {
        constexpr int LEVELS_OF_LOCATION = 50;
        // Places run from 1 to 50 in each location: a remainder of 50 gives 50, and 51 gives 1
        // again.
        const int place = (level % LevelsModel::MIN_LEVEL - 1) % LEVELS_OF_LOCATION + 1;
        tell("level_complete_new_year", {{"id", place}, {"game_name", languageManager()->get("game_name")}});
    } else if (level > LevelsModel::MIN_LEVEL) {
        const int branch = level / LevelsModel::MIN_LEVEL, place = level % LevelsModel::MIN_LEVEL;
        // The levels of the branches are counted through: place 3 of branch 2 becomes LEVELS + 3.
        tell("secret_level_complete",
             {{"id", (branch - 1) * MapBranchesModel::LEVELS + place}, {"stars", stars}, {"amount", stars}});
    } else if (isBoss) {
        tell("boss_defeat", {{"level", id}, {"amount", stars}, {"stars", number}});
    } else {
        tell("level_complete", {{"id", id}, {"stars", number}, {"amount", stars}});
    }
}
