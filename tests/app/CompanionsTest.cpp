// The hero, the boosters and the villain beside the board, in the real program.
#include "app/Robot.h"

#include "game/Companions.h"
#include "game/boosters/BoostersController.h"
#include "heroes/HeroesController.h"
#include "resource/ResourceManager.h"
#include "server/GameServerManager.h"
#include "server/ServerConnection.h"

namespace {

// A player who has come far.
void comeFar(Robot& robot) {
    auto& manager = robot.system().getController<ServerConnection>()->gameServerManager();
    // This save names no heroes, so the list read back below is whatever the save manager itself
    // holds for this player.
    manager.saveOfflineSave(
        {{"profile", {{"level", 40}, {"coins", 500}, {"life", 5}, {"max_life", 5}}},
         {"user_boosters", {{{"booster_id", "1"}, {"amount", 2}}}},
         {"color_skills", {{"1", 270}, {"2", 270}, {"3", 270}, {"4", 270}, {"5", 270}, {"6", 120}}}});
    Json heroes = manager.getOfflineSave()["heroes"];
    // The list is a copy, so the new levels count only once it is saved back below.
    for (Json& hero : heroes)
        hero["level"] = 3;
    manager.saveOfflineSave({{"heroes", heroes}});
}

// The hero is set before the level starts. The wait asks for three things, that the level exists,
// that the robot rests and that a move can be made, since the tests press and tap right
// afterwards.
void start(Robot& robot, int level, const char* hero) {
    robot.system().getController<HeroesController>()->setActivatedHero(hero);
    robot.system().getController<GameController>()->startGame(level);
    robot.until("the level is there", [&] { return robot.level() && robot.isResting() && robot.canMove(); });
    robot.stage.wait(1);
}

}

// One board is used throughout: a booster that is aimed, a hero's skill, a booster that is
// cancelled and one that needs no aim. The first two must leave the count of moves as it was.
TEST(Companions, HelpThePlayer) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    comeFar(robot);
    start(robot, 13, "cat");
    robot.look("companions");
    // Asks the robot for the model at each use instead of keeping a reference to it.
    auto board = [&]() -> GameFieldModel& { return robot.level()->board()->model(); };
    const int moves = board().count();

    robot.press("BtnBoostersBow");
    robot.stage.wait(0.5);
    const TQGameFieldView& field = *robot.level()->board()->view();
    // The loop doesn't stop at the first match, so the aim ends up as the last cell that holds a
    // gem of type 5 or lower.
    const CellModel* aim = nullptr;
    for (const CellModel* cell : board().cells())
        if (cell->gem() && cell->gem()->type() <= 5)
            aim = cell;
    // The gem itself is kept, because its cell may hold another one after the shot, and the check
    // below is about the one that was aimed at.
    const GemPtr gem = aim->gemPtr();
    // The cell's centre is given in the coordinates of the field's layer, while the tap takes
    // those of the stage, hence toGlobal.
    robot.stage.tap(field.cellsGroundLayer().toGlobal(field.getCellCenterPoint(aim->position())));
    robot.stage.wait(0.4);
    robot.look("bow");
    robot.press("BtnAccept");
    robot.stage.wait(0.6);
    robot.look("bow_shoots");
    robot.until("the turn is over", [&] { return robot.canMove(); });
    EXPECT_TRUE(gem->isDestroyed());

    robot.press("ItemSpell1");
    // The skill goes to the same cell as the bow, whatever gem lies there by now.
    robot.stage.tap(field.cellsGroundLayer().toGlobal(field.getCellCenterPoint(aim->position())));
    robot.stage.wait(0.3);
    robot.look("cat_skill");
    robot.until("the turn is over", [&] { return robot.canMove(); });
    EXPECT_EQ(board().count(), moves);
    // comeFar gave 270 for each of the keys 1 to 5, so a smaller number shows that using the skill
    // was paid for.
    EXPECT_LT(robot.system().getController<HeroesController>()->currentHeroActiveSkillsCount(
                  HeroTypes::DESTROY_SKILL),
              270);
    // Every other booster and skill, for the eye.
    robot.press("BtnBoostersMirror");
    robot.stage.tap(field.cellsGroundLayer().toGlobal(field.getCellCenterPoint(aim->position())));
    robot.stage.wait(0.4);
    robot.look("mirror");
    // The mirror is aimed but taken back, so no turn has to be waited for before the lamp is
    // pressed.
    robot.press("BtnCancel");
    robot.press("BtnBoostersLamp");
    robot.press("BtnAccept");
    robot.stage.wait(1);
    robot.look("lamp");
    robot.until("the turn is over", [&] { return robot.canMove(); });
    robot.turn(768, 1024);
    robot.until("the phone is turned", [&] { return robot.isResting() && robot.canMove(); });
    robot.stage.wait(0.5);
    robot.look("companions_portrait");
}

TEST(Companions, FightAVillain) {
    for (const char* hero : {"girl", "pig"}) {
        // The folder, and the save in it, are new for each hero, so the second fight doesn't start
        // with what the first one left.
        TemporaryFolder folder;
        Robot robot(folder.path, 1280, 720);
        comeFar(robot);
        Pack pack = robot.system().resourceManager()->getAssetManagerByPackName("Levels");
        const Json row = Json::array({1, 1, 1, 1, 1, 1, 1}), gems = Json::array({{}, {}, {}, {}, {}, {}, {}});
        Json cells = Json::array(), entities = Json::array();
        // Six rows of seven make a full board of 42 cells, each 1, with nothing prescribed for
        // what lies on them.
        for (int index = 0; index < 6; ++index) {
            cells.push_back(row);
            entities.push_back(gems);
        }
        // The hero is a plain char pointer, so it is compared through std::string, by its text and
        // not by its address. The girl meets skin 0 and the pig skin 3.
        const Json level = {{"id", 12},
                            {"levelType", 3},
                            {"count", 20},
                            {"scoreTargets", {100, 200, 300}},
                            {"chances", {1, 1, 1, 1, 1, 0}},
                            {"entityTypes", {0, 1, 2, 3, 4}},
                            {"cells", cells},
                            {"entities", entities},
                            {"objectives", Json::array()},
                            {"boss",
                             {{"skillID", 2},
                              {"skinID", hero == std::string("girl") ? 0 : 3},
                              {"cooldown", 4},
                              {"health", 300},
                              {"hits", {0, 1}},
                              {"skillInfo", {{"value", 5}}}}}};
        pack->addObject("levels", Json::array({level}));
        // The level is in the pack only as data until it is read, so this comes after addObject
        // and before the start, which asks for level 12 by its number.
        robot.levels().readLevels();
        start(robot, 12, hero);
        robot.play(2);
        robot.until("the turn is over", [&] { return robot.canMove(); });
        robot.look(std::string("boss_") + hero);
        robot.press("ItemSpell2");
        robot.stage.wait(1.2);
        robot.look(std::string("useful_") + hero);
    }
}
