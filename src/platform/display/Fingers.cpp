/*
 * Turns raw finger and mouse input into touches and tells them to the objects concerned. touch()
 * is the way in: it corrects the phase, aims when a finger comes down or hovers, and then tells
 * the chain from the target up to the stage. A finger that is down keeps the target and chain it
 * began with, wherever it moves. When it ends, canStillPress() decides whether the press still
 * counts. Listeners may call back into this class, so the methods work on copies or ids while they
 * tell.
 */
#include "platform/display/Fingers.h"

#include "platform/display/Stage.h"

#include <cmath>
#include <numbers>

namespace {

constexpr double TAP_SECONDS = 0.3; // between two taps that belong together
constexpr float TAP_DISTANCE = 25;

}

Point Touch::in(const DisplayObject& space) const {
    return space.toLocal(global);
}

// True for the target and for what contains it; without a target it is false.
bool Touch::on(const DisplayObject& object) const {
    const DisplayObject* at = target.get();
    while (at && at != &object)
        at = at->parent();
    return at;
}

void Fingers::touch(Stage& stage, int id, TouchPhase phase, Point global, bool cancelled) {
    // A finger that begins twice has lost its end, so the first touch is ended as cancelled.
    if (phase == TouchPhase::BEGAN && finger(id).down)
        touch(stage, id, TouchPhase::ENDED, finger(id).touch.global, true);
    // Looked up only now, since the call above removes the old entry.
    Finger& finger = this->finger(id);
    if (phase == TouchPhase::ENDED && !finger.down)
        return;
    // The mouse moves all the time; without a button down it hovers.
    if (!finger.down && phase != TouchPhase::BEGAN)
        phase = TouchPhase::HOVER;
    if (finger.down && phase == TouchPhase::HOVER)
        phase = TouchPhase::MOVED;

    // Has to be asked while the entry still exists, as it needs the chain and the grip from the
    // beginning.
    if (phase == TouchPhase::ENDED)
        cancelled = cancelled || !canStillPress(stage, finger);

    finger.touch.phase = phase;
    // A finger that has just come down has no way behind it, so both places are the same and it
    // makes no leap.
    finger.touch.previous = finger.down || phase == TouchPhase::HOVER ? finger.touch.global : global;
    finger.touch.global = global;
    finger.touch.time = stage.clock().now();
    finger.touch.cancelled = cancelled;
    finger.heard = phase != TouchPhase::STATIONARY;

    Chain left;
    if (phase == TouchPhase::BEGAN || phase == TouchPhase::HOVER) {
        std::shared_ptr<DisplayObject> before = finger.touch.target;
        left = finger.chain;
        aim(stage, finger);
        // With the same target nobody was left.
        if (before == finger.touch.target)
            left.clear();
    }
    if (phase == TouchPhase::BEGAN) {
        finger.down = true;
        finger.touch.taps = countTaps(global, finger.touch.time);
    }
    // Listeners may touch the stage themselves, so nothing of `_fingers` is used after they were told.
    const Finger told = finger;
    if (phase == TouchPhase::ENDED)
        std::erase_if(_fingers, [id](const Finger& other) { return other.touch.id == id; });
    // A parent of both the old and the new target is not left. Going from A to B inside P, only A
    // is told here, and P hears it with the new chain.
    std::erase_if(left, [&](const std::shared_ptr<DisplayObject>& object) {
        return std::find(told.chain.begin(), told.chain.end(), object) != told.chain.end();
    });
    // The touch carries the new target already, so on() is false for those left, and they can tell
    // that the pointer has gone.
    if (phase == TouchPhase::HOVER)
        tell(stage, told, left);
    Chain chain = told.chain;
    // aim() leaves the stage out, so it is added once, last, and hears the touch even when nothing
    // was hit.
    chain.push_back(stage.shared_from_this());
    tell(stage, told, chain);
}

// An unknown id gets a new entry that is not down.
Fingers::Finger& Fingers::finger(int id) {
    for (Finger& finger : _fingers)
        if (finger.touch.id == id)
            return finger;
    _fingers.push_back({.touch = {.id = id}});
    return _fingers.back();
}

// It is enough that something around the object is pressable, such as the button around a label.
static bool isPressable(const DisplayObject* object) {
    while (object && !object->pressable())
        object = object->parent();
    return object;
}

// The nearest one within reach, and not what lies under something else.
static std::shared_ptr<DisplayObject> pressableBeside(Stage& stage, Point place) {
    constexpr int RINGS = 4, DIRECTIONS = 16;
    const float reach = Fingers::REACH * std::hypot(stage.stageWidth(), stage.stageHeight());
    // The rings grow outward, so a nearer one wins: a reach of 40 is tried at 10, 20, 30 and 40,
    // each in 16 directions. Something small between these points can be missed.
    for (int ring = 1; ring <= RINGS; ++ring)
        for (int direction = 0; direction < DIRECTIONS; ++direction) {
            const float angle = 2 * std::numbers::pi_v<float> * direction / DIRECTIONS;
            const Point way = Point{std::cos(angle), std::sin(angle)} * (reach * ring / RINGS);
            if (auto hit = stage.hitTest(place + way); isPressable(hit.get()))
                return hit;
        }
    return nullptr;
}

