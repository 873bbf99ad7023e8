// Shows what fell: each gem goes its way from cell to cell, faster and faster, and swings out where it lands.
// Those that fall later start when all before them have come one cell further.
#pragma once

#include "match3/mechanics/IGameFieldView.h"
#include "match3/view/GemView.h"

class BaseGameFieldView;

class ViewFullDownGems : public Animated, public std::enable_shared_from_this<ViewFullDownGems> {
public:
    struct Options {
        Point shift{}; // of every point on the way
        std::function<void()> onStartBounceCallback{};
        std::function<void(GemView&)> onGemFallDownComplete{}; // it has swung out
    };

    // `complete` is called when the last gem rests.
    ViewFullDownGems(const GemFallSteps& steps, BaseGameFieldView& view, Options options,
                     std::function<void()> complete);

    bool advance(double seconds) override;

private:
    // The way of one gem, without a rest.
    struct GemFallTrajectory {
        std::shared_ptr<GemView> gem;
        std::vector<Point> wayPoints;
        int startStep;
        double speed; // points a second
        size_t next = 0;
        bool isMoving = false;  // its first frame has passed
        bool isWaiting = false; // has not reached a cell since the last beat

        std::string toString() const;
        int lastStep() const { return startStep + static_cast<int>(wayPoints.size()); }
    };

    GemFallTrajectory& trajectoryOf(const std::shared_ptr<GemView>& gem, int step);
    void startStep();
    // Whether it came to a new cell.
    bool move(GemFallTrajectory& fall, double seconds);
    void bounce(const GemFallTrajectory& fall);

    BaseGameFieldView& _view;
    Options _options;
    std::function<void()> _complete;
    std::vector<GemFallTrajectory> _pending, _active;
    size_t _left = 0; // gems that have not come to rest
    int _beat = 0;
};
