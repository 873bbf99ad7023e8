/*
 * Keeps the level that each location's chest needs and the chests that were opened, with their
 * seconds until the next opening. Two server events replace these lists as a whole, and a timer
 * counts the seconds down between them. Whether a chest is ready is worked out from both lists
 * when asked, never stored. open() only sends a request: the chest counts as opened once a new
 * list arrives. Both requests can also be answered offline, from the save.
 */
#include "map/TreasureChestModel.h"

#include "core/ObjectUtil.h"
#include "map/MapBranchesModel.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "server/offline/MobileServerManager.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cstdio>

using ObjectUtil::valueOf;

namespace {

constexpr Event<Json> CHESTS{"chests"}, OPEN_CHESTS{"chests_open"};

}

// 3725 seconds become 01:02:05. Hours are not cut at a day, so 90000 become 25:00:00. A negative
// number would put minus signs into the text, so callers pass 0 or more.
std::string ChestVO::convertToHHMMSS(int seconds) {
    char text[32];
    std::snprintf(text, sizeof text, "%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
    return text;
}

TreasureChestModel::TreasureChestModel(SystemManager& systemManager)
    : _systemManager(systemManager),
      _branches(*systemManager.getModel<MapBranchesModel>()) {
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("chests", CHESTS);
    server.registerServiceEvent("open_chests", OPEN_CHESTS);
    // The keys are location numbers written as text. A location that the new data leaves out is
    // locked from then on, and data that is no object locks them all.
    _listeners.push_back(server.on(CHESTS, [this](const Json& chests) {
        _levelsToUnlock.clear();
        if (chests.is_object())
            for (const auto& [location, chest] : chests.items())
                _levelsToUnlock[ObjectUtil::toInteger(location)] =
                    ObjectUtil::integer(chest, "levelToUnlock");
    }));
    _listeners.push_back(server.on(OPEN_CHESTS, [this](const Json& chests) { listArrived(chests); }));
    _listeners.push_back(systemManager.on(SystemManager::TIMER_EVERY_SECOND, [this] { tick(); }));

    auto& offline = *systemManager.getController<MobileServerManager>();
    offline.answerOffline("resource/openchest", [this](const Json& parameters, Json& save) {
        return openOffline(ObjectUtil::integer(parameters, "location"), save);
    });
    offline.answerOffline("resource/getchests", [](const Json&, Json& save) {
        return Json{{"data", {{"open_chests", saveSections::list(save, "open_chests")}}}};
    });
}

// Replaces the whole list. A timeout of null is stored as -1 and means open for good, 0 means that
// it can be opened again, and 30 means open for 30 more seconds. Entries with location 0 are
// skipped, which leaves 0 free as the "none" of firstPreparedChest().
void TreasureChestModel::listArrived(const Json& chests) {
    _opened.clear();
    if (chests.is_array())
        for (const Json& chest : chests)
            if (const int location = ObjectUtil::integer(chest, "location")) {
                const Json& timeout = valueOf(chest, "timeout");
                const int seconds = timeout.is_null() ? -1 : ObjectUtil::toInteger(timeout);
                _opened.push_back({location, seconds, seconds > -1});
            }
    // Sent after the loop, because listeners read the model at once and must find the complete
    // list.
    dispatch(UPDATE_TREASURE_CHEST_DATA);
    dispatch(EVENT_CHESTS_UPDATE);
}

void TreasureChestModel::tick() {
    // Goes by index and hands out a copy, because a listener might cause the list to be replaced
    // during dispatch. References into it would then dangle, while the index is compared with the
    // current size on each round.
    for (size_t index = 0; index < _opened.size(); ++index) {
        // Skips -1 as well as 0, so the end is reported once: from 2 the listeners get 1, then 0,
        // then nothing more.
        if (_opened[index].timeout <= 0)
            continue;
        --_opened[index].timeout;
        const ChestVO chest = _opened[index];
        dispatch(UPDATE_TIME, chest);
        if (chest.timeout == 0)
            dispatch(UPDATE_TREASURE_CHEST_DATA);
    }
}

// The pointer leads into the list and is valid until the next list arrives, so use it at once and
// do not store it.
const ChestVO* TreasureChestModel::getOpenData(int location) const {
    const auto found = std::ranges::find(_opened, location, &ChestVO::location);
    return found == _opened.end() ? nullptr : &*found;
}

int TreasureChestModel::getLevelToUnlockChest(int location) const {
    const auto found = _levelsToUnlock.find(location);
    return found == _levelsToUnlock.end() ? -1 : found->second;
}

bool TreasureChestModel::isUnlocked(int location) const {
    const int level = getLevelToUnlockChest(location);
    // The -1 of an unknown location has to be excluded first, since it would pass the comparison
    // with any level from 0 up. A chest that needs level 20 is unlocked once 20 itself is
    // completed.
    return level != -1 && level <= _branches.getBranchLastCompletedLevel(location);
}

bool TreasureChestModel::isChestOpen(int location) const {
    const ChestVO* chest = getOpenData(location);
    // Without an entry it is not open. With one it is open while seconds remain, or for good if no
    // next opening was given.
    return chest && (chest->timeout > 0 || !chest->hasNextOpening);
}

bool TreasureChestModel::isChestReadyToBeOpened(int location) const {
    return isUnlocked(location) && !isChestOpen(location);
}

// Only those that were opened before: the others are found on the way.
int TreasureChestModel::firstPreparedChest() const {
    const auto found = std::ranges::find_if(_opened, [this](const ChestVO& chest) {
        return chest.hasNextOpening && chest.timeout <= 0 && isUnlocked(chest.location);
    });
    return found == _opened.end() ? 0 : found->location;
}

void TreasureChestModel::updateChestInfo() {
    _systemManager.getController<ServerConnection>()->apiRequest("resource/getchests", Json::object());
}

void TreasureChestModel::open(int location, std::function<void(const Json& drop)> callback) {
    _systemManager.getController<ServerConnection>()->apiRequest(
        "resource/openchest", {{"location", location}},
        [callback = std::move(callback)](const ServerAnswer& answer) {
            // A failed answer ends here without a word to the caller, so nothing that waits for
            // the callback may depend on it coming.
            if (answer.ok())
                callback(ObjectUtil::getValueByKeys(answer.data, {"chest_drop"}));
        });
}

// Without the server: the first time it holds what the list of chests says, and then it stays open.
Json TreasureChestModel::openOffline(int location, Json& save) const {
    // Readiness is judged by the lists in memory, not by the save that is passed in.
    if (!isChestReadyToBeOpened(location))
        return {{"error", "the chest is closed"}};
    const Json& chest = valueOf(valueOf(save, "chests"), std::to_string(location));
    // The drop is either stored directly or under numbers, in which case number 1 is taken. These
    // are copies, so the changes to the save below cannot alter what is handed out.
    const Json drops = valueOf(chest, "drop"), first = valueOf(drops, "1");
    const Json& drop = first.is_null() ? drops : first;
    const auto pieces = [&](const char* kind) { return JsonReader(drop, "chests").value(kind).members(); };
    Json& profile = saveSections::object(save, saveSections::PROFILE);
    profile["coins"] = ObjectUtil::integer(profile, "coins") + ObjectUtil::integer(drop, "coins");
    if (valueOf(drop, "resources").is_object())
        for (const auto& [id, count] : pieces("resources")) {
            Json& resources = saveSections::object(save, "resources");
            resources[id] = ObjectUtil::integer(resources, id) + count.integer();
        }
    // Resources are summed under their id, but boosters are appended: the same booster from two
    // chests makes two entries.
    if (valueOf(drop, "boosters").is_object())
        for (const auto& [id, count] : pieces("boosters"))
            saveSections::list(save, "user_boosters")
                .push_back({{"booster_id", id}, {"amount", count.integer()}});
    // The -1 is what listArrived() reads as open for good, so no timer is shown for it.
    saveSections::list(save, "open_chests").push_back({{"location", location}, {"timeout", -1}});
    Json data = {{"chest_drop", drop}};
    // These sections go back whole, with the new totals and not just what was added. One that the
    // save does not have is left out.
    for (const char* section : {"open_chests", "resources", "user_boosters", saveSections::PROFILE})
        if (save.contains(section))
            data[section] = save[section];
    return {{"data", std::move(data)}};
}
