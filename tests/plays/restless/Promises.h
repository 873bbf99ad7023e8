// What the game has promised and must keep, whatever the server says and the phone's clock shows: a login,
// the wins, and the moment at which something ends.
#pragma once

#include "app/Robot.h"

class Promises {
public:
    explicit Promises(Robot& robot);

    void look();                                        // throws what was broken
    void expectRefusal() { _isRefusalExpected = true; } // of a login, once
    bool expectsRefusal() const { return _isRefusalExpected; }

private:
    void checkLogin();
    void checkWins();
    void checkCountdowns();
    void checkTexts(const Container& container);
    double now() const { return _robot.stage->clock().now(); }

    Robot& _robot;
    std::set<std::string> _players; // by their networks
    std::string _refused;
    bool _isRefusalExpected = false;
    std::map<std::string, Json> _wins; // the list of each player
    std::string _player;
    std::map<std::string, int64_t> _ends; // the true time at which each thing of theirs ends
    int64_t _lastTime = 0, _lastSleep = 0;
    double _nextLook = 0;
    Listener _refusal;
};
