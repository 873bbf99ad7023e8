/*
 * Moves numbers from where they are to their end values along a named curve, as a clock advances
 * the tween. advance() adds up the time, lets begin() read the start values once the delay is
 * over, and has show() write the values of the present round. Each callback runs through
 * goesOnAfter(), which notices whether left() was called meanwhile. Completion takes two steps:
 * advance() returns false, then left() puts the next tween on the clock and calls onComplete.
 */
#include "platform/motion/Tween.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

namespace {

double in(double x) {
    return x * x * x;
}

// Draws back a little before it goes.
double inBack(double x) {
    // Runs below 0 at first: halfway it stands at about -0.09.
    constexpr double SWING = 1.70158;
    return x * x * ((SWING + 1) * x - SWING);
}

double outElastic(double x) {
    constexpr double PERIOD = 0.3;
    // At 1 the formula would give about 1.0005, so the ends are returned as they are.
    if (x <= 0 || x >= 1)
        return x;
    return std::pow(2, -10 * x) * std::sin((x - PERIOD / 4) * 2 * std::numbers::pi / PERIOD) + 1;
}

// Four parabolas that touch 1 where they meet, at 1, 2 and 2.5 parts of 2.75. Between the touches
// the value falls back to 0.75, 0.9375 and 0.984375.
double outBounce(double x) {
    constexpr double HEIGHT = 7.5625, WIDTH = 2.75;
    if (x < 1 / WIDTH)
        return HEIGHT * x * x;
    if (x < 2 / WIDTH)
        return HEIGHT * (x - 1.5 / WIDTH) * (x - 1.5 / WIDTH) + 0.75;
    if (x < 2.5 / WIDTH)
        return HEIGHT * (x - 2.25 / WIDTH) * (x - 2.25 / WIDTH) + 0.9375;
    return HEIGHT * (x - 2.625 / WIDTH) * (x - 2.625 / WIDTH) + 0.984375;
}

// Every curve comes in four forms: it, its mirror image, and both halves in either order.
template <double (*curve)(double)> double mirrored(double x) {
    return 1 - curve(1 - x);
}

// Squeezes each curve into half the time and half the way. For easeInOut, 0.25 gives in(0.5) / 2 =
// 0.0625.
template <double (*first)(double), double (*second)(double)> double halves(double x) {
    return x < 0.5 ? first(2 * x) / 2 : second(2 * x - 1) / 2 + 0.5;
}

struct NamedCurve {
    std::string_view name;
    double (*curve)(double);
};

// In the order of Ease.
constexpr NamedCurve CURVES[] = {
    {"linear", [](double x) { return x; }},
    {"easeIn", in},
    {"easeOut", mirrored<in>},
    {"easeInOut", halves<in, mirrored<in>>},
    {"easeOutIn", halves<mirrored<in>, in>},
    {"easeInBack", inBack},
    {"easeOutBack", mirrored<inBack>},
    {"easeInOutBack", halves<inBack, mirrored<inBack>>},
    {"easeOutInBack", halves<mirrored<inBack>, inBack>},
    {"easeInElastic", mirrored<outElastic>},
    {"easeOutElastic", outElastic},
    {"easeInOutElastic", halves<mirrored<outElastic>, outElastic>},
    {"easeOutInElastic", halves<outElastic, mirrored<outElastic>>},
    {"easeInBounce", mirrored<outBounce>},
    {"easeOutBounce", outBounce},
    {"easeInOutBounce", halves<mirrored<outBounce>, outBounce>},
    {"easeOutInBounce", halves<outBounce, mirrored<outBounce>>},
};

}

double eased(Ease ease, double progress) {
    return CURVES[static_cast<size_t>(ease)].curve(progress);
}

// The place in the table is the value of Ease, so a new curve needs the same place in both.
Ease easeNamed(std::string_view name) {
    auto found = std::ranges::find(CURVES, name, &NamedCurve::name);
    return found == std::end(CURVES) ? Ease::LINEAR : static_cast<Ease>(found - std::begin(CURVES));
}

Tween::Tween(std::shared_ptr<DisplayObject> target, double seconds, Ease ease)
    : _target(std::move(target)),
      _seconds(std::max(seconds, 0.0)),
      _ease(ease) {}

Tween& Tween::to(Property property, float end) {
    // Without a target no property track is ever stored, which is why begin() and show() may use
    // _target unchecked.
    if (_target)
        _tracks.push_back({property, nullptr, 0, end});
    return *this;
}

