// Motion of any number over time.
//     tween(clock, gem, 0.3, Ease::OUT_BOUNCE).to(Y, 120).onComplete(_alive.guard([this] { land(); }));
#pragma once

#include "platform/display/DisplayObject.h"
#include "platform/motion/Clock.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

enum class Ease : uint8_t {
    LINEAR,
    IN,
    OUT,
    IN_OUT,
    OUT_IN,
    IN_BACK,
    OUT_BACK,
    IN_OUT_BACK,
    OUT_IN_BACK,
    IN_ELASTIC,
    OUT_ELASTIC,
    IN_OUT_ELASTIC,
    OUT_IN_ELASTIC,
    IN_BOUNCE,
    OUT_BOUNCE,
    IN_OUT_BOUNCE,
    OUT_IN_BOUNCE,
};

double eased(Ease ease, double progress);
// "easeInOutBack" and its like; linear where the name is unknown.
Ease easeNamed(std::string_view name);

// A number of a display object that can be moved.
struct Property {
    float (DisplayObject::*get)() const;
    void (DisplayObject::*set)(float);
};
inline constexpr Property X{&DisplayObject::x, &DisplayObject::setX};
inline constexpr Property Y{&DisplayObject::y, &DisplayObject::setY};
inline constexpr Property PIVOT_X{&DisplayObject::pivotX, &DisplayObject::setPivotX};
inline constexpr Property PIVOT_Y{&DisplayObject::pivotY, &DisplayObject::setPivotY};
inline constexpr Property SCALE_X{&DisplayObject::scaleX, &DisplayObject::setScaleX};
inline constexpr Property SCALE_Y{&DisplayObject::scaleY, &DisplayObject::setScaleY};
inline constexpr Property SCALE{&DisplayObject::scaleX, &DisplayObject::setScale};
inline constexpr Property ROTATION{&DisplayObject::rotation, &DisplayObject::setRotation};
inline constexpr Property ALPHA{&DisplayObject::alpha, &DisplayObject::setAlpha};
inline constexpr Property WIDTH{&DisplayObject::width, &DisplayObject::setWidth};
inline constexpr Property HEIGHT{&DisplayObject::height, &DisplayObject::setHeight};

// Moves numbers of one target to their end values. Start values are read when it begins, after its delay;
// of many tweens that run on one number the one added last wins; one that is removed never completes. When
// it tells its completion it is already gone from its clock. It holds its target alive; without a target it
// still completes.
class Tween : public Animated {
public:
    Tween(std::shared_ptr<DisplayObject> target, double seconds, Ease ease = Ease::LINEAR);

    Tween& to(Property property, float end);
    // Any other number, through its two functions.
    Tween& to(std::function<float()> get, std::function<void(float)> set, float end);
    Tween& delay(double seconds);
    // How often it runs in all, 0 for as long as its target is not disposed; with `reverse` every second time
    // backwards.
    Tween& repeat(int times, bool reverse = false, double pause = 0);
    Tween& next(std::shared_ptr<Tween> tween); // begins when this one completes, on the same clock
    Tween& onStart(std::function<void()> call);
    Tween& onUpdate(std::function<void()> call);
    Tween& onRepeat(std::function<void()> call);
    Tween& onComplete(std::function<void()> call);

    double progress() const;
    bool complete() const;

    // It tells its completion when its clock lets go of it; so one that is moved by hand to its end and then
    // removed shows its end values and stays quiet.
    bool advance(double seconds) override;
    void left(Clock& clock, bool finished) override;
    const void* target() const override;

private:
    struct Own {
        std::function<float()> get;
        std::function<void(float)> set;
    };
    struct Track {
        Property property{};
        std::unique_ptr<Own> own; // where it is no property of the target
        float start = 0;
        float end = 0;
    };

    bool begin();
    void show(double progress);
    bool goesOnAfter(const std::function<void()>& call);

    std::shared_ptr<DisplayObject> _target;
    std::vector<Track> _tracks;
    double _seconds, _time = 0, _pause = 0; // the time is that of the present round, below 0 while it waits
    Ease _ease;
    int _times = 1, _round = 0;
    bool _reverse = false, _started = false, _complete = false, _removed = false;
    std::shared_ptr<Tween> _next;
    std::function<void()> _onStart, _onUpdate, _onRepeat, _onComplete;
};

// A new tween that runs on `clock` from its next step on.
Tween& tween(Clock& clock, std::shared_ptr<DisplayObject> target, double seconds, Ease ease = Ease::LINEAR);
