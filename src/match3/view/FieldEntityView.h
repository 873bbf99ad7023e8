// The picture of whatever stands in a cell, drawn about its own middle.
#pragma once

#include "match3/art/BoardArt.h"
#include "platform/display/Container.h"
#include "platform/motion/Clock.h"

#include <memory>

class Armature;

class FieldEntityView : public Container {
public:
    // It has finished an animation of its own, or will never do so.
    static constexpr Event<> ANIMATION_COMPLETE{"GEM_ANIMATION_COMPLETE"};

    // While it moves by itself, whoever wants to take it away waits for it.
    bool isAnimatedNow() const { return _isAnimated; }

    // Springs from the given scale to its normal size. With `mustBeSeen`, animators that want to take it away
    // wait until it has.
    void unfold(float from = 0, bool mustBeSeen = false);

    // It was collected. No view has anything to show for that, so `complete` is called at once.
    void activateCollectState(const std::function<void()>& complete) {
        if (complete)
            complete();
    }

    const BoardArt& art() const { return *_art; }
    void dispose() override;

protected:
    FieldEntityView(std::shared_ptr<const BoardArt> art, std::shared_ptr<Clock> clock)
        : _art(std::move(art)),
          _clock(std::move(clock)) {}

    const std::shared_ptr<Clock>& clock() const { return _clock; } // the board's
    const std::shared_ptr<const BoardArt>& sharedArt() const { return _art; }

    void setAnimatedNow(bool isAnimated);
    // Adds a puppet, which moves until its picture is disposed. None where no pack has it.
    std::shared_ptr<Armature> addPuppet(std::string_view name, std::string_view skin = {});

    // Hands the points of a curve to `buildBezierAnimation`. No view moves along one yet.
    void createBezierAnimation(Point start, Point end, Point control, double step = 0.05);
    virtual void buildBezierAnimation(const std::vector<Point>&) {}

    std::vector<Listener> _listeners; // of what it shows, while it is seen

private:
    std::shared_ptr<const BoardArt> _art;
    std::shared_ptr<Clock> _clock;
    bool _isAnimated = false;
};
