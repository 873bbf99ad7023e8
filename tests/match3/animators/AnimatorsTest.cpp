// Trees of field actions on a clock that is turned by hand, and what is left of them.
#include "Helper.h"
#include "match3/ShownBoard.h"
#include "match3/turn/Ears.h"

#include "match3/mechanics/moves/MoveSearch.h"
#include "match3/turn/LevelPlay.h"

#include <filesystem>
#include <functional>
#include <map>
#include <set>

// A visible board that nobody draws.
struct HandTurnedBoard {
    explicit HandTurnedBoard(std::shared_ptr<GameFieldModel> model) { open(std::move(model)); }
    ~HandTurnedBoard() { close(); }

    // Also begins anew after close(): clock, controller and screen stay, view and player are built
    // afresh. The player is in place before the session runs and can produce actions.
    void open(std::shared_ptr<GameFieldModel> model) {
        board = std::move(model);
        view.emplace(place, board, boardArt(), clock, screen);
        player.emplace(controller.fieldActions(), *view);
        score.initialize(*board);
        controller.setScoreController(score);
        controller.runGameSession(board, &*view);
        controller.startGame();
    }
    // The session ends while player and view still exist, and the player goes before the view it
    // was built on. Tests close by hand and the destructor closes again, so a second call must do
    // no harm.
    void close() {
        controller.clearGameSession();
        player.reset();
        view.reset();
    }

    // Gives up silently after 3600 frames, a minute on this clock, so a board that has ended does
    // not hold up the test; swap() then answers false.
    void settle() {
        for (int frame = 0; frame < 3600 && !isWaiting(); ++frame)
            clock.advance(1.0 / 60);
    }
    bool isWaiting() const { return controller.swapCommand() && !controller.swapCommand()->isSwapping(); }
    bool swap(CellPosition from, CellPosition to) {
        return isWaiting() && controller.swapCommand()->swap(*board->fieldUtils().getCellAt(from),
                                                             *board->fieldUtils().getCellAt(to));
    }

    // Members are destroyed from the last to the first, so the player goes before the view, and
    // the clock that the controller is built with outlives both. place must follow screen, from
    // which it is copied.
    Clock clock;
    std::shared_ptr<GameFieldModel> board;
    GameScoreController score;
    TQSwapGamePlayController controller{clock};
    PlainScreen screen;
    std::shared_ptr<Container> place = screen.place;
    std::optional<TQGameFieldView> view;
    std::optional<FieldActionsPlayer> player;
};

// Everything at once: bombs, layers, reeds, grids.
static std::shared_ptr<GameFieldModel> busyBoard(uint64_t seed) {
    FieldEditorVO level = withGoal("R^ O^ Y^ G^ B^ V^ R^ O^\n"
                                   "Y  G  B- V  R  O| Y  G\n"
                                   "B  V= R  Ox Y  G  B~ V\n"
                                   "R+ O  P2 G  B  S2 R  O@\n"
                                   "Y  G~ B  V% R* O  Y= G\n"
                                   "B  V  R  O  Y  G  B  V\n"
                                   "Ro O  Y  C2 B  V  P3 O\n"
                                   "Y  G  B  V  R  O  Y  G");
    level.count = 1000;
    std::shared_ptr<GameFieldModel> board = boardFromLevel(level, seed);
    board->addCellEntityModelGenerator();
    return board;
}

