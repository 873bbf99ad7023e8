// What must hold in every frame, whatever the player does: no error in the log, a game that answers, and
// goods for everything that was paid.
#pragma once

#include "app/Robot.h"

class Watchers {
public:
    explicit Watchers(Robot& robot);

    void look();                         // throws what is wrong
    void countDeed();                    // throws when many in a row have changed nothing
    void expectLogin();                  // behind one that is still under way it may take as long again
    void expectTrouble(bool isExpected); // backstage fails, and the game may say so in its log
    void expectRefusal() { _isRefusalExpected = true; } // of a session, at once or after the level
    std::string scene() const;                          // "Lobby, CashShop"

private:
    // All numbers that rise when the player gets something, and the board, which a booster changes.
    struct Belongings {
        std::string network; // after a login they are somebody else's
        int coins = 0, boosters = 0;
        std::vector<int64_t> goods;
        std::string board;
    };

    void readLog();
    void checkAnswers();
    bool isAnswering();
    void checkGoods();
    void checkOffer();
    Belongings belongings() const;
    double now() const { return _robot.stage->clock().now(); }

    Robot& _robot;
    Listener _touches;
    int _fingersDown = 0;
    size_t _linesRead = 0;
    double _troubleUntil = 0;
    bool _isRefusalExpected = false;
    double _lastAnswer = 0;
    int _score = 0;
    Belongings _before;
    std::string _sight; // what the player saw after the last deed
    int _deedsInVain = 0;
    double _lastGoods = 0;
    std::optional<double> _paidAt;
    std::string _paidIn;
    double _lastRightOffer = 0;
};
