// Plays the trees of field actions that a cascade leads to on a visible board, as long as it lives.
#pragma once

#include "match3/actions/FieldActionsModel.h"
#include "match3/animators/AnimatorFactory.h"

class FieldActionsPlayer : public IFieldActionsPlayer {
public:
    FieldActionsPlayer(FieldActionsModel& actions, TQGameFieldView& view,
                       std::shared_ptr<AnimatorFactory> factory = std::make_shared<AnimatorFactory>());
    ~FieldActionsPlayer() override;

    void play(FieldAction& head, std::function<void()> released) override;
    void stop() override;

private:
    struct Tree {
        FieldAction* head;
        std::shared_ptr<FieldActionAnimator> animator;
    };

    FieldActionsModel& _actions;
    TQGameFieldView& _view;
    std::shared_ptr<AnimatorFactory> _factory;
    std::vector<Tree> _trees;
};
