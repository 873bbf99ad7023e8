// Somebody who may play the game: a friend, with what the game server tells of them.
#pragma once

#include "player/SocialUserModel.h"

class PlayerModel : public SocialUserModel {
public:
    // The server's profile. A wrong one is refused and changes nothing.
    virtual bool updateServerData(const Json& profile);
    bool hasServerData() const { return _hasServerData; }

    int level() const { return _level; } // the highest one open on the main map
    int lifeCount() const { return _lifeCount; }
    int maxLifeCount() const { return _maxLifeCount; }
    int vipType() const { return _vipType; } // 0, or how many days were bought: 3 or 30
    bool isVIP() const { return _isVIP; }
    void setIsVIP(bool isVIP);
    // Seconds between the last visit and the moment at which the server told of it: later visits are not
    // known. 0 where there was none.
    int64_t secondsAfterLastVisit() const { return _absence; }
    int daysAfterLastVisit() const;

    bool isInGame = false; // plays this game
    bool isJammed = false; // can't get past a level
    int jammedHelp = 0;    // 1: friends have sent help
    // What that help adds to the level at which the player is stuck: moves, or seconds.
    static constexpr int ADD_MOVES = 3, ADD_TIME = 15;

protected:
    bool readServerData(const Json& profile); // without telling anybody

    int _level = 0;
    int _lifeCount = 0;
    int _maxLifeCount = 0;

private:
    int64_t _absence = 0;
    int _vipType = 0;
    bool _isVIP = false;
    bool _hasServerData = false;
};
