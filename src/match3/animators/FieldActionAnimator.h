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

    // Ends at once, without a word, with all that belongs to it.
    virtual void empty();

    const FieldAction& action() const { return *_action; }
    bool advance(double seconds) override;

protected:
    // In the order they are called. Each may be replaced or added to.
    virtual FieldEntityView* waitsFor() { return nullptr; } // starts only when this view no longer moves
    virtual void createAnimations() {} // makes effects and gives them to registerAnimation
    virtual void playStartSound() {}
    virtual void startPlay(); // sub-animators, effects
    virtual double getStartSubAnimatorDelay(size_t index) const;
    // Whether what follows, and the board, wait until all effects have ended.
    virtual bool isWaitedFor() const { return false; }
    // Seconds from its start until it asks to release.
    virtual double releaseTime() const { return 0; }
    static constexpr double BY_ITSELF = -1; // then it calls `releaseIt`

    // What is registered is started with the animator, and keeps it from completing.
    void registerAnimation(std::shared_ptr<BaseAnimation> effect, std::function<void()> onComplete = nullptr);
    void startPlaySubAnimators(); // those that have not started yet
    void startPlaySubAnimator(size_t index, double delay = 0);
    // Asks to release. It happens once all sub-animators have released.
    void releaseIt();
    void follow(); // what waited for the effects

    const FieldAction* superAction() const { return _superAction; }
    bool isUnder(int actionType) const { return _superAction && _superAction->actionType == actionType; }
    TQGameFieldView& view() const { return *_view; }
    GameFieldModel& board() const { return _view->board(); }
    EffectsFactory& effects() const { return _view->effects(); }
    AnimatorFactory& factory() const { return *_factory; }
    Clock& clock() { return _clock; }
    Point getCellCenterPoint() const { return _view->getCellCenterPoint(_action->cell.cell->position()); }

private:
    struct Child {
        std::shared_ptr<FieldActionAnimator> animator;
        bool isStarted = false;
    };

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
    size_t _unreleased = 0, _incomplete = 0, _playing = 0; // sub-animators, sub-animators, effects
    bool _isConstructed = false, _wantsRelease = false, _isReleased = false, _isCompleting = false,
         _isOver = false;
};
