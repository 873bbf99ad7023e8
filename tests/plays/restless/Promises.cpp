#include "plays/restless/Promises.h"

#include "map/chests/TreasureChestModel.h"
#include "platform/text/Text.h"
#include "services/MobileController.h"
#include "shop/FirstPaidModel.h"

#include <regex>

static Mobile& mobileOf(Robot& robot) {
    return robot.system().getController<MobileController>()->mobile();
}

Promises::Promises(Robot& robot)
    : _robot(robot),
      _refusal(mobileOf(robot).on(Mobile::LOGIN_REFUSED,
                                  [this] { _refused = _robot.server().player().network; })) {}

void Promises::look() {
    checkLogin();
    checkWins();
    checkEnds();
    if (now() < _nextLook)
        return;
    _nextLook = now() + 1;
    checkTexts(*_robot.stage);
}

// No server here refuses anybody by itself.
void Promises::checkLogin() {
    if (mobileOf(_robot).isPlayerThere())
        _players.insert(_robot.server().socialNetworkCodeAuthorized());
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
        const auto same = std::ranges::find_if(levels, [&](const Json& record) {
            return record["level"] == win["level"] &&
                   ObjectUtil::integer(record, "score") >= ObjectUtil::integer(win, "score");
        });
        if (same == levels.end())
            throw std::runtime_error("a win was taken back: " + win.dump());
    }
    known = levels;
}

// A server may count in minutes, and its word takes up to half a minute.
void Promises::checkEnds() {
    constexpr int64_t ROUNDED = 120, LONGEST = 31 * 24 * 3600;
    if (const PlayerID player = _robot.server().player();
        std::exchange(_player, player) != player || !mobileOf(_robot).isPlayerThere())
        return _ends.clear();
    const MePlayerModel& me = _robot.me();
    std::map<std::string, int64_t> left{{"endless lives", Timestamp::secondsUntil(me.infiniteLifeTimeSec())},
                                        {"VIP", Timestamp::secondsUntil(me.vipExpiresTime())}};
    if (const auto& offer = *_robot.system().getModel<FirstPaidModel>(); offer.isFirstPaidOfferAvailable())
        left["the first purchase's offer"] = offer.firstPaidTime();
    for (const ChestVO& chest : _robot.system().getModel<TreasureChestModel>()->openedChests())
        left["chest " + std::to_string(chest.location)] = chest.timeout();

    const int64_t time = backstage::serverTime();
    for (const auto& [name, seconds] : left) {
        const auto known = _ends.find(name);
        if (seconds > LONGEST)
            throw std::runtime_error(name + " would last for " + std::to_string(seconds) + " seconds");
        if (known != _ends.end() && std::max<int64_t>(seconds, 0) < known->second - time - ROUNDED)
            throw std::runtime_error(name + " has " + std::to_string(seconds) + " seconds left instead of " +
                                     std::to_string(known->second - time));
        if (seconds > 0)
            _ends[name] = time + seconds;
    }
}

void Promises::checkTexts(const Container& container) {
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
