// The queue of board commands, and everything its commands may do to it from inside their own calls.
#include "match3/board/level/TextBoard.h"
#include "match3/mechanics/queue/GameCommandsMap.h"
#include "match3/mechanics/queue/StepController.h"

#include <gtest/gtest.h>

namespace {

// Runs a real queue on a hand-driven clock and compares the log as text. In it a bare name means
// started, ":end" means ended by the queue and "~" means destroyed, so the lifetime of a command
// is checked along with its order.
class Queue : public testing::Test {
protected:
    // Tells in `log` what happens to it, and does what it is given when it starts.
    class Command : public BaseGameCommand {
    public:
        Command(Queue& test, std::string name, std::function<void(Command&)> work)
            : _log(test.log),
              _name(std::move(name)),
              _work(std::move(work)) {}
        ~Command() override { _log += "~" + _name + " "; }
        void complete(bool result = true) { commandComplete(result); }
        // For timers: the guard ties the call to this command, because the clock may still hold it
        // after the queue has let the command go.
        std::function<void()> later() {
            return _alive.guard([this] { complete(); });
        }

    protected:
        // Logs the start before the work, since the work may complete the command or even destroy
        // the queue within this call.
        void executeExt() override {
            _log += _name + " ";
            if (_work)
                _work(*this);
        }
        void pauseExt() override { _log += _name + ":pause "; }
        void resumeExt() override { _log += _name + ":resume "; }
        void destroyExt() override { _log += _name + ":end "; }

    private:
        std::string& _log;
        std::string _name;
        std::function<void(Command&)> _work;
    };

    static void completeNow(Command& command) { command.complete(); }

    // The callback writes the result first and then runs `then`, which is still inside the queue's
    // own handling of the finished command. The name is captured by copy and does not depend on
    // the command.
    void add(const std::string& name, std::function<void(Command&)> work = {}, int priority = 0,
             std::function<void()> then = {}) {
        queue->addCommandToQueue(
            std::make_shared<Command>(*this, name, std::move(work)),
            [this, name, then](bool result) {
                log += name + (result ? ":done " : ":failed ");
                if (then)
                    then();
            },
            priority);
    }
    // Empties the log as it reads it, so each expectation covers just what happened since the last
    // one.
    std::string told() { return std::exchange(log, ""); }

    // Must stay above queue: members are destroyed in reverse order, and commands that die with
    // the queue still write here.
    std::string log;
    std::unique_ptr<GameFieldModel> board = boardFromText("R");
    CombinationsModel combinations{*board};
    Clock clock;
    GameSession session{*board, combinations, clock};
    std::unique_ptr<GameCommandsMap> queue = std::make_unique<GameCommandsMap>(session);
};

}

TEST_F(Queue, RunsOneAtATimeByPriorityThenByAge) {
    Command* running = nullptr;
    add("a", [&](Command& command) { running = &command; });
    add("b", completeNow);
    add("c", completeNow);
    add("d", completeNow, 5);
    // The running command is not counted among the three.
    EXPECT_EQ(queue->queueCommandsLength(), 3);
    EXPECT_EQ(told(), "a ");

    running->complete(false);
    EXPECT_EQ(told(), "a:failed a:end ") << "the next one starts in a call of its own";
    // One gap lets exactly one command start. The finished one is kept until then, which is why
    // "~a" comes right before "d".
    clock.advance(GameCommandsMap::GAP);
    EXPECT_EQ(told(), "~a d d:done d:end ");
    clock.advance(1);
    EXPECT_EQ(told(), "~d b b:done b:end ~b c c:done c:end ~c ");
    EXPECT_EQ(queue->currentCommand(), nullptr);
}

TEST_F(Queue, StartsAtOnceWhereNothingRuns) {
    // b is added from a's callback, where a still counts as running, so it waits for the clock.
    add("a", completeNow, 0, [&] { add("b", completeNow); });
    EXPECT_EQ(told(), "a a:done a:end ");
    // Starts inside the add call although b has waited longer, because its priority of 1 puts it
    // in front.
    add("c", completeNow, 1);
    EXPECT_EQ(told(), "c c:done c:end ") << "also between two commands";
    clock.advance(1);
    EXPECT_EQ(told(), "~a ~c b b:done b:end ~b ");
}

TEST_F(Queue, HoldsWhilePaused) {
    Command* running = nullptr;
    add("a", [&](Command& command) { running = &command; });
    queue->pause();
    queue->resume();
    EXPECT_EQ(told(), "a a:pause a:resume ");

    // In its own callback a command has ended already.
    add("b", completeNow);
    running->complete();
    // Nothing runs at this point, so the pause has to hold back the start that is already due on
    // the clock, and also c, which would otherwise begin when added.
    queue->pause();
    clock.advance(1);
    add("c", completeNow, 1);
    EXPECT_EQ(told(), "a:done a:end ~a ") << "a pause between two commands holds too";
    // Starts the waiting command with the highest priority inside this call; b stays behind it.
    queue->resume();
    EXPECT_EQ(told(), "c c:done c:end ");
}

TEST_F(Queue, TellsAWatcherOfEachCommandBeforeItStarts) {
    session.callbackPreExecute = [&](BaseGameCommand&, GameFieldModel&) { log += "next "; };
    add("a", completeNow);
    EXPECT_EQ(told(), "next a a:done a:end ");
}

TEST_F(Queue, ClearedCommandsNeverComeBack) {
    // Leaves a timer that comes due after the queue is cleared; it must not produce "a:done".
    add("a", [&](Command& command) { clock.call(1, command.later()); });
    add("b", completeNow);
    queue->clearCurrentQueue();
    EXPECT_EQ(queue->queueCommandsLength(), 0);
    clock.advance(2);
    // Waiting commands end before the running one, and neither callback is called: there is no
    // ":done" and no ":failed".
    EXPECT_EQ(told(), "a b:end a:end ~b ~a ");
    add("c", completeNow);
    EXPECT_EQ(told(), "c c:done c:end ");
}

