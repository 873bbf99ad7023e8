// A player who never waits: taps, drags, two fingers, the back key, a turned window, hours of sleep, another
// login and a failing backstage, all at random instants and all from one seed. After each deed it looks for
// what must never happen.
#pragma once

#include "app/Robot.h"
#include "platform/basics/Random.h"
#include "plays/restless/Fairness.h"
#include "plays/restless/Promises.h"
#include "plays/restless/Watchers.h"
#include "plays/restless/Worlds.h"

#include <deque>

class RestlessPlayer {
public:
    // `story` always holds the seed and the last deeds.
    RestlessPlayer(Robot& robot, uint64_t seed, World& world, std::string& story);

    // Does one thing and lets a moment pass. Throws what it finds wrong.
    void act();
    // A long rest begins with what the deeds before it have started. After that the game has little to ask.
    void rest();

private:
    struct Target {
        std::string name;
        Point place;
    };

    void tapButton();
    void tapAnywhere();
    void tapTwice();
    void holdButton();
    void liftFinger();
    void drag();
    void makeMove();
    void playOn();
    void pressBackKey();
    void leaveWhileWaiting();
    void turnWindow();
    void resizeWindow();
    void leaveAndReturn();
    void linger();
    void changeWeather();
    void changeOffers();
    void connect();
    void changePlayer();
    void refuseSession();

    enum Disturbance { NONE, OTHER_HAND, TAKEN_AWAY };
    void touch(int finger, TouchPhase phase, Point place, bool isCancelled = false);
    void tap(const Target& target);
    void stroke(Point from, Point to, int steps, Disturbance disturbance = NONE);
    void followLesson(const Json& arrow);
    void followFinger(const std::pair<CellPosition, CellPosition>& swap);
    void loseFinger(Point place);
    bool isBoardFree(Point place) const;
    void findButtons(const Container& container, std::vector<Target>& found) const;
    Target anyButton();
    Target buttonWith(std::initializer_list<std::string_view> words);
    Point anyPlace();
    void wait(double seconds);
    void note(const std::string& deed);

    Robot& _robot;
    uint64_t _seed;
    const double _frame = _seed % 3 == 1 ? 0.2 : 1.0 / 30; // some phones are slow
    const bool _isThrifty = _seed % 5 < 3;                 // whoever pays no money is offered videos
    std::string& _story;
    Random _random;
    World& _world;
    Watchers _watchers;
    Promises _promises;
    Fairness _fairness;
    std::optional<Point> _heldFinger; // the second finger, while it is down
    double _heldSince = 0;
    bool _isSpoilt = false; // something of backstage goes wrong
    std::deque<std::string> _deeds;
};
