// What every player may count on, however odd the moment: a button takes the coins that it shows, only what
// is open to them is played and learnt, a win is celebrated once and by whoever has won, a lesson is given
// where it belongs, and nothing but the player's own deeds leads away from a screen or opens a video.
#pragma once

#include "app/Robot.h"

#include <set>

class Fairness {
public:
    explicit Fairness(Robot& robot);

    void fingerGoes(int finger); // soon: the player has read what it presses
    void deed() {                // of any kind
        _lastDeed = now();
        _isAsked = true;
    }
    void settle() { _settledAt = now() + SETTLING_SECONDS; }
    void look(); // throws what is wrong

private:
    static constexpr double SETTLING_SECONDS = 3; // a player's change and a dialog that closes take a moment

    struct Price {
        double shownAt;
        std::set<int64_t> numbers; // on the button
    };
    struct Level {
        std::string player; // who saw it begin
        bool isWon = false;
        double openUntil = 0;
    };

    std::string player() const;
    bool isPlayerChanging() const;
    void fingerCame(const Touch& touch);
    void coinsChanged(int coins);
    void checkLevel();
    void checkHeroes();
    void checkLesson();
    void checkWay();
    void checkVideo();
    void celebrated(const ShowRequest& dialog);
    double now() const { return _robot.stage->clock().now(); }

    Robot& _robot;
    Listener _dialogs, _purse, _fingers;
    int _coins = 0;
    std::string _player, _problem;
    double _settledAt = 0, _lastDeed = 0;

    std::map<int, std::weak_ptr<DisplayObject>> _pressed; // by finger
    std::deque<Price> _prices;
    struct Loss {
        double since;
        int coins;
        std::string problem;
    };
    std::optional<Loss> _unexplained;

    std::optional<Level> _level;
    std::map<int, int> _heroes; // their levels
    const CustomTutorial* _lesson = nullptr;
    std::string _pupil; // who saw it begin
    double _lessonFits = 0;

    std::map<std::string, std::set<int>> _wins; // by player: those that are still to be celebrated
    std::string _winner;                        // who has read the last "YOU WIN!"
    int _winnersLevel = 0;
    std::vector<TypeKey> _comesBack;            // to these news
    std::set<std::string> _told;                // after it

    TypeKey _screen;
    std::optional<double> _calmSince; // the game waits for the player
    bool _isAsked = true;             // a deed led to what goes on now

    std::optional<TypeKey> _videoPlace; // where the video was asked for that takes long to open
};
