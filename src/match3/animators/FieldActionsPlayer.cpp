/*
 * Starts one animator per head action and keeps the pair until the animator completes or stop()
 * ends it; either way the action tree is then recycled. It is registered with the actions model
 * for its whole life.
 */
#include "match3/animators/FieldActionsPlayer.h"

FieldActionsPlayer::FieldActionsPlayer(FieldActionsModel& actions, TQGameFieldView& view,
                                       std::shared_ptr<AnimatorFactory> factory)
    : _actions(actions),
      _view(view),
      _factory(std::move(factory)) {
    _actions.setPlayer(this);
}

FieldActionsPlayer::~FieldActionsPlayer() {
    stop();
    _actions.setPlayer(nullptr);
    // An animator may be what is ending the level now, so their factory lives for one more frame.
    _view.gameClock().call(0, [factory = std::move(_factory)] {});
}

void FieldActionsPlayer::play(FieldAction& head, std::function<void()> released) {
    const std::shared_ptr<FieldActionAnimator> animator = _factory->receiveAnimator(head);
    // Entered before start(), which may already release the tree; a stop() called from there must
    // find it.
    _trees.push_back({&head, animator});
    animator->init(head, nullptr, _view, *_factory);
    animator->onRelease = std::move(released);
    animator->onComplete = [this, &head] {
        std::erase_if(_trees, [&](const Tree& tree) { return tree.head == &head; });
        _actions.factory().recycleTree(head);
    };
    _view.clock().add(animator);
    animator->start();
}

void FieldActionsPlayer::stop() {
    // The list is swapped out first, so a call that comes back here meanwhile finds it empty.
    for (const Tree& tree : std::exchange(_trees, {})) {
        _view.clock().remove(tree.animator.get());
        tree.animator->empty();
        _actions.factory().recycleTree(*tree.head);
    }
}
