/*
 * Compares the game with what it showed before, and throws when a login, a win or some of the
 * remaining time was lost, or when a text shows nonsense. Each look() takes the present state over
 * as the measure for the next one, so a broken promise is found at the first look after it. Wins
 * are kept by network, while the ends of countdowns are forgotten when the player changes.
 */
#include "plays/restless/Promises.h"

#include "features/event/EventLocationModel.h"
#include "map/chests/TreasureChestModel.h"
#include "platform/text/Text.h"
#include "services/MobileController.h"
#include "shop/FirstPaidModel.h"
#include "shop/VIPController.h"

#include <regex>

static Mobile& mobileOf(Robot& robot) {
    return robot.system().getController<MobileController>()->mobile();
}

// The network is noted at the moment of the refusal; checkLogin() judges it at the next look.
Promises::Promises(Robot& robot)
    : _robot(robot),
      _refusal(mobileOf(robot).on(Mobile::LOGIN_REFUSED,
                                  [this] { _refused = _robot.server().player().network; })) {}

void Promises::look() {
    checkLogin();
    checkWins();
    checkCountdowns();
    // The walk through all texts on the stage is made once a second, the other checks at each
    // look.
    if (now() < _nextLook)
        return;
    _nextLook = now() + 1;
    checkTexts(*_robot.stage);
}

// No server here refuses anybody by itself.
void Promises::checkLogin() {
    if (mobileOf(_robot).isPlayerThere())
        _players.insert(_robot.server().socialNetworkCodeAuthorized());
    // Taking _refused out makes each refusal count once. The expectation is used up only when the
    // refused player is a known one.
    if (const std::string refused = std::exchange(_refused, "");
        _players.contains(refused) && !std::exchange(_isRefusalExpected, false))
        throw std::runtime_error("a player whom this phone knows was logged out of " + refused);
}

void Promises::checkWins() {
    const Json& levels = ObjectUtil::valueOf(_robot.server().getOfflineSave(), "user_levels");
    Json& known = _wins[_robot.server().player().network];
    if (levels == known)
        return;
    for (const Json& win : known) {
        // A win may be bettered but not worsened: after 3000 points at a level, a record of 3500
        // keeps it and one of 2900 doesn't.
        const auto same = std::ranges::find_if(levels, [&](const Json& record) {
            return record["level"] == win["level"] &&
                   ObjectUtil::integer(record, "score") >= ObjectUtil::integer(win, "score");
        });
        if (same == levels.end())
            throw std::runtime_error("a win was taken back: " + win.dump());
    }
    known = levels;
}

// Whatever counts down loses the time that has passed, and nothing else. It grows when it begins anew, or
// when another ticket was got, perhaps just before the phone slept. A server may count in minutes, and its
// word takes up to half a minute.
void Promises::checkCountdowns() {
    constexpr int64_t ROUNDED = 120, HOUR = 3600, DAY = 24 * HOUR;
    if (const std::string player = _robot.server().socialNetworkCodeAuthorized() + _robot.me().socialID();
        std::exchange(_player, player) != player)
        _ends.clear();
    SystemManager& system = _robot.system();
    const MePlayerModel& me = _robot.me();
    struct Countdown {
        int64_t seconds;
        std::vector<int64_t> tickets = {};
    };
    std::map<std::string, Countdown> countdowns{
        {"endless lives", {Timestamp::secondsUntil(me.infiniteLifeTimeSec()), {HOUR / 2, 2 * HOUR}}},
        {"VIP", {system.getController<VIPController>()->getRemainSeconds(), {3 * DAY, 30 * DAY}}},
        {"the event", {system.getModel<EventLocationModel>()->expires()}}};
    if (const auto& offer = *system.getModel<FirstPaidModel>(); offer.isFirstPaidOfferAvailable())
        countdowns["the first purchase's offer"] = {offer.firstPaidTime()};
    for (const ChestVO& chest : system.getModel<TreasureChestModel>()->openedChests())
        countdowns["chest " + std::to_string(chest.location)] = {chest.timeout()};

    const int64_t time = backstage::serverTime();
    if (const int64_t passed = time - std::exchange(_lastTime, time); passed > ROUNDED)
        _lastSleep = passed;
    for (const auto& [name, countdown] : countdowns) {
        const int64_t seconds = std::max<int64_t>(countdown.seconds, 0);
        const auto known = _ends.find(name);
        const int64_t left = known == _ends.end() ? 0 : std::max<int64_t>(known->second - time, 0);
        const auto isNear = [&](int64_t expected) { return std::abs(seconds - expected) <= ROUNDED; };
        // With 600 seconds left, a ticket of 1800 may give 1800 or 2400. If it was got just before
        // a sleep of 1500, about 300 remain.
        const bool isAnotherTicket = std::ranges::any_of(countdown.tickets, [&](int64_t ticket) {
            return isNear(ticket) || isNear(left + ticket) || isNear(ticket - _lastSleep);
        });
        const bool isAnew = left <= ROUNDED && seconds <= 31 * DAY && countdown.tickets.empty();
        // With 3600 seconds left, 3500 passes as rounding and 3400 throws, ticket or not. More
        // than expected needs a ticket, or a countdown without tickets that had run out.
        if (known != _ends.end() && !isNear(left) && (seconds < left || !(isAnotherTicket || isAnew)))
            throw std::runtime_error(name + " has " + std::to_string(seconds) + " seconds left instead of " +
                                     std::to_string(left));
        // The end follows the latest word, so a tolerated difference becomes part of the next
        // comparison.
        _ends[name] = time + seconds;
    }
}

void Promises::checkTexts(const Container& container) {
    // Finds times such as "-1:30", "1234:56" or "0:75", the word nan, and ten digits in a row.
    static const std::regex NONSENSE(R"(-\d*:|:-|\d{4,}:\d\d|:[6-9]\d\b|\bnan\b|\d{10})");
    for (int i = 0; i < container.count(); ++i) {
        const DisplayObject* child = container.at(i).get();
        if (!child->visible())
            continue;
        if (const auto* text = dynamic_cast<const Text*>(child);
            text && std::regex_search(text->text(), NONSENSE))
            throw std::runtime_error(container.name() + "." + text->name() + " says " + text->text());
        if (const auto* inner = dynamic_cast<const Container*>(child))
            checkTexts(*inner);
    }
}