// What a finger means that comes down here.
static std::shared_ptr<DisplayObject> meantAt(Stage& stage, int finger, Point place) {
    std::shared_ptr<DisplayObject> hit = stage.hitTest(place);
    // A mouse points exactly and gets what lies under it. A finger is helped only if it met
    // nothing pressable, and keeps the plain hit if there is nothing beside it either.
    if (finger != Fingers::MOUSE && !isPressable(hit.get()))
        if (auto beside = pressableBeside(stage, place))
            return beside;
    return hit;
}

void Fingers::aim(Stage& stage, Finger& finger) {
    const Point place = finger.touch.global;
    finger.chain.clear();
    const std::shared_ptr<DisplayObject> hit = finger.touch.phase == TouchPhase::BEGAN
                                                   ? meantAt(stage, finger.touch.id, place)
                                                   : stage.hitTest(place);
    // Null stands for the bare stage until tell() puts the stage in.
    finger.touch.target = hit.get() == &stage ? nullptr : hit;
    for (DisplayObject* object = finger.touch.target.get(); object && object != &stage;
         object = object->parent())
        if (auto held = object->weak_from_this().lock())
            finger.chain.push_back(std::move(held));
    // The chain starts at the target, so this is the innermost pressable object.
    const auto pressed = std::ranges::find_if(finger.chain, &DisplayObject::pressable);
    finger.pressed = pressed == finger.chain.end() ? nullptr : *pressed;
    // Kept in the button's own coordinates so that it travels along when the button moves.
    finger.grip = finger.pressed ? finger.pressed->toLocal(place) : Point{};
}

// A notice, a spinner or a lesson may have come between them, or the button may have gone. One that has only
// moved, perhaps with the finger, is still meant.
bool Fingers::canStillPress(Stage& stage, const Finger& finger) {
    if (finger.isGivenUp ||
        !std::ranges::all_of(finger.chain, [](const auto& object) { return object->touchable(); }))
        return false;
    // Nothing pressable was meant, so nothing can have come in between.
    if (!finger.pressed)
        return true;
    // Asks again at the place on the button that was gripped, wherever that is now; where the
    // finger is lifted plays no part. A grip beside the button is found by the same search as at
    // the beginning. The answer must be the button or something inside it.
    const auto now = meantAt(stage, finger.touch.id, finger.pressed->toGlobal(finger.grip));
    const DisplayObject* object = now.get();
    while (object && object != finger.pressed.get())
        object = object->parent();
    return object;
}

// The finger stays down and goes on telling its moves; only its end will be cancelled.
void Fingers::giveUp(const DisplayObject& object) {
    for (Finger& finger : _fingers)
        if (finger.down &&
            std::ranges::count(finger.chain, &object, &std::shared_ptr<DisplayObject>::get) > 0)
            finger.isGivenUp = true;
}

int Fingers::countTaps(Point place, double time) {
    // Each tap is measured from the one before. Taps on one spot at 0, 0.2 and 0.45 seconds count
    // 1, 2 and 3: by the third the first is forgotten, but the second is 0.25 old and carries its
    // count of 2.
    std::erase_if(_taps, [time](const Tap& tap) { return time - tap.time > TAP_SECONDS; });
    int count = 1;
    for (const Tap& tap : _taps)
        if ((tap.place - place).length() < TAP_DISTANCE)
            count = std::max(count, tap.count + 1);
    _taps.push_back({place, time, count});
    return count;
}

void Fingers::rest(Stage& stage) {
    std::vector<int> resting;
    // Picks the fingers that are down and had no news since the last call, and clears the mark of
    // the others for the next one.
    for (Finger& finger : _fingers)
        if (finger.down && !std::exchange(finger.heard, false))
            resting.push_back(finger.touch.id);
    // Telling one finger may end another, so each is looked up again by its id.
    for (int id : resting)
        if (Finger& finger = this->finger(id); finger.down)
            touch(stage, id, TouchPhase::STATIONARY, finger.touch.global);
}

void Fingers::cancel(Stage& stage) {
    std::vector<Touch> down;
    for (const Finger& finger : _fingers)
        if (finger.down)
            down.push_back(finger.touch);
    // A finger that a listener has ended meanwhile is no longer down, and touch() ignores its end.
    for (const Touch& touch : down)
        this->touch(stage, touch.id, TouchPhase::ENDED, touch.global, true);
}

void Fingers::tell(Stage& stage, const Finger& finger, const Chain& chain) {
    Touch touch = finger.touch;
    if (!touch.target)
        touch.target = stage.shared_from_this();
    _stopped = false;
    for (const std::shared_ptr<DisplayObject>& object : chain) {
        // A disposed object is passed over, but the climb goes on above it.
        if (!object->disposed())
            object->dispatch(DisplayObject::TOUCH, touch);
        // Clearing the mark while reading it keeps the stop to this one walk, so those left and
        // the new chain are stopped separately.
        if (std::exchange(_stopped, false))
            return;
    }
}
