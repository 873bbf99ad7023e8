/*
 * Keeps the last event status that the server has announced, and tells the server of levels begun,
 * levels ended and rewards taken. An announced section is first read into a fresh Status, which
 * replaces the old one only when it was read without a problem; then DATA_UPDATE goes out. Level
 * ids carry the event's id and the number within the event, and requests take the two apart again.
 * What the player accepts in this run is noted beside the server's own list, so a reward counts as
 * taken before the next status comes.
 */
#include "features/event/EventLocationModel.h"

#include "core/Log.h"
#include "core/utils/ObjectUtil.h"
#include "game/LevelsModel.h"

#include <nlohmann/json.hpp>

static constexpr Event<Json> EVENT_STATUS{"event_status_change"};

EventLocationModel::EventLocationModel(ServerConnection& server) : _server(server) {
    server.registerServiceEvent("event_status", EVENT_STATUS);
    _listener = server.on(EVENT_STATUS, [this](const Json& section) {
        // Null changes nothing and tells nobody. Another value that is no object keeps the status
        // as it is, but DATA_UPDATE is still sent.
        if (section.is_null())
            return;
        if (section.is_object()) {
            auto status = read(section);
            if (!status)
                return;
            // A refused section never gets here, so the former status stays whole and no listener
            // hears of it.
            _status = std::move(*status);
        }
        dispatch(DATA_UPDATE);
    });
}

// Without its fraction, and within what an int can hold.
static int wholeNumber(const JsonReader& record, std::string_view key, int otherwise) {
    // The clamp comes before the cast, because a double beyond the range of int must not be cast.
    // So 2.7 becomes 2, -3 becomes 0, and 5e9 becomes 2000000000.
    return static_cast<int>(std::clamp(record.number(key, otherwise), 0.0, 2e9));
}

// Rewards by their levels, each in a list or an object. A server without any may send an empty list, or
// false.
static std::map<int, EventLocationModel::Rewards> readRewards(const JsonReader& status) {
    std::map<int, EventLocationModel::Rewards> rewards;
    if (!ObjectUtil::valueOf(status.json(), "rewards").is_object())
        return rewards;
    for (const auto& [level, prize] : status.object("rewards").members()) {
        // Several rewards of one level are appended in the order in which they are read. Where
        // they come in an object, its keys are dropped.
        const auto add = [&list = rewards, id = ObjectUtil::toInteger(level)](const JsonReader& reward) {
            list[id].push_back({reward.text("type"), reward.text("id", ""), wholeNumber(reward, "count", 1)});
        };
        if (prize.json().is_array())
            std::ranges::for_each(prize.list(), add);
        else if (prize.json().is_object())
            for (const auto& member : prize.members())
                add(member.second);
    }
    return rewards;
}

std::optional<EventLocationModel::Status> EventLocationModel::read(const Json& section) {
    constexpr int MOST_EVENTS = 100'000; // the ids of their levels have to stay numbers
    const JsonReader status(section, "event_status");
    Status read;
    if (status.has("event_id"))
        read.eventId = status.integerFrom("event_id", 0, MOST_EVENTS);
    // The server sends the seconds that are left. They become a moment in its time, so that
    // expires() counts down without further word from it.
    read.endsAt = Timestamp::time() + wholeNumber(status, "expires", 0);
    read.levelsUrl = status.text("levels_url", "");
    read.levelsName = status.text("levels_config", "");
    read.oneLifeSprint = status.flag("one_life_sprint", false);
    read.rewards = readRewards(status);
    // A reward that was taken is a 1; one that waits tells what it is.
    if (const Json& states = ObjectUtil::getValueByKeys(section, {"rewards_status"}); states.is_object())
        for (const auto& [level, state] : states.items()) {
            // A state that is neither structured nor 1, such as 0, puts the level in neither set.
            if (state.is_structured())
                read.awaiting.insert(ObjectUtil::toInteger(level));
            else if (ObjectUtil::toInteger(state) == 1)
                read.taken.insert(ObjectUtil::toInteger(level));
        }
    // Asked after the last read, so that one check decides over the whole section and no half-read
    // status gets out.
    if (status.ok())
        return read;
    Log::error(LOG, TypeKey::of<EventLocationModel>(), "refused:", status.problem());
    return std::nullopt;
}