Tween& Tween::to(std::function<float()> get, std::function<void(float)> set, float end) {
    _tracks.push_back({{}, std::make_unique<Own>(std::move(get), std::move(set)), 0, end});
    return *this;
}

Tween& Tween::delay(double seconds) {
    // Waiting is time below 0. This overwrites the present time, so it belongs before the first
    // step.
    _time = -std::max(seconds, 0.0);
    return *this;
}

Tween& Tween::repeat(int times, bool reverse, double pause) {
    _times = std::max(times, 0);
    _reverse = reverse;
    _pause = std::max(pause, 0.0);
    return *this;
}

Tween& Tween::next(std::shared_ptr<Tween> tween) {
    _next = std::move(tween);
    return *this;
}

Tween& Tween::onStart(std::function<void()> call) {
    _onStart = std::move(call);
    return *this;
}

Tween& Tween::onUpdate(std::function<void()> call) {
    _onUpdate = std::move(call);
    return *this;
}

Tween& Tween::onRepeat(std::function<void()> call) {
    _onRepeat = std::move(call);
    return *this;
}

Tween& Tween::onComplete(std::function<void()> call) {
    _onComplete = std::move(call);
    return *this;
}

double Tween::progress() const {
    if (_complete)
        return 1;
    return _seconds > 0 ? std::clamp(_time / _seconds, 0.0, 1.0) : 0;
}

bool Tween::complete() const {
    return _complete;
}

const void* Tween::target() const {
    return _target.get();
}

bool Tween::advance(double seconds) {
    if (_complete)
        return false;
    // With `_next` and `_onComplete` dropped, left() has nothing to start or to call.
    if (_times == 0 && _target && _target->disposed()) { // nobody else would ever stop it
        _next.reset();
        _onComplete = nullptr;
        return false;
    }
    _removed = false;
    _time += std::max(seconds, 0.0);
    // One long step can finish several rounds, and each shows its end. With 1 second a round, a
    // pause of 0.5 and a step of 3.2, two rounds end and the third stands at 0.2.
    while (_time >= 0) {
        if (!_started && !begin())
            return true;
        bool roundOver = _time >= _seconds;
        show(roundOver ? 1 : _time / _seconds);
        if (!goesOnAfter(_onUpdate) || !roundOver)
            return true;
        // With `_times` 0 the count, which is at least 1 here, does not match, so the rounds go
        // on.
        if (++_round == _times) {
            _complete = true;
            return false;
        }
        // A round without any length takes one step.
        double length = _seconds + _pause;
        // Taking off the pause too can push the time below 0, and the tween then waits just as in
        // a delay. Without length the time could never fall, and an endless tween would not leave
        // this loop.
        _time = length > 0 ? _time - length : 0;
        if (!goesOnAfter(_onRepeat) || length <= 0)
            return true;
    }
    return true;
}

bool Tween::begin() {
    _started = true;
    if (!goesOnAfter(_onStart))
        return false;
    // Start values are read after onStart, so that call can still put the target in its place.
    for (Track& track : _tracks)
        track.start = track.own ? track.own->get() : ((*_target).*track.property.get)();
    return true;
}

void Tween::show(double progress) {
    // Every second round runs the same curve from its end to its start, so it finishes on the
    // start values.
    bool backwards = _reverse && _round % 2 == 1;
    auto share = static_cast<float>(eased(_ease, backwards ? 1 - progress : progress));
    for (Track& track : _tracks) {
        // The end value is written as given, since the sum could miss it by a rounding error.
        float value = share == 1 ? track.end : track.start + (track.end - track.start) * share;
        if (track.own)
            track.own->set(value);
        else
            ((*_target).*track.property.set)(value);
    }
}

// Whoever is called may take this tween off its clock; it then moves nothing any more.
bool Tween::goesOnAfter(const std::function<void()>& call) {
    if (call)
        call();
    return !_removed;
}

void Tween::left(Clock& clock, bool finished) {
    _removed = true;
    if (!finished)
        return;
    // The next tween is on the clock before onComplete is called. Both members are emptied first,
    // so neither can go off twice.
    if (_next)
        clock.add(std::exchange(_next, nullptr));
    if (auto call = std::exchange(_onComplete, nullptr))
        call();
}

// The caller gets a bare reference, which does not keep the tween alive; it is meant for setting
// the tween up at once.
Tween& tween(Clock& clock, std::shared_ptr<DisplayObject> target, double seconds, Ease ease) {
    auto tween = std::make_shared<Tween>(std::move(target), seconds, ease);
    clock.add(tween);
    return *tween;
}
