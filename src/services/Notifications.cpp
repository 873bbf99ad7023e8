/*
 * Plans the phone's notices when the game goes out of sight and takes them back when it returns.
 * Features add a text key and a function for the time; schedule() asks each of them anew at every
 * departure, so nothing has to be updated in between. The player's switch is kept in the store,
 * and the push token arrives separately.
 */
#include "services/Notifications.h"

#include "core/SystemManager.h"
#include "framework/texts/LanguageManager.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

static LocalNotifications& phoneNotices() {
    return *Machine::current().phone.services.notifications;
}

Notifications::Notifications(SystemManager& systemManager, const MobileConfigVO& config)
    : _systemManager(systemManager),
      _config(config) {
    phoneNotices().cancelAll(); // the player is here
    if (Stage* stage = systemManager.stage()) {
        _leaveListener = stage->on(Stage::DEACTIVATED, [this] { schedule(); });
        _returnListener = stage->on(Stage::ACTIVATED, [] { phoneNotices().cancelAll(); });
    }
}

void Notifications::add(std::string textKey, std::function<int()> secondsFromNow) {
    _notices.emplace_back(std::move(textKey), std::move(secondsFromNow));
}

bool Notifications::isLocalPushEnabled() const {
    // Only "0" switches it off; a player who has never chosen gets notices.
    return Machine::current().store.group("uinfo").get("localpush") != "0";
}

void Notifications::setIsLocalPushEnabled(bool isEnabled) {
    Machine::current().store.group("uinfo").set("localpush", isEnabled ? "1" : "0");
    // Switching on plans nothing yet: that happens at the next departure.
    if (!isEnabled)
        phoneNotices().cancelAll();
}

void Notifications::enrollForPush() {
    // A phone that gives no token leaves an empty one.
    Machine::current().phone.services.push->enroll(
        _config.pushGCMProjectID,
        _alive.guard([this](const std::optional<std::string>& token) { _pushToken = token.value_or(""); }));
}

// The phone's own language, or English where the game has no words in it.
std::string Notifications::language() const {
    const std::string& device = Machine::current().phone.facts.language;
    if (!_config.isInternational)
        return "ru";
    return _systemManager.languageManager()->hasLanguage(device) ? device : "en";
}

void Notifications::schedule() {
    const LanguageManager& texts = *_systemManager.languageManager();
    // Cancelled before the switch is asked, so that old notices go even when no new ones follow.
    phoneNotices().cancelAll();
    if (!isLocalPushEnabled())
        return;
    int id = 0;
    for (const auto& [textKey, secondsFromNow] : _notices) {
        const std::string *title = texts.findText(language(), "game_name"),
                          *text = texts.findText(language(), textKey);
        // Counted for skipped notices as well, so that an id belongs to a place in the list: if
        // the second of three is not due, ids 1 and 3 are used.
        ++id;
        if (const int seconds = secondsFromNow(); seconds > 0 && title && text)
            phoneNotices().schedule(id, *title, *text, seconds);
    }
}
