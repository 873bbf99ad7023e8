/*
 * Turns the raw touches of mouse and fingers into `Touch` records and tells them to the object hit
 * and then to its parents. The chain of those objects is set when a touch begins and kept until it
 * ends, so moves and the end reach the same objects wherever the finger goes; a hovering pointer
 * is aimed anew each time. `rest` reports the fingers that are down but have sent nothing since
 * its last call, and `cancel` ends all that are down. Listeners may call back into this class, so
 * records and chains are copied before anyone is told.
 */
#include "platform/Fingers.h"

#include "platform/Stage.h"

namespace {

constexpr double TAP_SECONDS = 0.3; // between two taps that belong together
constexpr float TAP_DISTANCE = 25;

}

Point Touch::in(const DisplayObject& space) const {
    return space.toLocal(global);
}

// Climbs from the target, so it also holds for a touch on a descendant of `object`; without a
// target it is false.
bool Touch::on(const DisplayObject& object) const {
    const DisplayObject* at = target.get();
    while (at && at != &object)
        at = at->parent();
    return at;
}

void Fingers::touch(Stage& stage, int id, TouchPhase phase, Point global, bool cancelled) {
    // A finger that begins twice first gets a cancelled end, so that listeners see each beginning
    // closed.
    if (phase == TouchPhase::BEGAN && finger(id).down)
        touch(stage, id, TouchPhase::ENDED, finger(id).touch.global, true);
    // Looked up only now, because the end above erases the old entry.
    Finger& finger = this->finger(id);
    // Also drops the end of a finger that `cancel` has already ended.
    if (phase == TouchPhase::ENDED && !finger.down)
        return;
    // The mouse moves all the time; without a button down it hovers.
    if (!finger.down && phase != TouchPhase::BEGAN)
        phase = TouchPhase::HOVER;
    if (finger.down && phase == TouchPhase::HOVER)
        phase = TouchPhase::MOVED;

    finger.touch.id = id;
    finger.touch.phase = phase;
    // A touch that begins has no earlier place, so it starts with no movement, even if the mouse
    // hovered elsewhere before.
    finger.touch.previous = finger.down || phase == TouchPhase::HOVER ? finger.touch.global : global;
    finger.touch.global = global;
    finger.touch.time = stage.clock().now();
    finger.touch.cancelled = cancelled;
    finger.heard = true;

    Chain left;
    if (phase == TouchPhase::BEGAN || phase == TouchPhase::HOVER) {
        std::shared_ptr<DisplayObject> before = finger.touch.target;
        left = finger.chain;
        aim(stage, finger);
        if (before == finger.touch.target)
            left.clear();
    }
    if (phase == TouchPhase::BEGAN) {
        finger.down = true;
        finger.touch.taps = countTaps(global, finger.touch.time);
    }
    // Listeners may touch the stage themselves, so nothing of `finger` is used after this.
    const Touch touch = finger.touch;
    const Chain chain = finger.chain;
    // Forgotten before the listeners hear of it, so a touch they start with the same id gets a
    // fresh entry.
    if (phase == TouchPhase::ENDED)
        std::erase_if(_fingers, [id](const Finger& other) { return other.touch.id == id; });
    if (phase == TouchPhase::HOVER) {
        // When the pointer goes from one button to another in the same panel, only the first
        // button is told that it was left; the panel hears of it through the new chain. The target
        // is already the new one, so `on` is false for what was left.
        std::erase_if(left, [&](const auto& object) {
            return std::find(chain.begin(), chain.end(), object) != chain.end();
        });
        tell(touch, left);
    }
    tell(touch, chain);
}

Fingers::Finger& Fingers::finger(int id) {
    for (Finger& finger : _fingers)
        if (finger.touch.id == id)
            return finger;
    _fingers.push_back({.touch = {.id = id}});
    return _fingers.back();
}

void Fingers::aim(Stage& stage, Finger& finger) {
    finger.touch.target = stage.hitTest(finger.touch.global);
    finger.chain.clear();
    for (DisplayObject* object = finger.touch.target.get(); object; object = object->parent())
        if (auto held = object->weak_from_this().lock())
            finger.chain.push_back(std::move(held));
}

// Taps in one place at 0, 0.2 and 0.4 s count 1, 2 and 3, since each is measured against the one
// before; another at 0.8 s counts 1 again.
int Fingers::countTaps(Point place, double time) {
    std::erase_if(_taps, [time](const Tap& tap) { return time - tap.time > TAP_SECONDS; });
    int count = 1;
    for (const Tap& tap : _taps)
        if ((tap.place - place).length() < TAP_DISTANCE)
            count = std::max(count, tap.count + 1);
    _taps.push_back({place, time, count});
    return count;
}

// Only ids are gathered at first, and each finger is looked up again before its turn, because a
// listener may have changed the list meanwhile.
void Fingers::rest(Stage& stage) {
    std::vector<int> resting;
    for (Finger& finger : _fingers) {
        if (finger.down && !finger.heard)
            resting.push_back(finger.touch.id);
        finger.heard = false;
    }
    for (int id : resting) {
        auto finger = std::find_if(_fingers.begin(), _fingers.end(),
                                   [id](const Finger& f) { return f.touch.id == id; });
        if (finger == _fingers.end())
            continue;
        finger->touch.phase = TouchPhase::STATIONARY;
        finger->touch.previous = finger->touch.global;
        finger->touch.time = stage.clock().now();
        const Touch touch = finger->touch;
        const Chain chain = finger->chain;
        tell(touch, chain);
    }
}

void Fingers::cancel(Stage& stage) {
    // Copied first, since each end erases an entry from `_fingers`.
    std::vector<Touch> down;
    for (const Finger& finger : _fingers)
        if (finger.down)
            down.push_back(finger.touch);
    for (const Touch& touch : down)
        this->touch(stage, touch.id, TouchPhase::ENDED, touch.global, true);
}

void Fingers::tell(const Touch& touch, const Chain& chain) {
    _stopped = false;
    for (const std::shared_ptr<DisplayObject>& object : chain) {
        // A listener further down may have disposed an object that is still to come.
        if (!object->disposed())
            object->dispatch(DisplayObject::TOUCH, touch);
        if (std::exchange(_stopped, false))
            return;
    }
}
