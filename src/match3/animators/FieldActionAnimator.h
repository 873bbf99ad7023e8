// Plays one field action on the visible board, and the actions that follow from it. Animators form the same
// tree as their actions and report two moments: released, the board may go on; completed, everything has
// ended. Kinds of actions override what they do otherwise; see AnimatorFactory.
#pragma once

#include "match3/actions/FieldAction.h"
#include "match3/view/TQGameFieldView.h"

class AnimatorFactory;

class FieldActionAnimator : public Animated {
public:
    static constexpr const char* LOG = "FieldActionAnimator";
    // Said by the board.
    static constexpr Event<const FieldAction*> ANIMATION_START{"ElementAnimatorEvent.animationStart"};

    // `superAction` is the one that this follows from; none for the head of a tree.
    void init(const FieldAction& action, const FieldAction* superAction, TQGameFieldView& view,
              AnimatorFactory& factory);
    // It waits and plays while a clock holds it.
    void start(double delay = 0);

    // Each is called once, and `onRelease` perhaps inside `start`.
    std::function<void()> onRelease, onComplete;

    // Ends it at once with its effects and sub-animators. Nobody is called back.
    virtual void empty();

    const FieldAction& action() const { return *_action; }
    bool advance(double seconds) override;

protected:
    // In the order they are called. Each may be replaced or added to.
    virtual FieldEntityView* waitsFor() { return nullptr; } // starts only when this view no longer moves
    virtual void createAnimations() {} // makes effects and gives them to registerAnimation
    virtual void playStartSound() {}
    virtual void startPlay(); // starts the sub-animators and the effects
    virtual double getStartSubAnimatorDelay(size_t index) const;
    // Whether its sub-animators start, and it asks to release, only when all its effects have ended.
    virtual bool waitsForItsEffects() const { return false; }
    // Seconds from its start until it asks to release.
    virtual double releaseTime() const { return 0; }
    static constexpr double BY_ITSELF = -1; // then it calls `releaseIt`

    // What is registered is started with the animator, and keeps it from completing.
    void registerAnimation(std::shared_ptr<BaseAnimation> effect, std::function<void()> onComplete = nullptr);
    void startPlaySubAnimators(); // those that have not started yet
    void startPlaySubAnimator(size_t index, double delay = 0);
    // Asks to release. It happens once all sub-animators have released.
    void releaseIt();

    const FieldAction* superAction() const { return _superAction; }
    bool isUnder(int actionType) const { return _superAction && _superAction->actionType == actionType; }
    TQGameFieldView& view() const { return *_view; }
    GameFieldModel& board() const { return _view->board(); }
    EffectsFactory& effects() const { return _view->effects(); }
    AnimatorFactory& factory() const { return *_factory; }
    Clock& clock() { return _clock; }

private:
    enum class State {
        PLAYING,    // also while it waits for its start
        RELEASING,  // it has asked to release and waits for its sub-animators to do so
        RELEASED,   // the board goes on, while effects and sub-animators play to their end
        COMPLETING, // they have all ended, and it completes a moment later
        COMPLETE,
    };

    struct Child {
        std::shared_ptr<FieldActionAnimator> animator;
        bool isStarted = false;
    };

    bool wasEmptied() const { return _action == nullptr; }
    void tryStartPlay();
    void createSubAnimators();
    void raiseEvents();
    void startPlayAnimations();
    void onAllAnimationsComplete();
    void checkRelease();
    void checkComplete();

    const FieldAction* _action = nullptr;
    const FieldAction* _superAction = nullptr;
    TQGameFieldView* _view = nullptr;
    AnimatorFactory* _factory = nullptr;
    Clock _clock;
    Listener _waiting;
    std::vector<Child> _subAnimators;
    std::vector<std::shared_ptr<BaseAnimation>> _animations;
    size_t _unreleased = 0, _incomplete = 0; // of the sub-animators
    size_t _playing = 0;                     // of the effects
    State _state = State::PLAYING;
};
