// A robot that plays as the simulator's clever player does, buys more moves when they run out, and closes
// whatever else comes. With FILMS=1 it leaves a picture of every lesson's step and every level.
#pragma once

#include "Player.h"
#include "plays/map/Traveller.h"

class Adventurer : public Traveller {
public:
    using Traveller::Traveller;

    // Each round captures the level it starts from and ends as soon as that is passed, so the
    // limit of steps applies to every gain anew and not to the whole journey. travelBeyond(11)
    // returns at level 12 or higher.
    void travelBeyond(int lastLevel) {
        while (me().level() <= lastLevel)
            playUntil([this, reached = me().level()] { return me().level() > reached; });
    }

    // Repeats one small step until isDone() holds: wait for rest, see what is on the screen, and
    // hand over to the method for it. Those methods may return without having done anything, since
    // the next round looks again.
    void playUntil(const std::function<bool()>& isDone) {
        constexpr int MOST_STEPS = 3000;
        for (int steps = 0; !isDone(); ++steps) {
            if (steps > MOST_STEPS)
                fail("the player is stuck at level " + std::to_string(me().level()));
            until("everything rests", [this] { return isResting() && !system().touchLock().isHeld(); });
            // Asked a second time, because the goal may have been reached while things came to
            // rest.
            if (isDone())
                return;
            // The order matters. A dialog is answered only when no lesson is waiting, as a lesson
            // may need that very dialog. Lessons within a level are left to playOn(), and only
            // those elsewhere go to followHeroLesson().
            if (dialogs().currentDialog() && !lessons().hasAnyTutorial())
                answerDialog();
            else if (level())
                playOn();
            else if (lessons().hasAnyTutorial())
                followHeroLesson();
            else
                openNextLevel();
        }
    }

    // The ids of the boards on which a lesson was met. An id is entered before learn() is tried,
    // so it is there whatever that returns.
    std::set<int> lessonsLearnt;
    bool hasMetHeroLesson = false;

protected:
    // The first of these buttons that is there.
    bool pressAny(std::initializer_list<const char*> names) {
        // Only the current dialog is searched, so one must be open when this is called.
        const auto view = dialogs().currentDialog()->displayContainer();
        for (const char* name : names)
            if (find(*view, name)) {
                press(name);
                stage.wait(0.5);
                return true;
            }
        return false;
    }

    void answerDialog() {
        stage.wait(0.5);
        // The dialog may have closed or begun to move during the half second.
        if (!dialogs().currentDialog() || !isResting())
            return;
        // The order is the order of preference: BtnBuy3 comes before BtnClose, so more moves are
        // bought rather than the level given up. The second list is tried only if nothing of the
        // first is there.
        if (!pressAny({"BtnBuy3", "BtnRestart", "BtnReplay", "BtnStartBoss_Empty", "BtnNext", "BtnClose"}))
            pressAny({"BtnNextStep", "BtnTake", "BtnOk", "ButtonTellSocial"});
    }

private:
    void followHeroLesson() {
        stage.wait(1);
        hasMetHeroLesson = true;
        if (lessons().hasAnyTutorial())
            stage.tap(hole());
    }

    // After a win the map leads on by itself.
    void openNextLevel() {
        if (find(*stage, "BtnPlay"))
            return press("BtnPlay");
        if (screens().shows<Home>())
            return press("BtnBackHomelocation");
        // Gives the map up to ten seconds and leaves as soon as a dialog, a level or a lesson
        // appears.
        for (int second = 0; second < 10; ++second) {
            stage.wait(1);
            if (dialogs().currentDialog() || level() || lessons().hasAnyTutorial())
                return;
        }
        // It doesn't at the end of a secret path.
        const std::string point = pointName(me().level());
        const Point middle{stage->stageWidth() / 2, stage->stageHeight() / 2};
        // Makes one step towards the point: turn to the right if it isn't on the map at all, tap
        // it if it is in view, or else push the map. A point at x = -200 gets a push of 10, one
        // beyond the right edge -10. The next round carries on from there.
        if (!part(point))
            press("BtnRight");
        else if (isInWindow(point))
            stage.tap(placeOf(point));
        else
            lift(push(middle, placeOf(point).x < 0 ? 10 : -10, 20));
    }

    void playOn() {
        if (!level()->board())
            return stage.wait(0.5);
        GameFieldModel& board = level()->board()->model();
        const int id = board.id();
        if (lessons().isActivated() && (canMove() || isAiming() || dialogs().currentDialog())) {
            // Filmed before learn(), which may move the lesson on to another step.
            film("lesson_" + std::to_string(id) + "_" + std::to_string(board.currentTutorialStep));
            lessonsLearnt.insert(id);
            if (learn())
                return;
        }
        if (!canMove())
            return stage.wait(0.25);
        film("level_" + std::to_string(id));
        makeMove(chooseMove(Player::CLEVER, board, findMoves(board), _random));
    }

    void makeMove(Move move) {
        // Either cell may be null here, and an interactive gem in one of them calls for a chain.
        // The swap below reads both, so any other move must have both.
        for (const CellModel* cell : {move.from, move.to})
            if (cell && cell->gem() && cell->gem()->interactive())
                return drawChain(*cell);
        swap(move.from->position(), move.to->position());
    }

    // Through two gems of one colour, which is the shortest chain that counts.
    void drawChain(const CellModel& pearls) {
        const auto place = [](const CellModel* cell) { return Json::array({cell->column(), cell->row()}); };
        // Looks for a coloured neighbour and then for a neighbour of that one which matches its
        // colour. The chain has three places, each given as column and row, and the first that
        // fits is drawn.
        for (const CellModel* first : pearls.allNeighbors())
            for (const CellModel* second : first->allNeighbors())
                if (first->gem() && first->gem()->isColored() &&
                    second->canMatchWithColor(first->gem()->type()))
                    return draw(Json::array({place(&pearls), place(first), place(second)}));
    }

    void film(const std::string& name) {
        // FILMS is checked first, so without it nothing is noted and no second is lost. insert()
        // reports false for a known name, so each picture is taken once.
        if (!std::getenv("FILMS") || !_filmed.insert(name).second)
            return;
        stage.wait(1);
        look(name);
    }

    // A fixed seed, so the same boards lead to the same choices in every run.
    Random _random{1};
    std::set<std::string> _filmed;
};