// The event keeps its name: its map or one of its dialogs may still be coming.
void EventLocationModel::forget() {
    // All but the id falls back to its default: no rewards, and an end at 0, so the event is no
    // longer available. DATA_UPDATE is not sent.
    _status = {.eventId = eventId()};
    _accepted.clear();
    _isInEventLocation = false;
}

int EventLocationModel::getEventIdByLevel(int level) {
    // The whole part of this division is the event, and the remainder below is the level's number
    // in it.
    return (level - LevelsModel::MIN_BONUS_LOCATION_LEVEL) / LevelsModel::MIN_LEVEL;
}

int EventLocationModel::getNormalLevelId(int level) {
    return (level - LevelsModel::MIN_BONUS_LOCATION_LEVEL) % LevelsModel::MIN_LEVEL;
}

int EventLocationModel::getEventLevelId(int number) const {
    // The number must stay below MIN_LEVEL, or the id would be read back as a level of the next
    // event.
    return LevelsModel::MIN_BONUS_LOCATION_LEVEL + eventId() * LevelsModel::MIN_LEVEL + number;
}

const EventLocationModel::Rewards* EventLocationModel::getRewardsForLevel(int level) const {
    const auto found = _status.rewards.find(level);
    // The pointer leads into _status, so it must not be kept beyond the next status or forget().
    return found == _status.rewards.end() ? nullptr : &found->second;
}

const EventLocationModel::Rewards* EventLocationModel::getRewardsForPhase(int phase) const {
    // Phases count from 1: with five levels each, phase 2 ends with level 10 of the event, and the
    // rewards of that level are returned.
    return getRewardsForLevel(getEventLevelId(phase * LEVELS_IN_LOCATION_COUNT));
}

// Another event may have been announced while the level was played.
void EventLocationModel::tellOfLevel(const char* method, int level, Json parameters,
                                     ServerConnection::Callback callback) {
    // The event's id is taken from the level itself, not from eventId(). These three values
    // replace any of the same name in the parameters.
    parameters.update(
        {{"action_id", getEventIdByLevel(level)}, {"location_id", 0}, {"level_id", getNormalLevelId(level)}});
    _server.apiRequest(method, parameters, std::move(callback));
}

void EventLocationModel::startLevel(int level, ServerConnection::Callback callback) {
    tellOfLevel("event/startlevel", level, Json::object(), std::move(callback));
}

void EventLocationModel::endLevel(const LevelEnd& end, ServerConnection::Callback callback) {
    tellOfLevel("event/endlevel", end.level, end.result(), std::move(callback));
}

// After a failure the server may have given it all the same, so it is asked.
void EventLocationModel::acceptReward(int level, ServerConnection::Callback callback) {
    // The request names the event alone. The level is only needed here, to note what was accepted.
    _server.apiRequest(
        "event/acceptreward", {{"action_id", eventId()}},
        _alive.guard([this, level, callback = std::move(callback)](const ServerAnswer& answer) {
            if (answer.ok()) {
                // Noted before the callback runs, so that a caller who asks isAlreadyGotRewards()
                // at once is told yes.
                _accepted.insert(level);
                return callback(answer);
            }
            // The caller gets the status data, but never the error of the status request: none if
            // the level counts as taken by now, else the one of the failed acceptance.
            getStatus(_alive.guard([this, level, callback, why = answer.error](const ServerAnswer& status) {
                callback({status.data, isAlreadyGotRewards(level) ? "" : why});
            }));
        }));
}

void EventLocationModel::getStatus(ServerConnection::Callback callback) {
    _server.apiRequest("event/getstatus", Json::object(), std::move(callback));
}
