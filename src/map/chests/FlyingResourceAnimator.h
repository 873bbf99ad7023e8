// What was in a chest flies to where it is kept, one thing after the other: coins to their counter, all else
// home. Whatever still flies ends with the animator.
#pragma once

#include "framework/motion/MotionPaths.h"
#include "resource/AssetManagerExt.h"

#include <nlohmann/json.hpp>

struct ChestReward {
    Point globalStartPoint;
    Json data; // {"coins": 30, "resources": {"1": 2}, "boosters": {"2": 1}}
};

struct TreasureResourceIcon {
    std::string picture;
    bool isCoins = false;
    int resourceID = 0, count = 0;
};

class FlyingResourceAnimator : public EventDispatcher {
public:
    static constexpr double FLYING_TIME = 1, TIME_INTERVAL = 0.4;
    static constexpr Event<TreasureResourceIcon> START_RESOURCE_FLY{"StartResourceFly"},
        ONE_RESOURCE_COMPLETE{"OneResourceComplete"};
    static constexpr Event<> LAST_RESOURCE_FLY{"LastResourceFly"}, COMPLETE{"complete"};

    explicit FlyingResourceAnimator(Pack pictures) : _pictures(std::move(pictures)) {}
    ~FlyingResourceAnimator() override;

    // Between places of the stage. It is complete at once where there is nothing to fly.
    void createFlyingResources(Point start, Point home, Point coins, const Json& drop);
    void onAppResize(Point start, Point home); // from now on everything flies home

    static std::vector<TreasureResourceIcon> iconsOf(const Json& drop);

private:
    struct Flight {
        TreasureResourceIcon icon;
        std::shared_ptr<Container> view;
        BezierCurvePath path;
    };

    void launch(Flight& flight, size_t number);
    void landed(Flight& flight);

    const Pack _pictures;
    std::vector<Flight> _flights;
    size_t _landed = 0;
};
