/*
 * Asks for a like and counts in the local store how often the player has closed the dialog. That
 * count outlasts the dialog, and isHiddenByUser() reads it to tell whether to ask again.
 */
#include "features/prompts/LikeUsDialog.h"

#include "core/AppConfig.h"
#include "platform/machine/Machine.h"
#include "platform/motion/Tween.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

static constexpr const char* CLOSED = "likeUsClosed";

static int timesClosed() {
    return ObjectUtil::toInteger(Machine::current().store.group("uinfo").get(CLOSED));
}

bool LikeUsDialog::isHiddenByUser() {
    constexpr int OFTEN_ENOUGH = 3;
    // Two closings still allow the dialog and the third ends it. On "vk" it is hidden whatever the
    // count.
    return AppConfig::socialNetwork() == "vk" || timesClosed() >= OFTEN_ENOUGH;
}

void LikeUsDialog::assignView() {
    Statistics::track(StatisticsEvents::UI_INTERACTION, {{"UIAction", "show_popup"},
                                                         {"UIType", "show"},
                                                         {"UIName", "likeUs_window"},
                                                         {"UILocation", "likeUs_window_popup"}});
    // Both arrows swing towards the heart.
    constexpr double SWING_SECONDS = 0.75;
    // The sign gives the direction: an arrow 100 wide at x 50 swings to 80, and its partner goes
    // 30 to the left.
    for (const auto& [name, side] : {std::pair("ImageArrow1", 0.3f), {"ImageArrow2", -0.3f}}) {
        const auto arrow = part(name).shared_from_this();
        tween(clock(), arrow, SWING_SECONDS).to(X, arrow->x() + side * arrow->width()).repeat(0, true);
    }
}

void LikeUsDialog::updateTexts() {
    translate("tfTitle", "like_us_title", {languageManager()->get("game_name")});
    translate("txt", "like_us_descr");
}

void LikeUsDialog::baseCloseButton_onClick() {
    // The handler of the base class is not called, so the dialog has to be hidden here. Only this
    // button adds to the count, and hiding by another way leaves it alone.
    hide();
    Machine::current().store.group("uinfo").set(CLOSED, timesClosed() + 1);
}
