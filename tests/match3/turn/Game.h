// A level whose turns a test can follow step by step, with or without a view that takes its time.
#pragma once

#include "match3/board/level/TextBoard.h"
#include "match3/mechanics/QuietView.h"
#include "match3/mechanics/moves/MoveSearch.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "match3/turn/TQSwapWaitMatchCommand.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <utility>
#include <vector>

// Everything it shows takes a tenth of a second.
class SlowView : public QuietView {
public:
    explicit SlowView(Clock& clock) : _clock(clock) {}

    // The swap counts as shown once the clock has moved on by 0.1, so a test can act while it is
    // still going on.
    void showSwap(CellModel&, CellModel&, bool, std::function<void()> complete) override { later(complete); }
    void showFall(const GemFallSteps&, std::function<void()> complete) override { later(complete); }
    void showBonusTime(std::function<void()> complete) override { later(complete); }
    void showVictory(std::function<void()> complete) override { later(complete); }
    // Nothing happens by itself: the call waits in the clock until somebody advances it, as
    // Game::step() does.
    void later(std::function<void()> complete) { _clock.call(0.1, std::move(complete)); }

private:
    Clock& _clock;
};

// Ties a board, its score and the controller to a clock that moves when the test says so. After
// construction the session exists but is idle; start() begins it and runs to the first rest. From
// then on a test alternates swap() or swapFirst() with run(), or uses step() to stop in between.
class Game : IFieldActionsPlayer {
public:
    enum class View { NONE, SLOW };

    // Without refills the board has exactly the level's gems, and no new ones.
    explicit Game(const FieldEditorVO& level, uint64_t seed = 1, View view = View::NONE,
                  bool refills = true) {
        if (refills) {
            board =
                std::make_shared<GameFieldModel>(std::make_shared<FieldEditorVO>(level), BoardContext(seed));
            board->addCellEntityModelGenerator();
        } else {
            board = boardFromLevel(level, seed);
        }
        // With the slow view this object plays the field actions itself, so their effect on the
        // board is delayed too. Otherwise no player is set.
        if (view == View::SLOW)
            controller.fieldActions().setPlayer(this);
        // Listening starts before the session does, so that events sent while it is being set up
        // reach the log.
        listen();
        score.initialize(*board);
        controller.setScoreController(score);
        controller.runGameSession(board, view == View::SLOW ? &slowView : nullptr);
    }
    // The controller is a member and outlives this body, so it must let go of the player before
    // the Game is gone.
    ~Game() override { controller.fieldActions().setPlayer(nullptr); }

    // One step of whatever goes on; false when nothing does.
    bool step() {
        const std::optional<double> next = clock.untilNextCall();
        // Jumps exactly to the next scheduled call, so no waiting time is spent and no call is
        // skipped over.
        if (next)
            clock.advance(*next);
        return next.has_value();
    }
    // Until the board waits for a move or the level has ended.
    void run() {
        while (!isResting() && step()) {
        }
        // The loop also stops when nothing is scheduled any more. If the board is not at rest by
        // then, the level has stalled.
        ASSERT_TRUE(isResting());
    }
    bool isResting() const {
        const TQSwapWaitMatchCommand* waiting = controller.swapCommand();
        // A swap command exists while a swap is still being carried out, so its presence alone
        // does not mean that the board is free.
        return (waiting && !waiting->isSwapping()) || hasEnded;
    }
    Game& start() {
        controller.startGame();
        run();
        return *this;
    }
    // Needs a swap command, so call it at rest. It starts the move but does not follow it; run()
    // does that.
    bool swap(CellPosition from, CellPosition to) {
        return controller.swapCommand()->swap(*board->fieldUtils().getCellAt(from),
                                              *board->fieldUtils().getCellAt(to));
    }
    void swapFirst() {
        // The board must have a possible move, since the result of the search is used without a
        // check.
        const Move move = *MoveSearch(*board).first();
        ASSERT_TRUE(swap(move.from->position(), move.to->position()));
    }
    // Tells something with View::SLOW only, as otherwise the controller is given no view.
    bool isLocked() const { return slowView.isTouchLocked || slowView.isRotationLocked; }
    // Empties the log, so the next call returns just what happened in between.
    std::string told() { return std::exchange(log, ""); }

    // The view and the controller refer to this clock, so it has to be declared before them and
    // destroyed after them.
    Clock clock;
    SlowView slowView{clock};
    std::shared_ptr<GameFieldModel> board;
    GameScoreController score;
    TQSwapGamePlayController controller{clock};
    std::string log; // the board's events
    // Set by a win, a loss or a stuck board, and not reset here when another session is run on the
    // same Game.
    bool hasEnded = false;

private:
    void listen() {
        using namespace BaseGameFieldEvent;
        const std::pair<Event<>, const char*> events[] = {{CASCADE_BEGIN, "begin"},
                                                          {CASCADE_COMPLETE, "complete"},
                                                          {MATCHED_COMBINATION, "matched"},
                                                          {GAME_COUNT_UI_UPDATE, "count"},
                                                          {START_COOLZUNT, "bonus"},
                                                          {GAME_IS_WON, "won"},
                                                          {GAME_IS_LOST, "lost"},
                                                          {GAME_NO_COMBINATIONS, "stuck"},
                                                          {GAME_BOOSTER_USE_COMPLETE, "used"},
                                                          {ENABLE_TOUCHES, "open"}};
        for (const auto& [event, name] : events)
            _listeners.push_back(board->on(event, [this, name] { log += std::string(name) + " "; }));
        for (const Event<>& event : {GAME_IS_WON, GAME_IS_LOST, GAME_NO_COMBINATIONS})
            _listeners.push_back(board->on(event, [this] { hasEnded = true; }));
    }
    void play(FieldAction& head, std::function<void()> released) override {
        slowView.later([this, &head, released = std::move(released)] {
            // The tree is applied first, then the controller is told, and last the actions go back
            // to the factory. Recycled earlier, they could be reused while still needed.
            FieldActionsModel::applyTree(head);
            released();
            controller.fieldActions().factory().recycleTree(head);
        });
    }
    void stop() override {}

    std::vector<Listener> _listeners;
};

// Six by six, four colours, red gems to collect.
inline FieldEditorVO plainLevel(int reds = 1000, int moves = 20) {
    std::string rows;
    for (int row = 0; row < 6; ++row)
        rows += "? ? ? ? ? ?\n";
    FieldEditorVO level = levelFromText(rows);
    // Four colours are equally likely and the last two never come.
    level.screens[0].generator.chances = {1, 1, 1, 1, 0, 0};
    // The type keeps its default. The 1000 gems asked for are far beyond what 20 moves usually
    // bring, so tests do not win by accident.
    level.screens[0].objectives = {{.objectiveCount = reds}};
    level.count = moves;
    return level;
}
