#include "features/prompts/StartPopupController.h"

#include "core/InternetChecker.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "platform/machine/Machine.h"
#include "player/DialogRequests.h"
#include "player/Offerings.h"
#include "player/PlayerController.h"
#include "server/Timestamp.h"
#include "services/MobileController.h"
#include "social/MailModel.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <ctime>

namespace {

// The most important first. Others follow as they came.
constexpr TypeKey ORDER[] = {
    TypeKey::of<DailyReward>(),   TypeKey::of<EventInvitation>(), TypeKey::of<FirstPurchase>(),
    TypeKey::of<PromotionPack>(), TypeKey::of<StarterPack>(),     TypeKey::of<ShopSale>(),
    TypeKey::of<BannerPromo>(),   TypeKey::of<OffersPromo>(),     TypeKey::of<LocationPromo>(),
    TypeKey::of<News>(),          TypeKey::of<InviteFriends>(),
};
// Of these, one is enough.
constexpr TypeKey PURCHASES[] = {TypeKey::of<FirstPurchase>(), TypeKey::of<PromotionPack>(),
                                 TypeKey::of<StarterPack>()};
// They know themselves how often they come.
constexpr TypeKey NOT_COUNTED[] = {TypeKey::of<Mail>(), TypeKey::of<DailyReward>(),
                                   TypeKey::of<EventInvitation>(), TypeKey::of<BannerPromo>(),
                                   TypeKey::of<OffersPromo>()};

bool isOneOf(std::span<const TypeKey> types, TypeKey type) {
    return std::ranges::find(types, type) != types.end();
}

std::string today() {
    const std::time_t now = Timestamp::time();
    char text[16] = "";
    if (const std::tm* day = std::localtime(&now))
        std::strftime(text, sizeof text, "%Y-%m-%d", day);
    return text;
}

constexpr const char* DATE = "date";

}

StartPopupController::StartPopupController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _shown(Machine::current().store.group("ShowedDialogs")) {
    if (_shown.get(DATE) != today())
        clearShared();
    // What a won level has to say comes first.
    constexpr int LAST = -1;
    _mapListener = systemManager.screenManager()->on(
        DialogConstants::SHOW_COMPLETE,
        [this](Dialog* screen) {
            const bool isEvent = screen->request().type() == TypeKey::of<EventLocation>();
            if (!isEvent && screen->request().type() != TypeKey::of<Lobby>())
                return;
            if (!isEvent)
                mapShown();
            showMail(isEvent);
        },
        LAST);
}

void StartPopupController::clearShared() {
    _shown.clear();
    _shown.set(DATE, today());
}

void StartPopupController::mapShown() {
    const Offerings& offerings = *_systemManager.getModel<Offerings>();
    if (!std::exchange(_isMapKnown, true)) {
        for (const ShowRequest& popup : offerings.due(Occasion::FIRST_MAP))
            addStartPopup(popup);
        showStartPopups();
    }
    const int level = _systemManager.getController<PlayerController>()->mePlayerModel().level();
    if (level > REWARD_AFTER_LEVEL && InternetChecker::isInternetAvailable())
        for (const ShowRequest& present : offerings.due(Occasion::EVERY_MAP))
            _systemManager.dialogManager()->show(present);
}

void StartPopupController::showMail(bool isEvent) {
    const auto* mail = _systemManager.getModel<MailModel>();
    const SocialManager& social = _systemManager.getController<MobileController>()->mobile().socialManager();
    if (!mail || !mail->hasMail() || social.isNoSocialNetwork() || social.isSocOffline() ||
        !InternetChecker::isInternetAvailable() || std::exchange(_isMailShown[isEvent], true))
        return;
    _systemManager.dialogManager()->show(isEvent ? ShowRequest(EventMail{}) : ShowRequest(Mail{}));
}

void StartPopupController::showStartPopups() {
    constexpr int AT_ONCE = 2;
    for (int shown = 0; shown < AT_ONCE && !_queue.empty();)
        shown += showNext();
}

// False for one that the player has already seen today.
bool StartPopupController::showNext() {
    const auto place = mostImportant();
    const ShowRequest popup = std::move(*place);
    _queue.erase(place);
    const TypeKey type = popup.type();
    if (_shown.has(type.name()))
        return false;
    if (!isOneOf(NOT_COUNTED, type))
        _shown.set(type.name(), true);
    _isPurchaseOffered = _isPurchaseOffered || isOneOf(PURCHASES, type);
    _systemManager.dialogManager()->show(popup);
    return true;
}

std::vector<ShowRequest>::iterator StartPopupController::mostImportant() {
    for (const TypeKey type : ORDER) {
        const auto found = std::ranges::find(_queue, type, &ShowRequest::type);
        if (found != _queue.end() && !(_isPurchaseOffered && isOneOf(PURCHASES, type)))
            return found;
    }
    return _queue.begin();
}
