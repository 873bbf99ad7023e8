// Plays the real program with touches, without a screen and on a clock turned by hand. It keeps a picture of
// everything it was told to look at beside the test program.
//
//     Robot robot(folder);
//     robot.press("BtnPlay");
//     robot.play();
//     robot.look("victory");
#pragma once

#include "app/MobilePrePreloader.h"
#include "app/PreloadPart.h"
#include "core/TestCore.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "game/LevelsModel.h"
#include "game/tutorial/Tutorial.h"
#include "match3/turn/TQSwapWaitMatchCommand.h"
#include "player/DialogRequests.h"
#include "resource/MobileBackloadAssetsUpdater.h"
#include "resource/URLUpdater.h"
#include "server/Timestamp.h"
#include "tools/StageForTests.h"

#include <nlohmann/json.hpp>

class Robot : TestCore {
public:
    // What the game stores stays in `folder`.
    explicit Robot(const std::filesystem::path& folder, int width = 1024, int height = 768,
                   bool isDeveloper = false)
        : TestCore(withAssets(folder)),
          stage(width, height) {
        AppConfig::setDevVersion(isDeveloper);
        URLUpdater::reset();
        MobileBackloadAssetsUpdater::reset();
        Timestamp::reset();
        stage->clock().add({&clock, [](Animated*) {}});
        PreloadPart::reset();
        stage->add(game = std::make_shared<MobilePrePreloader>(*stage, Json::object()));
        until("the game has started", [this] { return logged.has("[PRELOAD-STEP-12]") && isResting(); });
        levels().random = Random(1);
    }

    ~Robot() {
        stage->clear();
        game.reset();
        MobileBackloadAssetsUpdater::reset();
    }

    SystemManager& system() { return *SystemManager::getInstance(); }
    ScreenManager& screens() { return *system().screenManager(); }
    DialogManager& dialogs() { return *system().dialogManager(); }
    LevelsModel& levels() { return *system().getModel<LevelsModel>(); }
    GameScreen* level() { return dynamic_cast<GameScreen*>(screens().currentScreen()); }
    template <class Shown> bool sees() {
        return dialogs().currentDialog() &&
               dialogs().currentDialog()->request().type() == TypeKey::of<Shown>() &&
               dialogs().currentDialog()->isShown();
    }

    // Nothing loads or moves in or out.
    bool isResting() {
        const Dialog* dialog = dialogs().currentDialog();
        return screens().currentScreen() && screens().currentScreen()->isShown() &&
               (!dialog || dialog->isShown());
    }

    void until(const char* what, const std::function<bool()>& condition, double most = 60) {
        for (double time = 0; !condition(); time += 1.0 / 60) {
            if (time > most)
                fail(std::string("waited in vain until ") + what);
            stage.wait(1.0 / 60);
            settle();
        }
    }

    void look(const std::string& name) { StageForTests::save(stage->picture(), name); }

    // A button by its name, where the player can reach it.
    void press(const std::string& name) {
        until("everything rests", [this] { return isResting(); });
        std::shared_ptr<DisplayObject> button = find(*stage, name);
        if (!button)
            fail(name + " can't be seen");
        const Point middle = StageForTests::middle(*button);
        std::shared_ptr<DisplayObject> touched = stage->hitTest(stage->toLocal(middle));
        const auto* around = dynamic_cast<Container*>(button.get());
        if (touched != button && !(around && around->contains(touched.get())))
            fail(name + " lies under " + touched->parent()->name() + "." + touched->name());
        stage.tap(middle);
        stage.wait(0.1);
    }

    bool canMove() {
        const auto* waiting = system().getController<TQSwapGamePlayController>()->swapCommand();
        return waiting && !waiting->isSwapping();
    }

    void turn(int width, int height) {
        stage->resizeWindow(width, height);
        stage.wait(0.5);
    }

    void swap(CellPosition from, CellPosition to) {
        stage.drag(middle(from), middle(to));
        stage.wait(0.5);
    }

