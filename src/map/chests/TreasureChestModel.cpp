/*
 * Keeps what the server tells of the chests: their contents and unlocking levels in _data, those
 * opened before in _opened. Events replace either one as a whole, and a tick each second tells of
 * running countdowns. The questions about a chest join both with the progress on its branch.
 * open() only asks the server and passes on the drop; _opened changes in listArrived() alone.
 */
#include "map/chests/TreasureChestModel.h"

#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "game/LevelsModel.h"
#include "map/MapBranchesModel.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "server/Timestamp.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cstdio>

using ObjectUtil::valueOf;

namespace {

constexpr Event<Json> CHESTS{"chests"}, OPEN_CHESTS{"chests_open"};

}

int ChestVO::timeout() const {
    // -1 means no next opening and must stay distinct from 0, which the other methods read as
    // ready again.
    return hasNextOpening ? Timestamp::secondsUntil(readyAt) : -1;
}

std::string ChestVO::convertToHHMMSS(int seconds) {
    char text[32];
    // 3725 seconds give 01:02:05. Hours are not wrapped into days, so 90000 seconds give 25:00:00.
    std::snprintf(text, sizeof text, "%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
    return text;
}

TreasureChestModel::TreasureChestModel(SystemManager& systemManager)
    : _systemManager(systemManager),
      _branches(*systemManager.getModel<MapBranchesModel>()) {
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("chests", CHESTS);
    server.registerServiceEvent("open_chests", OPEN_CHESTS);
    // A null answer is ignored, so the last known description stays.
    _listeners.push_back(server.on(CHESTS, [this](const Json& chests) {
        if (!chests.is_null())
            _data = chests;
    }));
    _listeners.push_back(server.on(OPEN_CHESTS, [this](const Json& chests) { listArrived(chests); }));
    // Whoever has opened none is told of none.
    _listeners.push_back(systemManager.getController<PlayerController>()->on(
        PlayerController::PLAYER_CHANGED, [this] { listArrived(Json::array()); }));
    _listeners.push_back(systemManager.on(SystemManager::TIMER_EVERY_SECOND, [this] { tick(); }));
    _listeners.push_back(
        server.gameServerManager().on(GameServerManager::SYNCHRONIZED, [this] { updateChestInfo(); }));
    // The phone's controller may be absent. Where it exists, the notification asks for its delay
    // through this callback, and gets 0 outside a social network or when nothing is filling.
    if (auto* phone = systemManager.getController<MobileController>())
        phone->mobile().notifications().add("push_mob_text_13", [this, phone] {
            return phone->mobile().isInSocialNetwork() ? secondsUntilNextChest() : 0;
        });
}

int TreasureChestModel::secondsUntilNextChest() const {
    // 0 stands for nothing found yet, so chests that are ready or open for good are passed over:
    // timeouts of -1, 0, 300 and 120 give 120.
    int soonest = 0;
    for (const ChestVO& chest : _opened)
        if (const int seconds = chest.timeout(); seconds > 0 && (soonest == 0 || seconds < soonest))
            soonest = seconds;
    return soonest;
}

void TreasureChestModel::listArrived(const Json& chests) {
    // The new list replaces the old one entirely, so pointers from getOpenData() must not be kept
    // across this call.
    _opened.clear();
    if (chests.is_array())
        for (const Json& chest : chests)
            if (const int location = ObjectUtil::integer(chest, "location")) {
                const Json& timeout = valueOf(chest, "timeout");
                // A missing timeout becomes -1, a chest without a next opening. With 60 at server
                // time 1000 and no "ready_at", the chest is ready at 1060. Without seconds left,
                // readyAt is 0 and tick() passes it over.
                const int seconds = timeout.is_null() ? -1 : ObjectUtil::toInteger(timeout);
                const int64_t readyAt =
                    JsonReader(chest, "a chest").longInteger("ready_at", Timestamp::time() + seconds);
                _opened.push_back({location, seconds > -1, seconds > 0 ? readyAt : 0});
            }
    dispatch(UPDATE_TREASURE_CHEST_DATA);
    dispatch(EVENT_CHESTS_UPDATE);
}

// Tells of each chest that was still filling a second ago.
void TreasureChestModel::tick() {
    // With the last tick at 100 and now 101, a chest ready at 101 is told of once more and then
    // announced as ready; the next tick skips it. The minimum matters when the server's time steps
    // back, so that a chest which is filling again is not skipped.
    const int64_t now = Timestamp::time(), last = std::min(std::exchange(_lastTick, now), now);
    for (size_t index = 0; index < _opened.size(); ++index) {
        // The index and the copy keep the loop valid if a listener causes _opened to be replaced.
        const ChestVO chest = _opened[index];
        if (chest.readyAt <= last)
            continue;
        dispatch(UPDATE_TIME, chest);
        if (chest.readyAt <= now)
            dispatch(UPDATE_TREASURE_CHEST_DATA);
    }
}

const ChestVO* TreasureChestModel::getOpenData(int location) const {
    const auto found = std::ranges::find(_opened, location, &ChestVO::location);
    return found == _opened.end() ? nullptr : &*found;
}

int TreasureChestModel::getLevelToUnlockChest(int location) const {
    const Json& chest = valueOf(_data, std::to_string(location));
    return chest.is_null() ? -1 : ObjectUtil::integer(chest, "levelToUnlock");
}

bool TreasureChestModel::isUnlocked(int location) const {
    const int level = getLevelToUnlockChest(location);
    // The check for -1 is needed because a location without a chest would otherwise pass as
    // unlocked at level -1.
    return level != -1 && level <= _branches.getBranchLastCompletedLevel(location);
}

bool TreasureChestModel::isChestOpen(int location) const {
    const ChestVO* chest = getOpenData(location);
    // A chest that stays open for good has -1 and counts as open; one that was never opened has no
    // record and does not.
    return chest && chest->timeout() != 0;
}

bool TreasureChestModel::isChestReadyToBeOpened(int location) const {
    return isUnlocked(location) && !isChestOpen(location);
}

// The top panel only reminds of chests that were opened before. New ones are found on the map.
int TreasureChestModel::getFirstPreparedChest() const {
    const auto found = std::ranges::find_if(
        _opened, [this](const ChestVO& chest) { return chest.timeout() == 0 && isUnlocked(chest.location); });
    // 0 can mean none because listArrived() stores no chest with location 0.
    return found == _opened.end() ? 0 : found->location;
}

bool TreasureChestModel::canGive(int resource, bool isLoggedIn) const {
    const std::vector<int>& levels = _systemManager.getModel<LevelsModel>()->ids();
    for (const auto& [key, chest] : _data.items()) {
        const int location = ObjectUtil::toInteger(key);
        const bool wasOpened = getOpenData(location) != nullptr;
        // The first opening has its own drop under "1", later ones use "2". Without a login, only
        // chests that were never opened count.
        const Json& drop = ObjectUtil::getValueByKeys(chest, {"drop", wasOpened ? "2" : "1", "resources"});
        // The list also has the chests of lands that are still to come.
        if (std::ranges::count(levels, getLevelToUnlockChest(location)) > 0 && (isLoggedIn || !wasOpened) &&
            ObjectUtil::integer(drop, std::to_string(resource)) > 0)
            return true;
    }
    return false;
}

void TreasureChestModel::updateChestInfo() {
    auto& server = *_systemManager.getController<ServerConnection>();
    server.apiRequest("resource/getchests", Json::object(), [&server](const ServerAnswer& answer) {
        // Only a real answer with a list goes into the save; an emulated one is not written back.
        if (const Json& chests = valueOf(answer.data, "open_chests"); chests.is_array() && !answer.isEmulated)
            server.gameServerManager().saveOfflineSave({{"open_chests", chests}});
    });
}

void TreasureChestModel::open(int location, std::function<void(const Json& drop)> callback) {
    // A second request for the same location is dropped without a callback while the first is
    // pending.
    if (!_opening.insert(location).second)
        return;
    _systemManager.getController<ServerConnection>()->apiRequest(
        "resource/openchest", {{"location", location}},
        _alive.guard([this, location, callback = std::move(callback)](const ServerAnswer& answer) {
            // The location is released before the callback and after a failure too, so the chest
            // can be asked for again.
            _opening.erase(location);
            if (answer.ok())
                callback(ObjectUtil::getValueByKeys(answer.data, {"chest_drop"}));
        }));
}
