/*
 * Queues the popups that are due when the first lobby screen of a run has appeared, and opens up
 * to two of them in order of importance. The stored group of shown dialogs carries a date and one
 * key for each dialog seen on that day, which is how a repeat is recognised after a restart.
 * Popups added from outside share the queue with those from the offerings, and whatever isn't
 * reached stays queued for the next call of showStartPopups.
 */
#include "features/prompts/StartPopupController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/DateUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "platform/machine/Machine.h"
#include "player/DialogRequests.h"
#include "player/Offerings.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace {

struct PopupRule {
    TypeKey type;
    const char* recordKey = nullptr; // none for a dialog that knows itself how often it comes
    bool isPurchase = false;         // of these, one is enough
};

// The most important first. Others follow as they came.
constexpr PopupRule POPUP_RULES[] = {
    {TypeKey::of<DailyReward>()},
    {TypeKey::of<EventInvitation>()},
    {TypeKey::of<FirstPurchase>(), "[class FirstPaidDialog]", true},
    {TypeKey::of<PromotionPack>(), "[class PayPromoDialog]", true},
    {TypeKey::of<StarterPack>(), "[class StarterPackSaleDialog]", true},
    {TypeKey::of<ShopSale>(), "[class ShopSaleDialog]"},
    {TypeKey::of<BannerPromo>()},
    {TypeKey::of<OffersPromo>()},
    {TypeKey::of<LocationPromo>(), "[class LocationPromoDialog]"},
    {TypeKey::of<News>(), "[class NewsDialog]"},
    {TypeKey::of<InviteFriends>(), "[class InviteFriendDialog]"},
};

// Null for a type outside the table, so callers have to test the result.
const PopupRule* ruleOf(TypeKey type) {
    const auto rule = std::ranges::find(POPUP_RULES, type, &PopupRule::type);
    return rule == std::end(POPUP_RULES) ? nullptr : rule;
}

// "" for a dialog that may come any number of times a day.
std::string recordKeyOf(TypeKey type) {
    // Three cases: a rule with a key gives that key, a rule without one gives "", and a type
    // outside the table gets a key made from its name, so "Foo" becomes "[class FooDialog]". Mail
    // is the one unlisted type without a key.
    if (const PopupRule* rule = ruleOf(type))
        return rule->recordKey ? rule->recordKey : "";
    return type == TypeKey::of<Mail>() ? "" : "[class " + std::string(type.name()) + "Dialog]";
}

constexpr const char* DATE = "date";

}

StartPopupController::StartPopupController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _shown(Machine::current().store.group("ShowedDialogs")) {
    // A record of another day is dropped before any popup is compared with it.
    if (_shown.get(DATE) != DateUtil::getCurrentDateString())
        clearShared();
    constexpr int LAST = -2; // the priority that lets a won level and a greeting open their dialogs first
    _mapListener = systemManager.screenManager()->on(
        DialogConstants::SHOW_COMPLETE,
        [this](const Dialog* screen) {
            // Other screens leave the listener in place, so it goes on waiting until the lobby
            // comes up.
            if (screen->request().type() != TypeKey::of<Lobby>())
                return;
            // Stopped before anything is shown: later returns to the lobby in the same run must
            // not collect the popups again.
            _mapListener.stop();
            collectPopups();
            showStartPopups();
        },
        LAST);
}

void StartPopupController::clearShared() {
    _shown.clear();
    // The date has to follow the clearing, which empties the whole group. Without it the next
    // start would take the record for an old one and forget what was shown today.
    _shown.set(DATE, DateUtil::getCurrentDateString());
    if (!_shown.flush())
        Log::warn(LOG, this, _shown.name(), "can't be written");
}

void StartPopupController::collectPopups() {
    for (const ShowRequest& popup : _systemManager.getModel<Offerings>()->due(Occasion::FIRST_MAP))
        addStartPopup(popup);
}

void StartPopupController::showStartPopups() {
    constexpr int AT_ONCE = 2;
    // A popup seen today adds 0 and one that opens adds 1. With three queued and the first already
    // seen, the count goes 0, 1, 2 and both others open. The loop ends in any case, since each
    // call takes one entry out of the queue.
    for (int shown = 0; shown < AT_ONCE && !_queue.empty();)
        shown += showNext();
}

// False for one that the player has already seen today.
bool StartPopupController::showNext() {
    // Needs a queue that isn't empty, for otherwise there would be no element to take. The request
    // is moved out before the erasing, which makes the iterator invalid.
    const auto place = mostImportant();
    const ShowRequest popup = std::move(*place);
    _queue.erase(place);
    if (const std::string key = recordKeyOf(popup.type()); !key.empty()) {
        if (_shown.has(key))
            return false;
        // Written to the store before the dialog opens, so it counts as seen even if the run ends
        // while it is up.
        _shown.set(key, true);
        _shown.flush();
    }
    // Comes after the check for today, so an offer that was skipped doesn't hold back the other
    // purchases.
    if (const PopupRule* rule = ruleOf(popup.type()); rule && rule->isPurchase)
        _isPurchaseOffered = true;
    _systemManager.getModel<Offerings>()->tellChosen(Occasion::FIRST_MAP, popup.type());
    _systemManager.dialogManager()->show(popup);
    return true;
}

std::vector<ShowRequest>::iterator StartPopupController::mostImportant() {
    // The table is the outer loop, so its order decides and not the order of arrival. With News
    // queued before DailyReward, DailyReward is still taken first. If no rule yields a popup, the
    // front of the queue is taken.
    for (const PopupRule& rule : POPUP_RULES) {
        const auto found = std::ranges::find(_queue, rule.type, &ShowRequest::type);
        if (found != _queue.end() && !(_isPurchaseOffered && rule.isPurchase))
            return found;
    }
    return _queue.begin();
}