// Swaps and boosters by turns, with a picture and without. Gives the number of turns.
static int playTwice(const std::function<std::shared_ptr<GameFieldModel>()>& makeBoard, uint64_t seed) {
    const LoggedLines logged;
    LevelPlay unseen(makeBoard());
    HandTurnedBoard seen(makeBoard());
    int turn = 0;
    // The checks at the top of a turn judge the turn before it; turn 0 compares the boards before
    // any move. A break leaves turn at the number of turns played.
    for (; turn < 20 && unseen.state() == LevelPlay::State::WAITING; ++turn) {
        seen.settle();
        EXPECT_EQ(toText(*seen.board), toText(unseen.board())) << "turn " << turn;
        EXPECT_EQ(seen.score.currentScore(), unseen.score()) << "turn " << turn;
        EXPECT_FALSE(logged.has("[ERROR]") || logged.has("View is null")) << "turn " << turn;
        // HasFailure() looks at the whole test, so after a failure with one seed the next ones
        // stop at turn 0 as well.
        if (testing::Test::HasFailure())
            break;
        if (turn % 2 == 1) {
            // Both sides get a Helper of their own, made from the same number: seed 3 and turn 5
            // give 305 for each. The unseen play runs to its end here, the seen one when the next
            // turn settles it.
            const uint64_t chance = seed * 100 + turn;
            seen.controller.runBoosterOrSkillCommand(std::make_shared<Helper>(chance));
            unseen.controller().runBoosterOrSkillCommand(std::make_shared<Helper>(chance));
            unseen.run();
            continue;
        }
        // Searched on one board only. Its pointers belong to that board, so positions carry the
        // move over to the other; a move without a target is no swap and ends the play.
        const auto move = MoveSearch(unseen.board()).first();
        if (!move || !move->to)
            break;
        const CellPosition from = move->from->position(), to = move->to->position();
        EXPECT_EQ(seen.swap(from, to), unseen.swap(from, to));
    }
    return turn;
}

TEST(Animators, ThePictureChangesNothing) {
    int turns = 0;
    for (uint64_t seed = 1; seed <= 8; ++seed)
        turns += playTwice([seed] { return busyBoard(seed); }, seed);
    // Eight seeds of at most 20 turns make 160. Demanding more than half keeps the test from
    // passing on games that end at once.
    EXPECT_GT(turns, 80);
}

TEST(Animators, NorDoesItOnAnyLevelOfTheGame) {
    for (const auto& file : std::filesystem::directory_iterator("content/levels")) {
        SCOPED_TRACE(file.path());
        const auto level = FieldEditorVO::parse(Json::parse(readWhole(file.path())));
        playTwice(
            [&] {
                auto board = std::make_shared<GameFieldModel>(level, BoardContext(1));
                board->addCellEntityModelGenerator();
                return board;
            },
            level->id);
    }
}

// A colour bomb meets a diagonal one: the longest there is.
TEST(Animators, ALevelCanBeLeftInEveryFrame) {
    HandTurnedBoard game(busyBoard(1));
    // Fifty rounds leave the level 0, 3, 6 and up to 147 frames after the swap, the last one 2.45
    // seconds into it.
    for (int frames = 0; frames < 150; frames += 3) {
        game.settle();
        ASSERT_TRUE(game.swap({4, 4}, {4, 3}));
        for (int frame = 0; frame < frames; ++frame)
            game.clock.advance(1.0 / 60);
        game.close();
        // Actions are borrowed from the factory; those cut short must have gone back, and their
        // pictures must have left the container.
        EXPECT_EQ(game.controller.fieldActions().factory().actionsInUse(), 0);
        EXPECT_EQ(game.place->count(), 0);
        game.open(busyBoard(1));
    }
}

// By whoever hears anything of it.
TEST(Animators, ALevelCanBeLeftFromWithin) {
    std::map<std::string, int, std::less<>> times;
    std::string awaited;
    int left = 0;
    HandTurnedBoard game(busyBoard(1));
    // With no awaited event this counts how often each is heard. Otherwise it counts left down and
    // closes the game in the middle of the event that brings it to zero. Events raised after that
    // only push left below zero, so the game is not closed twice.
    const auto heard = [&](std::string_view event) {
        if (awaited.empty())
            ++times[std::string(event)];
        else if (event == awaited && --left == 0)
            game.close();
    };
    const auto playTurns = [&] {
        const std::shared_ptr<GameFieldModel> board = game.board;
        const Ears ears(*board, heard);
        const auto hear = [&](EventDispatcher& speaker, auto event) {
            return speaker.on(event, [&, event] { heard(event.name); });
        };
        const Listener plays = hear(*board, FieldActionAnimator::ANIMATION_START);
        const Listener rests = hear(game.controller.fieldActions(), FieldActionsModel::COMPLETE);
        game.settle();
        game.swap({4, 4}, {4, 3});
        for (int frame = 0; frame < 600 && (awaited.empty() || left > 0); ++frame)
            game.clock.advance(1.0 / 60);
    };
    playTurns();
    EXPECT_GT(times.size(), 10u);
    // Each event is tried at its first and its middle occurrence: a count of 7 gives 1 and 4,
    // while a count of 1 gives only 1, since the set drops the double.
    for (const auto& [event, count] : times)
        for (const int at : std::set{1, (count + 1) / 2}) {
            SCOPED_TRACE(event + " " + std::to_string(at));
            awaited = event;
            left = at;
            game.close();
            game.open(busyBoard(1));
            playTurns();
            // Otherwise the event came too seldom, nobody left, and the two checks below would say
            // nothing about leaving.
            EXPECT_LE(left, 0);
            EXPECT_EQ(game.controller.fieldActions().factory().actionsInUse(), 0);
            EXPECT_EQ(game.place->count(), 0);
        }
}

