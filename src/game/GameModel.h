// Tells the game server that a level begins and how it ended. Levels of a timed event are told to that event.
#pragma once

#include "platform/basics/Json.h"
#include "server/ServerConnection.h"

class SystemManager;

struct LevelEnd {
    int level = 0;
    int score = 0;
    int stars = 0;
    bool isComplete = false;
    // Of the hero's two skills, joined by ";"; empty where nothing is known of them.
    std::string skillIDs, skillCharges;

    Json result() const; // as the server is told it, without the level's number
};

// What a level needs of the timed event that it may belong to.
class IEventLocationModel {
public:
    virtual ~IEventLocationModel() = default;
    virtual bool isInEventLocation() const = 0;
    virtual void startLevel(int level, ServerConnection::Callback callback) = 0;
    virtual void endLevel(const LevelEnd& end, ServerConnection::Callback callback) = 0;
};

class GameModel {
public:
    static constexpr const char *LEVEL_START = "level/start", *LEVEL_END = "level/end";

    explicit GameModel(SystemManager& systemManager) : _systemManager(systemManager) {}

    // `levelTop` holds the scores of friends.
    void startGame(int level, const Json& levelTop, ServerConnection::Callback callback = nullptr);
    void endGame(const LevelEnd& end, ServerConnection::Callback callback = nullptr);
    static Json getStartGameRequestData(int level, const Json& levelTop);

    bool isInEventLocation() const;
    // Ordinary levels left without a win since a level of an event was lost.
    int loseCount() const { return _loseCount; }
    void forgetLosses() {
        _loseCount = 0;
        _didLoseInEventLocation = false;
    }

private:
    SystemManager& _systemManager;
    int _loseCount = 0;
    bool _didLoseInEventLocation = false;
};
