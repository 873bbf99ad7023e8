/*
 * Plays the falls that the game logic has worked out step by step. The constructor joins each
 * gem's moves into trajectories, which wait in `_pending` until `startStep` moves them to
 * `_active`. `advance` carries the active ones along their points frame by frame, and hands each
 * that has arrived to `bounce`. The bounces run as tweens on the view's clock and may outlast the
 * last `advance` that returns true, so they hold this object, which must be owned by a shared
 * pointer.
 */
#include "match3/view/scenes/ViewFullDownGems.h"

#include "core/Log.h"
#include "match3/view/BaseGameFieldView.h"
#include "platform/motion/Tween.h"

static constexpr double ACCELERATION = 3100;   // points a second, each second
static constexpr double BOUNCE_SPEED = 94;     // points a second
static constexpr double BOUNCE_HEIGHT = 0.015; // seconds of the last speed
static constexpr double LONGEST_BOUNCE = 2;    // seconds

// The speed of a gem that has fallen half a cell from rest. Were a cell 31 points, it would be the
// root of 31 * 3100, which is 310 points a second.
static double startSpeed() {
    return std::sqrt(BoardArt::CELL * ACCELERATION);
}

// Two points from step 2 on, the first one passed, read "2-4:{(x=10, y=20),(x=10, y=30)},false,1".
std::string ViewFullDownGems::GemFallTrajectory::toString() const {
    std::string points;
    for (const Point& point : wayPoints)
        points += std::string(points.empty() ? "(x=" : ",(x=") + std::to_string(std::lround(point.x)) +
                  ", y=" + std::to_string(std::lround(point.y)) + ")";
    return std::to_string(startStep) + "-" + std::to_string(lastStep()) + ":{" + points + "}," +
           (next == wayPoints.size() ? "true," : "false,") + std::to_string(next);
}

ViewFullDownGems::ViewFullDownGems(const GemFallSteps& steps, BaseGameFieldView& view, Options options,
                                   std::function<void()> complete)
    : _view(view),
      _options(std::move(options)),
      _complete(std::move(complete)) {
    for (int step = 0; step < static_cast<int>(steps.size()); ++step)
        for (const GemFallStep& move : steps[step])
            trajectoryOf(view.addEntity(move.gem), step)
                .wayPoints.push_back(view.getCellCenterPoint(move.to) + _options.shift);
    // Counts trajectories, not gems: a gem with two of them bounces twice.
    _left = _pending.size();
}

// A gem that has rested for more than one step gets a second trajectory.
ViewFullDownGems::GemFallTrajectory& ViewFullDownGems::trajectoryOf(const std::shared_ptr<GemView>& gem,
                                                                    int step) {
    // `lastStep` is one past the last move. With moves in steps 3 and 4 it is 5, so a move in step
    // 6 still joins, while one in step 7 opens a new trajectory. This relies on the steps coming
    // in rising order.
    for (GemFallTrajectory& fall : _pending)
        if (fall.gem == gem && step <= fall.lastStep() + 1)
            return fall;
    return _pending.emplace_back(GemFallTrajectory{gem, {}, step, startSpeed()});
}

bool ViewFullDownGems::advance(double seconds) {
    // Runs backwards because finished trajectories are erased on the way.
    for (size_t i = _active.size(); i-- > 0;) {
        GemFallTrajectory& fall = _active[i];
        if (move(fall, seconds))
            fall.isWaiting = false;
        if (fall.next < fall.wayPoints.size())
            continue;
        // Must come before the erase, as `fall` refers into `_active`.
        bounce(fall);
        _active.erase(_active.begin() + static_cast<std::ptrdiff_t>(i));
    }
    // A beat comes when each active gem has reached a point since the last one; those that have
    // landed no longer count. With none active it comes every frame, which passes over empty
    // steps.
    if (std::ranges::none_of(_active, &GemFallTrajectory::isWaiting))
        startStep();
    return !_pending.empty() || !_active.empty();
}

