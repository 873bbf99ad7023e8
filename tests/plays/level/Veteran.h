// A robot who has come far: all heroes are grown and charged, and it owns two of each booster.
#pragma once

#include "app/Robot.h"
#include "framework/layouts/GUIUtil.h"
#include "game/boosters/BoostersController.h"
#include "heroes/SkillsController.h"

// Prepares a player who has come far and offers the steps that plays in a level share. The
// constructor changes the save and tells the running game of it. After that, addPractice hands the
// fixed practice level to the game, begin starts a level and waits until a move is possible, and
// practise does both. score then makes a matching move, and rest waits until the turn has ended.
struct VeteransFolder {
    TemporaryFolder savesFolder;
};

// The folder is a base before Robot because bases are built in order: its path must exist when
// Robot's constructor takes it, and it goes only after the robot has.
struct Veteran : VeteransFolder, Robot {
    static constexpr int PRACTICE = 700, MOVES = 20;
    static constexpr CellPosition HOLE{0, 5};

    explicit Veteran(int width = 1024, int height = 768)
        : Veteran(RobotSetup{.hasBackstage = false, .width = width, .height = height}) {}
    explicit Veteran(RobotSetup setup) : Robot(savesFolder.path, std::move(setup)) {
        // The heroes are copied from the save and only their level is changed, so their other
        // fields stay as they were.
        Json boosters = Json::array(), heroes = server().getOfflineSave()["heroes"];
        for (const char* id : {"1", "2", "3"})
            boosters.push_back({{"booster_id", id}, {"amount", 2}});
        for (Json& hero : heroes)
            hero["level"] = 2;
        save({{"profile", {{"level", 44}, {"coins", 500}, {"life", 5}, {"max_life", 5}}},
              {"user_boosters", boosters},
              {"heroes", heroes},
              {"color_skills", {{"1", 270}, {"2", 270}, {"3", 270}, {"4", 270}, {"5", 270}, {"6", 270}}}});
    }

    // Changing the save alone does not tell the controllers. Dispatching its sections does, as if
    // a server had sent them.
    void save(const Json& sections) {
        changeSave(sections);
        system().getController<ServerConnection>()->dispatchSections(server().getOfflineSave());
    }

    GameController& game() { return *system().getController<GameController>(); }
    SkillsController& skills() { return *system().getController<SkillsController>(); }
    HeroesController& heroes() { return *system().getController<HeroesController>(); }
    BoostersController& boosters() { return *system().getController<BoostersController>(); }
    GameFieldModel& board() { return level()->board()->model(); }
    bool isLearning() { return lessons().hasAnyTutorial(); }

    void begin(int id, const char* hero = "cat", std::shared_ptr<const Json> levelTop = nullptr) {
        heroes().setActivatedHero(hero);
        game().startGame(id, std::move(levelTop));
        // The order matters: there is no board to ask before the level exists. The id tells the
        // new level from one that was played before.
        until("the level is there",
              [&] { return level() && level()->board() && board().id() == id && canMove() && isResting(); });
        stage.wait(0.5);
    }

    // A board that is always the same, with a hole. Swapping (1, 3) and (2, 3) makes a row.
    static Json practice() {
        Json level = Json::parse(R"({
            "levelType": 0, "scoreTargets": [1000, 2000, 3000], "entityTypes": [0, 1, 2, 3, 4],
            "chances": [1, 1, 1, 1, 1, 0], "objectives": [{"type": 1, "requirementCount": 99}]})");
        level.update({{"id", PRACTICE}, {"count", MOVES}});
        // One string is one row and one sign a cell: '#' is a hole without a gem, a digit the type
        // of its gem. In "400234" the swap puts the 0 of the row above in place of the 2, which
        // gives "400034" with three 0s side by side.
        for (std::string_view row : {"01234#", "234012", "400234", "120401", "341123", "012340"}) {
            Json cells, gems;
            for (char sign : row) {
                cells.push_back(sign == '#' ? 0 : 1);
                gems.push_back(sign == '#' ? Json::object() : Json{{"type", sign - '0'}});
            }
            level["cells"].push_back(cells);
            level["entities"].push_back(gems);
        }
        return level;
    }
    void addPractice(const Json& changes = Json::object()) {
        Json level = practice();
        // This replaces whole entries at the top, so changed "objectives" take the place of the
        // old list and are not added to it.
        level.update(changes);
        levels().addLevels(Json::array({level}));
    }
    void practise(const char* hero = "cat") {
        addPractice();
        begin(PRACTICE, hero);
    }
    void score() { stage.drag(middle({1, 3}), middle({2, 3})); }

    // The position must be on the board, as the result of the search is used without asking.
    CellModel& cellAt(CellPosition position) {
        return **std::ranges::find(board().cells(), position, &CellModel::position);
    }
    // Null if the part is no Container.
    std::shared_ptr<Container> partOfLevel(std::string_view path) {
        return std::dynamic_pointer_cast<Container>(
            GUIUtil::getChildByPath(path, level()->viewObject().get()));
    }
    void rest() {
        until("the turn is over", [&] { return isResting() && canMove() && !boosters().isLocked(); });
    }
};
