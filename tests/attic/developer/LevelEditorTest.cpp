// A level editor talks to the real program.
#include "app/Robot.h"

#include "attic/developer/LevelDesignerController.h"

#include <fstream>

TEST(LevelEditor, ItsLatestSoundLevelIsPlayed) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.hasBackstage = false, .isDeveloper = true});
    LocalConnection editor(robot.stage->clock(),
                           robot.machine.storage.root() / LevelDesignerController::FOLDER);
    // Each word that reaches the editor is added here, so the checks see the number of answers as
    // well as their order.
    std::string heard;
    const Listener hearing =
        editor.on(LocalConnection::DATA, [&](const Json& word) { heard += word.get<std::string>() + " "; });
    ASSERT_TRUE(editor.connect("wbrk_tovulor_editor"));
    const auto tell = [&](const Json& message) { editor.send("wbrk_tovulor_game", message); };
    const auto levelWith = [](int moves) {
        Json record = Json::parse(std::ifstream("content/levels/02-a-crown.json"));
        // The number of moves serves as a mark: plays() recognises by it which of the sent levels
        // is on the board.
        record.update({{"id", 57}, {"count", moves}});
        return record;
    };
    const auto plays = [&](int moves) {
        // Waits for a resting board as well as the right count, since the board changes some time
        // after the message.
        robot.until("the level is played", [&] {
            const auto& board = robot.levels().gameSessionFieldModel();
            return robot.level() && robot.isResting() && board && board->count() == moves;
        });
    };

    LevelDesignerController link(robot.system());
    link.start();
    LevelDesignerController(robot.system()).start(); // a second game doesn't take the name away
    const size_t levelCount = robot.levels().ids().size();
    // None of these four is a level, so none is answered with "ok" and the list of levels keeps
    // its length.
    for (const Json& message : {Json("roger"), Json("ok"), Json{{"entities", 1}},
                                Json(std::string(LocalConnection::LONGEST_MESSAGE, 'x'))})
        tell(message);
    robot.stage.wait(1);
    EXPECT_EQ(heard, "hello hello ");
    EXPECT_EQ(robot.levels().ids().size(), levelCount);

    tell(levelWith(41));
    plays(41);
    // The sent level replaces the whole list, and its id there is 1, not the 57 of the record.
    EXPECT_EQ(robot.levels().ids(), std::vector{1});

    tell(levelWith(42));
    tell(levelWith(43)); // while the screens change
    plays(43);
    // One "ok" for each of the three levels sent, although 42 is followed at once by 43.
    EXPECT_EQ(heard, "hello hello ok ok ok ");
}
