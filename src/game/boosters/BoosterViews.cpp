/*
 * Draws the puppets that the booster commands steer. A command calls showAt() first, then the
 * moves and animations; playLast() and fadeOut() end with release(), so the command can drop its
 * pointer after them. The lamp makes a separate view for each shot and keeps it in _fireList until
 * it has arrived. Where the armature is missing, play() does nothing and playLast() releases the
 * view at once.
 */
#include "game/boosters/BoosterViews.h"

#include "core/SystemManager.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/motion/Puppet.h"
#include "game/boosters/Flights.h"
#include "match3/board/gems/GemTypes.h"
#include "platform/display/Image.h"

BoosterAnimationView::BoosterAnimationView(Pack pictures, const char* puppet)
    : _pictures(std::move(pictures)) {
    setTouchable(false);
    setUpArmature(puppet);
}

void BoosterAnimationView::setUpArmature(const char* puppet) {
    // Also called in mid-life: a shot swaps its spark for the explosion, so the old picture has to
    // go first.
    removeAll(true);
    if ((_armature = makePuppet(*_pictures, "AnimBooster", puppet)))
        add(_armature->display());
}

void BoosterAnimationView::dispose() {
    // The listener goes before the armature, so no completion reaches a view that is being taken
    // apart.
    _completion.stop();
    _armature.reset();
    Container::dispose();
}

void BoosterAnimationView::showAt(Point global, float scale) {
    const SystemManager& systemManager = *SystemManager::getInstance();
    // Added before moveTo(), which does nothing without a parent. shared_from_this() needs a
    // shared_ptr that owns the view, so a constructor can't call this.
    systemManager.underDialogsLayer()->add(shared_from_this());
    setScale(scale * systemManager.resizeManager()->appScale());
    moveTo(global);
}

void BoosterAnimationView::moveTo(Point global) {
    if (parent())
        setPosition(parent()->toLocal(global));
}

void BoosterAnimationView::play(const char* animation) {
    if (_armature)
        _armature->play(animation);
}

void BoosterAnimationView::playLast(const char* animation, std::function<void()> onComplete) {
    // Nothing would ever complete here, so the view goes now and onComplete isn't called.
    if (!_armature || !_armature->hasAnimation(animation))
        return release();
    _completion = _armature->on(Armature::COMPLETE, [this, onComplete = std::move(onComplete)] {
        // Keeps the view alive through onComplete and release(), which may drop its last other
        // owner.
        const auto self = shared_from_this();
        if (onComplete)
            onComplete();
        release();
    });
    _armature->play(animation, -1, -1, 1);
}

void BoosterAnimationView::fadeOut(Ease ease) {
    constexpr double SECONDS = 0.7;
    tween(SystemManager::getInstance()->clock(), shared_from_this(), SECONDS, ease)
        .to(ALPHA, 0)
        .onComplete([this] { release(); });
}

// The bow

BoosterBowView::BoosterBowView(Pack pictures) : BoosterAnimationView(std::move(pictures), "AnimBoosterBow") {
    play("BowEmerging");
}

void BoosterBowView::idle() {
    // The bow is told to idle at each change of target, and BowIdle would start over without this
    // check.
    if (_armature && _armature->lastAnimation() != "BowIdle")
        play("BowIdle");
}

void BoosterBowView::action() {
    playLast("BowAction", [this] { dispatch(BOOSTER_BOW_ANIM_USE_COMPLETE); });
}

// The mirror

BoosterMirrorView::BoosterMirrorView(Pack pictures)
    : BoosterAnimationView(std::move(pictures), "AnimBoosterMirror") {
    play("AnimMirrorEmerging");
}

Bone* BoosterMirrorView::swirl() const {
    return _armature ? _armature->bone("AnimBoosterKestrimGravity") : nullptr;
}

