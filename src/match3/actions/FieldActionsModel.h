// Plays trees of field actions on the board. Without a view their results apply at once.
#pragma once

#include "match3/actions/FieldActionFactory.h"
#include "platform/basics/Event.h"

#include <functional>
#include <vector>

class FieldActionsModel : public EventDispatcher {
public:
    // Nothing is being played any more.
    static constexpr Event<> COMPLETE{"complete"};

    // Shows a tree. `released` is to be called once, as soon as the board may go on; the tree's actions go
    // back to the factory when nothing needs them any more.
    std::function<void(FieldAction& head, std::function<void()> released)> animate;
    // Ends all that it shows. The trees' actions are to go back now.
    std::function<void()> stopAnimation;

    // What an action still has to change on the board: new special gems and new paint come with theirs, all
    // else took effect when it was found. Once is enough, twice does no harm.
    static void apply(const FieldAction& action);

    FieldActionFactory& factory() { return _factory; }

    // Trees overlap: each starts at once. `released` is called once, perhaps before this returns.
    void enqueueSingleAction(FieldAction& head, std::function<void()> released);
    // Ends what is being played: what it was still to put on the board is put there, and nobody is called
    // back.
    void reset();

private:
    static void applyTree(const FieldAction& root);

    FieldActionFactory _factory;
    std::vector<FieldAction*> _inProcess;
    Alive _alive;
};