// Its gems leave one after the other; the board goes on when the last one has started to fall, and the match
// is over when that is out of sight.
TEST(Animators, AMatchReleasesAndCompletesOnce) {
    struct Case {
        int actionType;
        // Gem 2 starts last, at 2 * 0.03 = 0.06 in a match. Release comes 0.1 after that start and
        // completion a full second after it: 0.16 and 1.06.
        double released, completed;
    };
    // A blast spreads by 30 cells a second, a match by 0.03 seconds a gem.
    for (const Case& one : {Case{FieldActionType::MATCH, 0.16, 1.06},
                            Case{FieldActionType::ACTIVATE_H_BOMB, 0.1 + 2.0 / 30, 1 + 2.0 / 30}}) {
        Clock clock;
        const std::shared_ptr<GameFieldModel> board = boardFromText("R R R");
        PlainScreen screen;
        TQGameFieldView view(screen.place, board, boardArt(), clock, screen);
        view.draw();
        FieldActionsModel actions;
        FieldActionsPlayer player(actions, view);

        const auto snapshot = [&](int column) {
            CellModel* cell = board->fieldUtils().getCellAt(0, column);
            return CellSnapshot{cell, cell->gemPtr(), nullptr};
        };
        FieldAction& head = actions.factory().receive(one.actionType);
        head.cell = snapshot(0);
        for (int column = 0; column < 3; ++column) {
            head.subActions.push_back(&actions.factory().receive(FieldActionType::DROP_FIELD_ELEMENT));
            head.subActions.back()->cell = snapshot(column);
        }
        std::vector<double> released;
        // Kept in a list, so that a second release would show.
        actions.enqueueSingleAction(head, [&] { released.push_back(clock.now()); });
        // Ends up as the last moment at which an action was still out of the factory.
        double completed = 0;
        for (; clock.now() < 3; clock.advance(0.001))
            if (actions.factory().actionsInUse() > 0)
                completed = clock.now();
        ASSERT_EQ(released.size(), 1u);
        EXPECT_NEAR(released[0], one.released, 0.01);
        EXPECT_NEAR(completed, one.completed, 0.02);
        EXPECT_EQ(view.layerFlight().count(), 0);
        EXPECT_EQ(view.entitisLayer().count(), 0);
    }
}

// What counts down shows its last number first. Should its picture be taken away meanwhile, nobody waits.
TEST(Animators, WaitForABusyView) {
    for (const bool isTakenAway : {false, true}) {
        Clock clock;
        const std::shared_ptr<GameFieldModel> board = boardFromText("17 R");
        PlainScreen screen;
        TQGameFieldView view(screen.place, board, boardArt(), clock, screen);
        view.draw();
        clock.advance(1);
        FieldActionsModel actions;
        FieldActionsPlayer player(actions, view);

        const GemPtr basket = board->cells()[0]->gemPtr();
        // Announces a change without making one, which is enough to keep the view busy. The clock
        // stands at 1, so a release at 1.4 means 0.4 seconds of waiting, and one at 1.1 comes as
        // soon as the picture is removed.
        basket->dispatch(GemEvent::COUNT_CHANGE);
        FieldAction& drop = actions.factory().receive(FieldActionType::DROP_FIELD_ELEMENT);
        drop.cell = {board->cells()[0], basket, nullptr};
        double released = 0;
        actions.enqueueSingleAction(drop, [&] { released = clock.now(); });
        clock.advance(0.1);
        EXPECT_TRUE(view.getEntityViewByModel(*basket));
        if (isTakenAway)
            view.removeEntity(*basket);
        for (; released == 0 && clock.now() < 3; clock.advance(0.001)) {
        }
        EXPECT_NEAR(released, isTakenAway ? 1.1 : 1.4, 0.01);
        EXPECT_FALSE(view.getEntityViewByModel(*basket));
    }
}