    // Does what the lesson shows, as a child would: it goes with the arrow, or touches what is not dark.
    // False when the move was the child's own.
    bool learn() {
        until("the lesson goes on", [this] {
            const Json* step = lessonStep();
            return !step || step->contains("match") || lessons().tutorialHitTest(hole());
        });
        const Json* step = lessonStep();
        if (!step || step->contains("match"))
            return false;
        const auto path = step->value("arrow", Json::array());
        if (path.size() == 2)
            swap({path[0][1], path[0][0]}, {path[1][1], path[1][0]});
        else if (path.size() == 1)
            stage.tap(middle({path[0][1], path[0][0]}));
        else if (!step->contains("field"))
            stage.tap(hole());
        else if (!find(*stage, "BtnAccept"))
            return false;
        stage.wait(0.1);
        if (find(*stage, "BtnAccept"))
            press("BtnAccept"); // a booster has its target
        stage.wait(0.5);
        if (++_lessonsLearnt > 100)
            fail("a lesson never ends");
        return true;
    }

    // Until the level is won or lost, or for so many moves.
    void play(int moves = 1000) {
        for (; moves > 0; --moves) {
            until("a move can be made", [&] {
                return isResting() && (canMove() || isAiming() || dialogs().currentDialog() || !level());
            });
            if (!canMove() && !isAiming())
                return;
            const int count = level()->board()->model().count();
            if (learn()) {
                moves += count == level()->board()->model().count();
                continue;
            }
            if (!canMove()) {
                ++moves;
                continue;
            }
            const auto swap = level()->board()->model().availableCombinationSwap;
            if (!swap)
                fail("no move is possible");
            this->swap(swap->first, swap->second);
        }
    }

    // What the player could touch; none where it can't be seen.
    static std::shared_ptr<DisplayObject> find(const Container& container, const std::string& name) {
        for (int i = container.count() - 1; i >= 0; --i) {
            const auto& child = container.at(i);
            if (!child->visible() || !child->touchable())
                continue;
            if (child->name() == name)
                return child;
            if (const auto* inner = dynamic_cast<Container*>(child.get()))
                if (auto found = find(*inner, name))
                    return found;
        }
        return nullptr;
    }

    StageForTests stage;

    Tutorial& lessons() { return *system().getController<Tutorial>(); }

private:
    // A lesson has given the player something to aim with.
    bool isAiming() {
        return level() && lessons().hasAnyTutorial() &&
               system().getController<TQSwapGamePlayController>()->lockBoosters();
    }

    // None where no lesson goes on.
    const Json* lessonStep() {
        if (!lessons().isActivated())
            return nullptr;
        const GameFieldModel& board = level()->board()->model();
        return &(*board.level().tutorial)[std::max(0, board.currentTutorialStep - 1)];
    }

    // The middle of all places that the lesson leaves open, or else one of them.
    Point hole() {
        constexpr float STEP = 16;
        std::vector<Point> places;
        for (Point place; place.y < stage->stageHeight(); place.y += STEP)
            for (place.x = 0; place.x < stage->stageWidth(); place.x += STEP)
                if (lessons().tutorialHitTest(place))
                    places.push_back(place);
        return places.empty() ? Point{} : places[places.size() / 2];
    }

    // The last picture shows where it was.
    [[noreturn]] void fail(const std::string& problem) {
        look("failed");
        throw std::runtime_error(problem);
    }

    static std::filesystem::path withAssets(const std::filesystem::path& folder) {
        if (!std::filesystem::exists(folder / "install"))
            std::filesystem::create_directory_symlink(std::filesystem::absolute("build/content/install"),
                                                      folder / "install");
        return folder;
    }

    Point middle(CellPosition cell) {
        const TQGameFieldView& view = *level()->board()->view();
        return view.cellsGroundLayer().toGlobal(view.getCellCenterPoint(cell));
    }

    std::shared_ptr<MobilePrePreloader> game;
    int _lessonsLearnt = 0;
};
