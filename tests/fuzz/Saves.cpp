// What the game server says of the player's save, the friends and everything else, to a game that stands on
// its map.
#include "fuzz/Fuzz.h"

#include "app/Robot.h"
#include "server/SaveSections.h"

namespace {

struct Game {
    TemporaryFolder folder;
    std::vector<Json> answers; // what the server has said by itself
    Robot robot{folder.path, {.isLoggedIn = true, .level = 20, .prepare = [this](auto& backstage) {
                                  backstage.traffic().setManner([this](auto&, auto&, const auto& carryOut) {
                                      return backstage::Reply{answers.emplace_back(carryOut())};
                                  });
                              }}};
    Game() { robot.openMap(); }
};

Game& game() {
    static Game& game = *new Game; // as long as the program runs
    return game;
}

}

std::vector<Bytes> filesToDamage() {
    std::vector<Bytes> files;
    for (const Json& answer : game().answers)
        files.push_back(ByteView(toText(answer["data"])).copy());
    return files;
}

void decode(ByteView file) {
    Robot& robot = game().robot;
    robot.logged.lines.clear();
    std::optional<Json> data = parseJson(file, "the answer");
    if (!data || !data->is_object())
        return;
    saveSections::refuseWrong(*data, "the answer");
    Json kept = Json::object();
    saveSections::copyKept(*data, kept);
    robot.server().saveOfflineSave(kept);
    robot.system().getController<ServerConnection>()->dispatchSections(*data);
    robot.stage->clock().advance(1.0 / 60); // a frame that nobody sees
    // Whoever throws leaves the rest of its part unread, and the connection logs that. It names itself at the
    // beginning of a line, where no text of an answer ever stands.
    constexpr size_t BEGINNING = 40;
    for (const std::string& line : robot.logged.lines)
        if (Log::isMistake(line) && line.find("ServerConnection") < BEGINNING)
            robot.fail(line);
}
