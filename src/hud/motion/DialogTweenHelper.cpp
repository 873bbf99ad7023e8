/*
 * Runs the motions of dialogs as chains of tweens on the game's clock, where the end of one step
 * starts the next. Plain recipes are lists of moves that play works through; stars and icons have
 * their own chains, which call themselves with the next index. What a chain still needs travels in
 * the closures of its tweens, so callers need not keep it. Objects centred through center are also
 * remembered in a list of weak pointers, which doesn't keep them alive.
 */
#include "hud/motion/DialogTweenHelper.h"

#include "core/SystemManager.h"
#include "core/config/Device.h"
#include "core/utils/DisplayTreeUtil.h"
#include "framework/audio/AudioManager.h"
#include "platform/machine/PerRun.h"

namespace DialogTweenHelper {

namespace {

Clock& clock() {
    return SystemManager::getInstance()->clock();
}

// Plays the move at index and, when it ends, calls itself for the next one. An empty list calls
// onComplete at once.
void playFrom(size_t index, const Target& target, std::vector<Move> moves, Callback onComplete) {
    if (index == moves.size()) {
        if (onComplete)
            onComplete();
        return;
    }
    const Move& move = moves[index];
    Tween& motion = tween(clock(), target, move.seconds).delay(move.delay);
    // NAN is unequal even to itself, so a comparison with == could not find it.
    if (!std::isnan(move.degrees))
        motion.to(ROTATION, deg2rad(move.degrees));
    if (!std::isnan(move.scale))
        motion.to(SCALE, move.scale);
    motion.onComplete([=] { playFrom(index + 1, target, moves, onComplete); });
}

void nod(const Target& target) {
    if (target)
        play(target, {{0.1, NAN, 1.05f}, {0.1, NAN, 1}});
}

struct Fall {
    float side; // where it starts, in star widths to the right of its place
    double delay, seconds;
    float past; // how far to the right of its place it lands, before it settles
    const char* sound;
};
// With three stars the falls and their delays take 0.3, 0.4 and 0.5 seconds, so the last one lands
// after 1.2.
constexpr Fall FALLS[] = {
    {-1, 0, 0.3, 10, "get_star_1"}, {0, 0.2, 0.2, 0, "get_star_2"}, {1, 0.2, 0.3, -10, "get_star_3"}};

void dropStar(std::shared_ptr<Stars> all, bool playSound, size_t index) {
    // Stars beyond the number of falls are left alone, and with no stars at all the final callback
    // comes at once.
    if (index == std::min(all->stars.size(), std::size(FALLS))) {
        if (all->entity)
            all->entity();
        return;
    }
    const Fall& fall = FALLS[index];
    Target star = all->stars[index];
    // The resting place has to be read before the star is lifted, because both the fall and the
    // settling aim at it.
    Point place{std::trunc(star->x()), std::trunc(star->y())};
    star->setVisible(true);
    star->setPosition(place + Point{fall.side * star->width(), -2 * star->height()});
    // The star is already visible above its place, so it stays transparent until its delay is over
    // and the fall starts.
    star->setAlpha(0);
    if (auto* audio = SystemManager::getInstance()->audioManager(); audio && playSound)
        audio->playSound(fall.sound);
    tween(clock(), star, fall.seconds)
        .delay(fall.delay)
        .to(X, place.x + fall.past * Device::qualityCoeff())
        .to(Y, place.y + 45 * Device::qualityCoeff())
        .onStart([star] { star->setAlpha(1); })
        .onComplete([=] {
            // Settling, the nods and the next star's turn all begin at the moment of landing. The
            // final callback therefore comes while the last star is still settling.
            tween(clock(), star, 0.2).to(X, place.x).to(Y, place.y);
            nod(all->title);
            nod(all->description);
            dropStar(all, playSound, index + 1);
        });
}

void unroll(const Target& box) {
    // The full width must be read before the box is narrowed to 1. A box of 200 unrolls to 220.
    float width = std::trunc(box->width());
    box->setPivotX(0);
    box->setAlpha(1);
    box->setWidth(1);
    box->setVisible(true);
    if (box->parent())
        box->parent()->setVisible(true);
    tween(clock(), box, 0.232).to(WIDTH, 1.1f * width).to(X, box->x() - 20 * Device::qualityCoeff());
}

void popIcon(std::vector<Target> icons, std::vector<Target> tasks, size_t index) {
    if (index >= icons.size())
        return;
    constexpr float SMALL = 0.15f;
    const Target& icon = icons[index];
    // The icon's own scale is the goal of the pop, so it is read before the icon is made small. It
    // then turns from -10 to 10 degrees while it grows, and straightens while the next icon
    // already pops.
    float scale = icon->scaleX();
    PivotUtil::center(*icon);
    icon->setScale(scale * SMALL);
    icon->setRotation(deg2rad(-10));
    icon->setVisible(true);
    play(icon, {{0.3, 10, scale}}, [=] {
        play(icon, {{0.1, 0}});
        // There may be fewer boxes than icons; an icon without one just pops.
        if (index < tasks.size())
            unroll(tasks[index]);
        popIcon(icons, tasks, index + 1);
    });
}

}

void play(const Target& target, std::vector<Move> moves, Callback onComplete) {
    playFrom(0, target, std::move(moves), std::move(onComplete));
}

void center(const Target& target) {
    PivotUtil::center(*target);
    // Entries of objects that are gone are dropped here, or the list would grow with each dialog.
    std::erase_if(changedObjects(), [](const auto& object) { return object.expired(); });
    changedObjects().push_back(target);
}

std::vector<Move> wiggle(float first, float second) {
    // The last three moves name no scale, so the target keeps the second one while it swings to
    // rest at 0 degrees, after 0.6 seconds in all.
    return {{0.1, 4.2f, first}, {0.1, 0, second}, {0.1, -3.5f}, {0.2, 4.5f}, {0.1, 0}};
}

void removeTweens(const DisplayObject& target) {
    clock().removeWithTarget(&target);
}

std::vector<std::weak_ptr<DisplayObject>>& changedObjects() {
    static PerRun<std::vector<std::weak_ptr<DisplayObject>>> objects;
    return *objects;
}

void fixPositions() {
    for (const auto& changed : changedObjects())
        if (const Target object = changed.lock())
            object->setPosition(object->position() + Point{object->scaleX() * object->width() / 2,
                                                           object->scaleY() * object->height() / 2});
}

void animateStars(Stars stars, bool playSound) {
    // The chain shares a single copy of the stars, which lives until the last closure that holds
    // it is gone.
    dropStar(std::make_shared<Stars>(std::move(stars)), playSound, 0);
}

void animateEntity(std::vector<Target> icons, std::vector<Target> tasks) {
    popIcon(std::move(icons), std::move(tasks), 0);
}

void animateButton(const Target& target) {
    center(target);
    play(target, wiggle(1.1f, 1));
}

}