TEST_F(Queue, ACommandThatEndsWhileItWaitsLeavesTheRunningOneAlone) {
    Command* running = nullptr;
    add("a", [&](Command& command) { running = &command; });
    // The test keeps its own pointer, so no "~w" shows up in the log. Without a callback there is
    // no "w:done" either.
    const auto waiting = std::make_shared<Command>(*this, "w", completeNow);
    queue->addCommandToQueue(waiting);
    // Takes w out of the queue before it ever started; once a is done, nothing follows.
    waiting->complete();
    EXPECT_EQ(told(), "a w:end ");
    EXPECT_EQ(queue->currentCommand(), running);
    running->complete();
    clock.advance(1);
    EXPECT_EQ(told(), "a:done a:end ~a ");
}

// Every way to upset the queue from inside a command, in its work and in its callback.
TEST_F(Queue, StandsWhatItsOwnCommandsDoToIt) {
    struct Case {
        const char* what;
        std::function<void()> act;
        const char* inWork;
        const char* inCallback;
    };
    // After a clear, the later complete() of a has no effect, so "a:done" is missing when the
    // clear came from its work. In each case "~a" comes after a's own calls have returned: the
    // queue keeps a command alive while its code is still on the stack, even when the queue itself
    // is gone.
    const Case cases[] = {
        {"clear", [&] { queue->clearCurrentQueue(); }, "a w:end a:end ~w ~a ", "a a:done w:end a:end ~w ~a "},
        {"clear and add",
         [&] {
             queue->clearCurrentQueue();
             add("b", completeNow);
         },
         "a w:end a:end ~w b b:done b:end ~a ~b ", "a a:done w:end a:end ~w b b:done b:end ~a ~b "},
        {"pause and resume",
         [&] {
             queue->pause();
             queue->resume();
         },
         "a a:pause a:resume a:done a:end ~a w w:done w:end ~w ", "a a:done a:end ~a w w:done w:end ~w "},
        {"end the level", [&] { queue.reset(); }, "a w:end a:end ~w ~a ", "a a:done w:end a:end ~w ~a "},
    };
    for (const Case& one : cases)
        for (const bool inWork : {true, false}) {
            // A new queue for each run, as the last case leaves the pointer empty.
            queue = std::make_unique<GameCommandsMap>(session);
            // Holds both commands back until they are queued. Otherwise w would start and finish
            // as soon as it was added, and nothing would be waiting when a acts.
            queue->pause();
            add("w", completeNow);
            add(
                "a",
                [&](Command& command) {
                    if (inWork)
                        one.act();
                    // Called in every case, also after the act has cleared or destroyed the queue.
                    command.complete();
                },
                1,
                [&] {
                    if (!inWork)
                        one.act();
                });
            queue->resume();
            // The queue may be gone by now, so only the clock is used; a start that was still due
            // must not reach it.
            clock.advance(1);
            EXPECT_EQ(told(), inWork ? one.inWork : one.inCallback) << one.what;
        }
}

TEST(StepController, RunsTheSequenceWithSkipsAndRepeats) {
    std::vector<int> ran;
    BoardContext context;
    StepController steps(context, [&](TurnStep step) {
        ran.push_back(step.id);
        return true;
    });
    EXPECT_FALSE(steps.runNextStaticStep());
    // The second argument orders the steps, and equal ones keep the order in which they were
    // added: 0, then 2 and 3. The third keeps 9 out of the sequence, though it can still be run by
    // name.
    steps.addNewStep({2}, 2);
    steps.addNewStep({9}, 1, true);
    steps.addNewStep({0}, 0);
    steps.addNewStep({3}, 2);
    const auto runAll = [&] {
        ran.clear();
        while (steps.runNextStaticStep()) {
        }
        return ran;
    };
    EXPECT_EQ(runAll(), (std::vector{0, 2, 3}));

    steps.reset();
    // Set after reset(), which clears repeat counts, as the case with 5 below shows.
    steps.getStep({0})->repeatCount = 1;
    EXPECT_EQ(runAll(), (std::vector{0, 0, 2, 3}));

    // What ran already and is to run again goes first.
    steps.reset();
    // These two calls run 0 and 2. When 0 then asks for a repeat, it goes before 3, which has not
    // run yet.
    steps.runNextStaticStep();
    steps.runNextStaticStep();
    steps.getStep({0})->repeatCount = 1;
    EXPECT_EQ(runAll(), (std::vector{0, 3}));

    steps.getStep({0})->repeatCount = 5;
    steps.reset();
    EXPECT_EQ(runAll(), (std::vector{0, 2, 3}));
    EXPECT_TRUE(steps.runStep({9}));
    EXPECT_EQ(steps.getStep({7}), nullptr);
}

TEST(StepLog, NamesTheStepsThatAreNotExcluded) {
    BoardContext context;
    std::string lines;
    context.log = [&](LogLevel, std::string_view, std::string_view line) { lines.append(line).append("\n"); };
    StepController steps(context, [](TurnStep) { return true; });
    // Not logged, because debug is still off.
    steps.runStep(StepType::START_GAME_STEP);
    steps.debug = true;
    steps.debugPrefix = "BOOSTERS_";
    steps.exludeDebugTypes = {StepType::START_TURN_STEP};
    steps.runStep(StepType::START_TURN_STEP);
    steps.runStep(StepType::CHECK_LOOSE_STEP);
    EXPECT_EQ(lines, "BOOSTERS_CURRENT PROCESS STEP: CHECK_LOOSE_STEP\n");
}