void ViewFullDownGems::startStep() {
    const auto later = std::stable_partition(_pending.begin(), _pending.end(),
                                             [this](const auto& fall) { return fall.startStep <= _beat; });
    std::move(_pending.begin(), later, std::back_inserter(_active));
    _pending.erase(_pending.begin(), later);
    for (GemFallTrajectory& fall : _active)
        fall.isWaiting = true;
    ++_beat;
}

bool ViewFullDownGems::move(GemFallTrajectory& fall, double seconds) {
    GemView& gem = *fall.gem;
    // A second trajectory waits here until the first bounce is over, or both would set the gem's
    // position. Meanwhile the gem stays waiting and holds back the next beat.
    if (gem.isBouncing) {
        Log::warn("", "GemFallTrajectory", "waiting gem for bouncing!", fall.toString());
        return false;
    }
    // The first frame only marks the start, and fades in a hidden gem over the time one cell takes
    // at the starting speed.
    if (!std::exchange(fall.isMoving, true)) {
        if (!gem.visible()) {
            gem.setVisible(true);
            gem.setAlpha(0);
            tween(_view.clock(), fall.gem, BoardArt::CELL / startSpeed(), Ease::IN).to(ALPHA, 1);
        }
        return false;
    }
    // However long the frame took, a gem moves one cell at most, so that the player can follow it.
    const double way = (fall.speed + ACCELERATION * seconds / 2) * seconds;
    float left = std::min(static_cast<float>(way), BoardArt::CELL);
    fall.speed += ACCELERATION * seconds;
    bool hasPassed = false;
    // What is left after reaching a point goes into the next stretch: with 10 to go and a point 4
    // away, the gem lands on it and has 6 left. A gem that comes out exactly on a point passes it
    // in the next frame.
    while (fall.next < fall.wayPoints.size()) {
        const Point target = fall.wayPoints[fall.next];
        const Point rest = target - gem.position();
        const float distance = rest.length();
        if (left <= distance) {
            // Keeps a gem already on its target from dividing zero by zero.
            if (distance > 0)
                gem.setPosition(gem.position() + rest * (left / distance));
            break;
        }
        gem.setPosition(target);
        left -= distance;
        ++fall.next;
        hasPassed = true;
    }
    return hasPassed;
}

void ViewFullDownGems::bounce(const GemFallTrajectory& fall) {
    const Point bottom = fall.wayPoints.back();
    Point direction{};
    // A single point gives no direction, so the gem then stays in place for the length of the
    // bounce. The lower bound of 1 avoids a division by zero when the last two points coincide.
    if (fall.wayPoints.size() > 1) {
        direction = bottom - fall.wayPoints[fall.wayPoints.size() - 2];
        direction = direction * (1 / std::max(direction.length(), 1.0f));
    }
    // A landing at 1000 points a second gives a height of 15 and about 0.16 s, of which 0.3 goes
    // into the rise and 0.7 into the drop back.
    const double height = fall.speed * BOUNCE_HEIGHT;
    const double seconds = height / BOUNCE_SPEED;
    if (seconds > LONGEST_BOUNCE)
        Log::log("", "ViewFullDownGems::bounce bounceTimeSec", seconds, "direction", direction.x, "|",
                 direction.y);
    const Point top = bottom - direction * static_cast<float>(height);

    fall.gem->isBouncing = true;
    if (_options.onStartBounceCallback)
        _options.onStartBounceCallback();
    auto down = std::make_shared<Tween>(fall.gem, std::min(LONGEST_BOUNCE, 0.7 * seconds), Ease::OUT_BOUNCE);
    down->to(X, bottom.x).to(Y, bottom.y).onComplete([self = shared_from_this(), gem = fall.gem] {
        gem->isBouncing = false;
        if (self->_options.onGemFallDownComplete)
            self->_options.onGemFallDownComplete(*gem);
        // The callback is taken out before it is called, so what it holds is released afterwards.
        if (--self->_left == 0)
            std::exchange(self->_complete, nullptr)();
    });
    tween(_view.clock(), fall.gem, std::min(LONGEST_BOUNCE, 0.3 * seconds), Ease::OUT)
        .to(X, top.x)
        .to(Y, top.y)
        .next(down);
}
