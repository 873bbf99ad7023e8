// The timed event that the game server has announced: how long it goes on, and what its levels bring. Its
// levels are told to the server by their number within the event.
#pragma once

#include "game/GameModel.h"
#include "platform/basics/Event.h"
#include "server/Timestamp.h"

#include <map>
#include <optional>
#include <set>

struct EventLocationRewardVO {
    std::string type, id;
    int count = 0;
};

class EventLocationModel : public IEventLocationModel, public EventDispatcher {
public:
    static constexpr const char* LOG = "EventLocationModel";
    static constexpr int LEVELS_IN_LOCATION_COUNT = 5; // of each phase
    static constexpr Event<> DATA_UPDATE{"dataUpdate"};

    explicit EventLocationModel(ServerConnection& server);

    int eventId() const { return _status.eventId; }
    int expires() const { return Timestamp::secondsUntil(_status.endsAt); } // in so many seconds
    bool isAvailable() const { return expires() > 0; }
    const std::string& levelsConfigUrl() const { return _status.levelsUrl; }
    const std::string& levelsConfigName() const { return _status.levelsName; }
    bool oneLifeSprint() const { return _status.oneLifeSprint; }
    void forget(); // another player comes, who may have no event

    // The player is on its map, or plays one of its levels.
    bool isInEventLocation() const override { return _isInEventLocation; }
    void setIsInEventLocation(bool isInside) { _isInEventLocation = isInside; }

    using Rewards = std::vector<EventLocationRewardVO>;
    const Rewards* getRewardsForLevel(int level) const; // none where it brings nothing
    const Rewards* getRewardsForPhase(int phase) const; // those of its last level
    bool isAlreadyGotRewards(int level) const {
        return _status.taken.contains(level) || _accepted.contains(level);
    }
    bool isRewardsAwaiting(int level) const { return _status.awaiting.contains(level); }

    void startLevel(int level, ServerConnection::Callback callback) override;
    void endLevel(const LevelEnd& end, ServerConnection::Callback callback) override;
    void acceptReward(int level, ServerConnection::Callback callback); // without an error, it was taken
    void getStatus(ServerConnection::Callback callback);

    // The third level of event 12 is 1000120003 among all levels.
    int getEventLevelId(int number) const;
    static int getNormalLevelId(int level);  // 3, and
    static int getEventIdByLevel(int level); // 12

private:
    struct Status {
        int eventId = 0;
        int64_t endsAt = 0; // in the server's time
        std::string levelsUrl, levelsName;
        bool oneLifeSprint = false;
        std::map<int, Rewards> rewards; // by levels, as all here
        std::set<int> taken, awaiting;
    };

    static std::optional<Status> read(const Json& section);
    void tellOfLevel(const char* method, int level, Json parameters, ServerConnection::Callback callback);

    ServerConnection& _server;
    Status _status;
    std::set<int> _accepted; // by this player, in this run
    bool _isInEventLocation = false;
    Listener _listener;
    Alive _alive;
};
