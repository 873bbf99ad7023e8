/*
 * Carries one action from its start to its completion and ties it to the animators of its
 * sub-actions. init() must come before start(), and time passes only through advance(). Once the
 * view it waits for is still, it makes effects and children, announces the start and plays them.
 * Release goes up the tree after the children have released, completion after effects and children
 * have ended too. Since empty() may come from within a call made here, the steps check
 * wasEmptied() before they go on.
 */
#include "match3/animators/FieldActionAnimator.h"

#include "core/Log.h"
#include "match3/animators/AnimatorFactory.h"

static constexpr double START_SUB_ANIMATORS_PERIOD = 0.03;
static constexpr double COMPLETE_DELAY = 0.1;

void FieldActionAnimator::init(const FieldAction& action, const FieldAction* superAction,
                               TQGameFieldView& view, AnimatorFactory& factory) {
    _action = &action;
    _superAction = superAction;
    _view = &view;
    _factory = &factory;
}

void FieldActionAnimator::start(double delay) {
    if (delay > 0)
        _clock.call(delay, [this] { tryStartPlay(); });
    else
        tryStartPlay();
}

// Runs again whenever the awaited view reports the end of an animation, and asks anew, since
// another one may have begun.
void FieldActionAnimator::tryStartPlay() {
    FieldEntityView* busy = waitsFor();
    if (busy && busy->isAnimatedNow()) {
        _waiting = busy->on(FieldEntityView::ANIMATION_COMPLETE, [this] { tryStartPlay(); });
        return;
    }
    // Left in place, the listener would start this animator a second time at the view's next
    // ANIMATION_COMPLETE.
    _waiting.stop();
    // Each of these calls sends events, and whoever hears one may end the level. That empties this animator.
    createAnimations();
    if (wasEmptied())
        return;
    createSubAnimators();
    raiseEvents();
    if (wasEmptied())
        return;
    startPlay();
    if (wasEmptied() || waitsForItsEffects())
        return;
    // A negative time such as BY_ITSELF fits neither branch, and the subclass must then call
    // releaseIt() itself.
    const double release = releaseTime();
    if (release > 0)
        _clock.call(release, [this] { releaseIt(); });
    else if (release == 0)
        releaseIt();
}

void FieldActionAnimator::createSubAnimators() {
    for (const FieldAction* action : _action->subActions) {
        std::shared_ptr<FieldActionAnimator> animator = _factory->receiveAnimator(*action);
        animator->init(*action, _action, *_view, *_factory);
        animator->onRelease = [this] {
            --_unreleased;
            checkRelease();
        };
        animator->onComplete = [this] {
            --_incomplete;
            checkComplete();
        };
        _subAnimators.push_back({std::move(animator)});
    }
    // The counts must stand before startPlay(), because a child may release inside its own
    // start().
    _unreleased = _incomplete = _subAnimators.size();
}

void FieldActionAnimator::registerAnimation(std::shared_ptr<BaseAnimation> effect,
                                            std::function<void()> onComplete) {
    // _playing is unsigned and empty() sets it to 0, so the test for zero keeps it from wrapping
    // round. Of three effects, only the last to end gets past this test.
    effect->onComplete = [this, onComplete = std::move(onComplete)] {
        if (onComplete)
            onComplete();
        // The level may have ended in there.
        if (_playing == 0 || --_playing > 0)
            return;
        onAllAnimationsComplete();
        checkComplete();
    };
    _animations.push_back(std::move(effect));
    ++_playing;
}

// A listener of the board takes over the start sounds. The game has none.
void FieldActionAnimator::raiseEvents() {
    if (board().hasListener(ANIMATION_START.name))
        board().dispatch(ANIMATION_START, _action);
    else
        playStartSound();
}

void FieldActionAnimator::startPlay() {
    if (!waitsForItsEffects())
        startPlaySubAnimators();
    startPlayAnimations();
}

void FieldActionAnimator::onAllAnimationsComplete() {
    if (!waitsForItsEffects())
        return;
    startPlaySubAnimators();
    releaseIt();
}

// Child 0 starts at once, child 3 after 0.09 seconds.
double FieldActionAnimator::getStartSubAnimatorDelay(size_t index) const {
    return static_cast<double>(index) * START_SUB_ANIMATORS_PERIOD;
}

// The last one first, so that the first, which starts at once, finds all others ready.
void FieldActionAnimator::startPlaySubAnimators() {
    for (size_t index = _subAnimators.size(); !wasEmptied() && index-- > 0;)
        startPlaySubAnimator(index, getStartSubAnimatorDelay(index));
}

void FieldActionAnimator::startPlaySubAnimator(size_t index, double delay) {
    // The flag lets a subclass start single children early without startPlaySubAnimators()
    // starting them again.
    if (std::exchange(_subAnimators[index].isStarted, true))
        return;
    const auto animator = _subAnimators[index].animator;
    _clock.add(animator);
    animator->start(delay);
}

void FieldActionAnimator::startPlayAnimations() {
    // Without effects no callback would ever come, and an animator that waits for them would
    // neither start its children nor release.
    if (_animations.empty())
        onAllAnimationsComplete();
    for (size_t index = _animations.size(); !wasEmptied() && index-- > 0;) {
        // The copy keeps the effect alive if its start ends the level and empty() clears the list.
        const auto effect = _animations[index];
        _clock.add(effect);
        effect->start();
    }
}

void FieldActionAnimator::releaseIt() {
    if (wasEmptied() || _state != State::PLAYING)
        return;
    _state = State::RELEASING;
    checkRelease();
}

void FieldActionAnimator::checkRelease() {
    if (_state != State::RELEASING || _unreleased > 0)
        return;
    _state = State::RELEASED;
    Log::info(LOG, "::processRelease()");
    // The callback is taken out first, so it runs once. If it empties this animator, the state is
    // PLAYING again and checkComplete() does nothing.
    if (const auto release = std::exchange(onRelease, nullptr))
        release();
    checkComplete();
}

void FieldActionAnimator::checkComplete() {
    // Release, the last effect and the last child may come in any order, so each of them asks
    // here. COMPLETING then keeps a second timer from being set.
    if (_state != State::RELEASED || _playing > 0 || _incomplete > 0)
        return;
    _state = State::COMPLETING;
    _clock.call(COMPLETE_DELAY, [this] {
        _state = State::COMPLETE;
        if (const auto complete = std::exchange(onComplete, nullptr))
            complete();
    });
}

bool FieldActionAnimator::advance(double seconds) {
    _clock.advance(seconds);
    return _state != State::COMPLETE;
}

void FieldActionAnimator::empty() {
    // Cleared first, so that callers further up the stack see wasEmptied() when control returns to
    // them.
    _action = nullptr;
    _waiting.stop();
    _clock.purge();
    onRelease = onComplete = nullptr;
    for (const auto& effect : _animations)
        effect->empty();
    for (const Child& child : _subAnimators)
        child.animator->empty();
    _animations.clear();
    _subAnimators.clear();
    _unreleased = _incomplete = _playing = 0;
    _state = State::PLAYING;
}
