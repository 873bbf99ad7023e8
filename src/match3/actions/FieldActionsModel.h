// Plays trees of field actions on the board. Without a view their results apply at once.
#pragma once

#include "match3/actions/FieldActionFactory.h"
#include "platform/basics/Event.h"

#include <functional>
#include <span>
#include <vector>

// Shows trees of field actions on a visible board.
class IFieldActionsPlayer {
public:
    virtual ~IFieldActionsPlayer() = default;

    // Calls `released` once, as soon as the board may go on, and gives the tree's actions back to the factory
    // when nothing needs them any more.
    virtual void play(FieldAction& head, std::function<void()> released) = 0;
    // Ends all that it shows, and gives all actions back now.
    virtual void stop() = 0;
};

class FieldActionsModel : public EventDispatcher {
public:
    // Every tree that was started has released the board.
    static constexpr Event<> COMPLETE{"complete"};

    explicit FieldActionsModel(
        std::shared_ptr<FieldActionFactory> factory = std::make_shared<FieldActionFactory>())
        : _factory(std::move(factory)) {}

    // There is no player while nobody looks at the board.
    void setPlayer(IFieldActionsPlayer* player) { _player = player; }
    bool isShown() const { return _player != nullptr; }
    FieldActionFactory& factory() { return *_factory; }

    // What an action still has to change on the board: new special gems and new paint come with theirs, all
    // else took effect when it was found. Once is enough, twice does no harm.
    static void apply(const FieldAction& action);
    static void applyTree(const FieldAction& root);
    // Applies a tree that nobody is to see, and takes it back.
    void finish(FieldAction& head);

    // Trees overlap: each starts at once. `released` is called once, perhaps before this returns.
    void enqueueSingleAction(FieldAction& head, std::function<void()> released);
    // Starts several trees, the last one first. The game only ever plays one at a time.
    void enqueueActionPack(std::span<FieldAction* const> pack);
    // Ends what is being played: what it was still to put on the board is put there, and nobody is called
    // back.
    void reset();

private:
    void start(FieldAction& head, std::function<void()> released);
    void release(const FieldAction& head, const std::function<void()>& released);

    std::shared_ptr<FieldActionFactory> _factory;
    IFieldActionsPlayer* _player = nullptr;
    std::vector<FieldAction*> _inProcess;
    Alive _alive;
};
