/*
 * Shows the invitation with its like button and counts how often the player closes it. The button
 * is laid over the dialog once it is fully shown, is placed again whenever the parts are, and goes
 * as soon as hiding starts. The count is kept in the preferences, where isHiddenByUser reads it.
 */
#include "attic/presents/LikeUsDialog.h"

#include "core/Log.h"
#include "core/config/AppConfig.h"
#include "core/config/Preferences.h"
#include "framework/layouts/ResizeManager.h"
#include "platform/motion/Tween.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

static constexpr const char* TIMES_CLOSED = "likeUsClosed";

static void trackLikeUs(const char* action, const char* type) {
    Statistics::trackUIInteraction(action, type, "likeUs_window", "likeUs_window_popup");
}

bool LikeUsDialog::isHiddenByUser() {
    constexpr int OFTEN_ENOUGH = 3;
    // On "vk" the answer is yes whatever the count is.
    return AppConfig::socialNetwork() == "vk" || Preferences::getSetting(TIMES_CLOSED, 0) >= OFTEN_ENOUGH;
}

void LikeUsDialog::assignView() {
    trackLikeUs("show_popup", "show");
    resizeManager()->setFullScreen(false); // The page can't lay anything over a full screen.

    // Both arrows swing towards the heart.
    constexpr double SWING_SECONDS = 0.75;
    // The share is of the arrow's own width, so one 200 wide swings 60 to the right or to the
    // left.
    for (const auto& [name, side] : {std::pair("ImageArrow1", 0.3f), {"ImageArrow2", -0.3f}}) {
        const auto arrow = part(name).shared_from_this();
        tween(clock(), arrow, SWING_SECONDS).to(X, arrow->x() + side * arrow->width()).repeat(0, true);
    }
}

void LikeUsDialog::updateTexts() {
    translate("tfTitle", "like_us_title", {languageManager()->get("game_name")});
    translate("txt", "like_us_descr");
}

void LikeUsDialog::showLikeBlock() {
    if (!_like.show(part("ContainerImage"), false, [] { trackLikeUs("click", "like_button"); }))
        Log::warn(LOG, this, "there is no web page to show the like button");
}

void LikeUsDialog::placeParts() {
    // The parts must stand in their new places first, as the button is laid over one of them.
    DialogFor::placeParts();
    if (_like.isOn())
        showLikeBlock();
}

void LikeUsDialog::baseCloseButton_onClick() {
    hide();
    // Hiding by other ways is not counted here. The third close stores 3, which is enough for
    // isHiddenByUser.
    Preferences::setSetting(TIMES_CLOSED, Preferences::getSetting(TIMES_CLOSED, 0) + 1);
}