void BoosterMirrorView::showType() {
    static constexpr const char* SWIRLS[] = {"animRed",   "animOrange", "animYellow",
                                             "animGreen", "animBlue",   "animPink"};
    const bool isGem = _type != NO_TYPE && !GemTypes::isDoorButtonType(_type);
    for (const char* name : {"Container", "Container_0"}) {
        Bone* bone = _armature ? _armature->bone(name) : nullptr;
        if (!bone)
            continue;
        // A new holder is set even without a gem, and so takes the former picture away.
        const auto holder = std::make_shared<Container>();
        if (const auto gem = isGem ? _pictures->getImage("entity_" + std::to_string(_type)) : nullptr) {
            gem->setPivot(gem->ownBounds().center());
            gem->setScale(0.7f);
            holder->add(gem);
        }
        bone->setDisplay(holder);
    }
    // _type is the index into SWIRLS, so a true colour has to be 0 to 5; 2 plays animYellow.
    if (swirl() && swirl()->armature() && GemTypes::isTrueColorType(_type))
        swirl()->armature()->play(SWIRLS[_type]);
}

void BoosterMirrorView::hover(int gemType) {
    _type = gemType;
    showType();
    play("AnimMirrorHover");
}

void BoosterMirrorView::out() {
    // _type is cleared even on the early return. With a swirl, picture and animation are left as
    // they are.
    if (std::exchange(_type, NO_TYPE) == NO_TYPE || swirl())
        return;
    showType();
    play("AnimMirrorOut");
}

void BoosterMirrorView::click() {
    constexpr double SECONDS = 0.05;
    const float across = width() / 18, down = height() / 18;
    const Point wobble[] = {{across, 0}, {0, 0}, {-across, down}, {0, -down}};
    Clock& clock = SystemManager::getInstance()->clock();
    Tween* last = nullptr;
    // Eight moves of 0.05 seconds follow each other by their delays, 0 to 0.35, and go through
    // wobble twice. position() doesn't change while the loop runs, so the offsets don't add up.
    for (int move = 0; move < 8; ++move) {
        const Point place = position() + wobble[move % 4];
        last = &tween(clock, shared_from_this(), SECONDS).to(X, place.x).to(Y, place.y).delay(move * SECONDS);
    }
    if (swirl())
        last->onComplete([this] { play("AnimMirrorOut"); });
    playLast("AnimMirrorClick");
}

// The lamp's shots

void BoosterLampFireView::action(Clock& clock, std::shared_ptr<DisplayObject> gem,
                                 std::function<void()> arrived) {
    constexpr double REPORT_SECONDS = 0.2, FADE_SECONDS = 0.5;
    _targetView = std::move(gem);
    *_path = {.from = position(), .scaleFrom = scaleX(), .scaleTo = scaleX()};
    // Sets _path->to, which distance() needs for the length of the throw.
    resize();
    play("AnimFire");
    fly(clock, shared_from_this(), _path, throwSeconds(_path->distance()))
        .onComplete([this, &clock, arrived = std::move(arrived)] {
            // The same view goes on as the explosion, upright and fading in over 0.5 seconds;
            // arrived is called 0.2 seconds after the landing.
            setUpArmature("AnimExplosion");
            setRotation(0);
            setAlpha(0);
            tween(clock, shared_from_this(), FADE_SECONDS).to(ALPHA, 1);
            clock.call(REPORT_SECONDS, arrived);
            playLast("AnimExplosion");
        });
}

void BoosterLampFireView::resize() {
    if (_targetView && parent())
        _path->to = parent()->toLocal(_targetView->toGlobal({}));
}

// The lamp

BoosterLampView::BoosterLampView(Pack pictures)
    : BoosterAnimationView(std::move(pictures), "AnimBoosterLamp") {
    play("AnimBoosterLamp");
}

void BoosterLampView::action(Clock& clock, std::shared_ptr<DisplayObject> gem,
                             std::function<void()> arrived) {
    const auto shot = _fireList.emplace_back(std::make_shared<BoosterLampFireView>(_pictures));
    shot->showAt(parent()->toGlobal(position() - Point{0, height() / 2}));
    shot->action(clock, std::move(gem), [this, shot, arrived = std::move(arrived)] {
        // Taken off the list before its release, so dispose() can't release it a second time.
        std::erase(_fireList, shot);
        shot->release();
        arrived();
    });
}

void BoosterLampView::resize() {
    for (const auto& shot : _fireList)
        shot->resize();
}

void BoosterLampView::stop() {
    if (_armature)
        _armature->stop();
    fadeOut(Ease::LINEAR);
}

void BoosterLampView::dispose() {
    // The list is emptied before the loop, so a change to _fireList meanwhile can't disturb it.
    for (const auto& shot : std::exchange(_fireList, {}))
        shot->release();
    BoosterAnimationView::dispose();
}
