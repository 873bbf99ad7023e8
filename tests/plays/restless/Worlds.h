// Every fourth seed plays in another world: its server is as honest as ours but has manners of its own, and
// the phone's clock is wrong or stands still with the phone for a night. And every fourth one is not alone:
// meanwhile a friend plays, and so does the player's own second phone.
#pragma once

#include "app/Robot.h"
#include "platform/basics/Random.h"

class World {
public:
    explicit World(int seed) : _seed(seed), _random(seed) {}

    bool isOther() const { return _seed % 4 == 1; }
    std::string name() const; // "a busy server, a clock that is a year off"

    // The player has played in an ordinary world before, and starts the game again in this one.
    RobotSetup begin(const std::filesystem::path& folder, const RobotSetup& setup);
    // Something happens in it. Tells what, or nothing.
    std::string turn(Robot& robot);

private:
    enum class PhoneClock { HOUR_OFF, SET_NOW_AND_THEN, SLEEPS_DURING_QUESTIONS, YEAR_OFF };

    PhoneClock clock() const { return static_cast<PhoneClock>(_seed / 4 % 4); }
    int64_t clockAhead() const;
    bool hasCompany() const { return _seed % 4 == 3; }
    std::string turnOfOthers(Robot& robot);

    int _seed;
    Random _random;
};
