/*
 * Holds the wheel's sectors and takes a turn from the player's wish to the prize. roll() sets
 * DRAWING and has the prize drawn, rolled() keeps it in _prize, and a listener turns the wheel to
 * it, or it is taken at once. takePrize() then adds it to the save, if it was drawn here, or asks
 * the server to hand it over. The offline save notes a prize that nobody has taken, and such a one
 * has to be settled before the next is drawn.
 */
#include "shop/WheelModel.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/net/InternetChecker.h"
#include "core/utils/MathUtil.h"
#include "core/utils/ObjectUtil.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

#include <algorithm>

static constexpr Event<Json> STATUS_SECTION{"event_wheel_fortune_status_change"};

WheelModel::WheelModel(SystemManager& systemManager)
    : _server(*systemManager.getController<ServerConnection>()) {
    _server.registerServiceEvent("wheel_fortune_status", STATUS_SECTION);
    _statusListener = _server.on(STATUS_SECTION, [this](const Json& section) { readStatus(section); });
}

int WheelModel::getItemIndexByType(const std::string& itemType) const {
    // The wanted string has the form of PrizeItemVO::key(): type booster, id 1 and count 1 make
    // booster_1_1.
    const auto found = std::ranges::find(_items, itemType, &WheelItemData::itemType);
    return found == _items.end() ? -1 : static_cast<int>(found - _items.begin());
}

void WheelModel::randomizeItems() {
    constexpr int SWAPS = 10;
    const int count = static_cast<int>(_items.size());
    for (int swap = 0; count > 0 && swap < SWAPS; ++swap) {
        const int one = MathUtil::random.below(count), other = MathUtil::random.below(count);
        std::swap(_items[one], _items[other]);
    }
}

void WheelModel::makeStrictItemsSequenceByItemTypes(const std::vector<std::string>& itemTypes) {
    std::vector<WheelItemData> found;
    for (const std::string& type : itemTypes)
        if (const int index = getItemIndexByType(type); index >= 0)
            found.push_back(_items[index]);
    makeStrictItemsSequence(found);
}

void WheelModel::makeStrictItemsSequence(const std::vector<WheelItemData>& items) {
    // The first entry stays where it is, and each further one is taken out and put right after the
    // one before. With A, V, C, B on the wheel and V, B wanted, B goes out, V is at 1, and B comes
    // in at 2: A, V, B, C. The place is looked up after the erasing, which may have shifted it.
    for (size_t next = 1; next < items.size() && !_items.empty(); ++next) {
        if (const int index = getItemIndexByType(items[next].itemType); index >= 0)
            _items.erase(_items.begin() + index);
        _items.insert(_items.begin() + (getItemIndexByType(items[next - 1].itemType) + 1), items[next]);
    }
}

void WheelModel::getWheelStatus() {
    if (!_server.gameServerManager().isGuest()) // The server keeps no status for a guest.
        _server.apiRequest("wheel-fortune/getwheelstatus", Json::object());
}

void WheelModel::readStatus(const Json& section) {
    if (section.is_null())
        return;
    const JsonReader reader(section, "wheel_fortune_status");
    // The old values stand in for fields that are missing, and nothing is stored unless the whole
    // section could be read.
    const Status status{reader.integer("cool_down", _status.coolDown),
                        reader.integer("free_wheel_tries", _status.freeWheelTries),
                        reader.integer("payed_rolls", _status.payedRolls),
                        reader.integer("real_pack_id", _status.realPackID)};
    if (!reader.ok())
        return Log::error(LOG, this, reader.problem());
    _status = status;
    dispatch(STATUS_CHANGED);
}

// ---- Turning it

void WheelModel::setState(WheelState state) {
    _state = state;
    dispatch(STATE_CHANGED);
    // Asked anew after STATE_CHANGED, since a listener may have set another state. ROLL_END also
    // comes when the wheel was standing still before.
    if (!isRolledNow())
        dispatch(ROLL_END);
}

void WheelModel::leave() {
    takePrize();
    // A prize still being drawn can't be taken yet. DRAWING_UNSEEN lets rolled() take it when the
    // answer comes.
    const bool isDrawing = _state == WheelState::DRAWING || _state == WheelState::DRAWING_UNSEEN;
    setState(isDrawing ? WheelState::DRAWING_UNSEEN : WheelState::READY);
}

void WheelModel::playerCame() {
    // Nothing of the last player may go on: neither their prize nor the turn that waited in
    // _afterTaking.
    forgetPrize();
    _isTakingPrize = false;
    _afterTaking = nullptr;
    setState(WheelState::READY);
}

void WheelModel::rollWheel() {
    roll(_cachedStatus);
}

void WheelModel::rollWheelForVideoAds() {
    roll(BY_VIDEOADS);
}

// Whoever comes back to the wheel sees the prize for which the server was asked before.
void WheelModel::roll(int type) {
    // Read before setState() overwrites it. A request on its way is enough, so whoever comes back
    // gets DRAWING again and no second draw.
    const bool isAsked = _state == WheelState::DRAWING || _state == WheelState::DRAWING_UNSEEN;
    setState(WheelState::DRAWING);
    if (isAsked)
        return;
    // The next prize would take the place of one that the server has refused to hand over, so that is asked
    // for once more. While it is refused the turn stays owed, too.
    const auto draw = [this, type] { hasDrawnPrize() ? rollFailed() : this->draw(type); };
    // While a takeprize request is running, the turn waits for its answer and then looks again
    // whether a prize is left. The draw lambda checks once more after the asking, so a prize that
    // is refused again ends in rollFailed().
    if (_isTakingPrize)
        _afterTaking = [this, draw] { hasDrawnPrize() ? askForPrize(draw) : draw(); };
    else if (hasDrawnPrize())
        askForPrize(draw);
    else
        draw();
}

void WheelModel::draw(int type) {
    const Alive& player = _server.gameServerManager().whilePlaying();
    _server.apiRequest("wheel-fortune/rollwheel", {{"roll_type", type}},
                       _alive.guard(player.guard([this](const ServerAnswer& answer) { rolled(answer); })));
}

void WheelModel::rolled(const ServerAnswer& answer) {
    if (!answer.ok() || !readPrize(answer.data))
        return rollFailed();
    // Set before the event, because a listener may take the prize within it, and takePrize() goes
    // by this flag.
    _isDrawnHere = answer.isEmulated;
    dispatch(ROLL_WHEEL_SUCCESS);
    if (_state == WheelState::TURNING)
        return;
    takePrize();
    setState(WheelState::READY);
}

void WheelModel::rollFailed() {
    setState(WheelState::READY);
    dispatch(ROLL_WHEEL_FAILED);
}

bool WheelModel::readPrize(const Json& answer) {
    const JsonReader reader(answer, "wheel-fortune/rollwheel");
    const JsonReader roll = reader.object("wheel_fortune_roll"), prize = roll.object("prize");
    const PrizeItemVO won{prize.text("id"), prize.text("type"), prize.integer("count")};
    const int status = roll.integer("cached", NO);
    if (!reader.ok()) {
        Log::error(LOG, this, reader.problem());
        return false;
    }
    // Only a whole answer gets this far. After a broken one the last prize and its status remain.
    _prize = _prizeAtOffline = won;
    _cachedStatus = status;
    return true;
}

// A server whose answer was lost may have drawn another prize. The player gets the one that the wheel shows.
void WheelModel::takePrize() {
    if (!_prize)
        return;
    // Copied and forgotten first, so a second call finds nothing and can't give the prize twice.
    const PrizeItemVO won = *_prize;
    forgetPrize();
    if (!_isDrawnHere)
        return askForPrize();
    _server.gameServerManager().change([&](SaveEditor& save) {
        save.addPrize(won.type, ObjectUtil::toInteger(won.id), won.count);
        save.sections()[saveSections::WHEEL_PRIZE] = false;
    });
}

void WheelModel::takeOwedPrize() {
    // A prize in _prize is left to takePrize(), and one already asked for to prizeTaken().
    if (hasDrawnPrize() && !_prize && !_isTakingPrize)
        askForPrize();
}

void WheelModel::forgetPrize() {
    _prize.reset();
    _cachedStatus = NO;
}

void WheelModel::askForPrize(std::function<void()> then) {
    _isTakingPrize = true;
    _afterTaking = std::move(then);
    _server.apiRequest("wheel-fortune/takeprize", Json::object(),
                       _alive.guard([this](const ServerAnswer& answer) { prizeTaken(answer); }));
}

// A server need not tell that no prize is left. Another phone may have taken it.
void WheelModel::prizeTaken(const ServerAnswer& answer) {
    const bool isGone = answer.ok() || answer.error == "no prize";
    // After an emulated success without internet, the server is told later. If the server itself
    // says that the prize is gone, the note in the save is cleared. After another error the note
    // stays, and takeOwedPrize() can ask again.
    if (answer.ok() && answer.isEmulated) {
        if (!InternetChecker::isInternetAvailable())
            resetWhenOnline();
    } else if (isGone && hasDrawnPrize()) {
        _server.gameServerManager().saveOfflineSave({{saveSections::WHEEL_PRIZE, false}});
    }
    // Cleared before next() runs, since that may call askForPrize(), which sets both again for a
    // new request.
    _isTakingPrize = false;
    if (const auto next = std::exchange(_afterTaking, nullptr))
        next();
}

// ---- Without a connection

// The server must not give once more what the player already has. Another prize may have been drawn since.
void WheelModel::resetWhenOnline() {
    // Set while offline, so the first change is the connection's return. The listener stops
    // itself, so one loss of connection brings one reset at most.
    _internetListener = InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, [this] {
        _internetListener.stop();
        if (!hasDrawnPrize())
            _server.apiRequest("wheel-fortune/resetWheel", Json::object());
    });
}

bool WheelModel::hasDrawnPrize() const {
    return ObjectUtil::valueOf(_server.gameServerManager().getOfflineSave(), saveSections::WHEEL_PRIZE)
        .is_object();
}
