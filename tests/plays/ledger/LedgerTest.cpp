// Whatever comes between a deed and its answer: when all has settled and the game was started anew, phone and
// server agree, what was paid for was given once, and what was given was paid once.
#include "plays/ledger/Disturbances.h"

#include <gmock/gmock.h>

namespace {

namespace fs = std::filesystem;

// A player in the middle of the game, who has some of everything.
struct VeteransPhone {
    VeteransPhone() {
        Robot robot(folder.path, {.isLoggedIn = true, .level = 12, .coins = 1000, .width = 640, .height = 480});
        robot.changeOnServer([](Json& record) {
            Json& save = record["save"];
            save["resources"] = {{"1", 20}, {"2", 20}, {"3", 20}, {"6", 20}};
            save["user_boosters"] = Json::array();
            for (const char* id : {"1", "2", "3"})
                save["user_boosters"].push_back({{"booster_id", id}, {"amount", 4}});
        });
    }
    TemporaryFolder folder;
};

void copyPhone(const fs::path& from, const fs::path& to) {
    fs::copy(from, to,
             fs::copy_options::recursive | fs::copy_options::copy_symlinks | fs::copy_options::overwrite_existing);
}

std::vector<Sums> allowedSums(const Deed& deed, const Disturbance& disturbance) {
    switch (disturbance.outcome) {
    case Disturbance::REFUSED:
        return {deed.isFinal ? deed.brings : Sums()};
    case Disturbance::UNHEARD:
        return {deed.needs == Deed::SERVER ? Sums() : deed.brings};
    case Disturbance::UNREACHABLE:
        return {deed.needs == Deed::NOTHING ? deed.brings : Sums()};
    case Disturbance::OPEN:
        return {Sums(), deed.brings};
    default:
        return {deed.brings};
    }
}

struct Cell {
    const Deed& deed;
    const Disturbance& disturbance;
};

void startAnewAndCompare(const fs::path& phone, const Cell& cell, const Sums& before) {
    Bookkeeper robot(phone, {.width = 640, .height = 480});
    EXPECT_TRUE(robot.waitFor([&] { return robot.isAllTold() && !robot.isOrderOpen(); })) << "something waits";
    robot.rest(1);
    std::vector<std::string> allowed;
    for (Sums sums : allowedSums(cell.deed, cell.disturbance)) {
        for (const auto& [name, count] : cell.disturbance.brings)
            sums[name] += count;
        if (cell.disturbance.isNight)
            sums.erase("lives");
        allowed.push_back(asText(sums));
    }
    EXPECT_THAT(allowed, testing::Contains(asText(difference(before, robot.onPhone()))));
    EXPECT_EQ(asText(robot.onPhone()), asText(robot.atServer())) << "phone and server";
}

void play(const Cell& cell, const fs::path& base) {
    TemporaryFolder phone, copies;
    copyPhone(base, phone.path);
    std::vector<fs::path> left = {phone.path};
    Sums before;
    {
        Bookkeeper robot(phone.path, {.width = 640, .height = 480});
        before = robot.onPhone();
        cell.deed.prepare(robot);
        before = robot.onPhone();
        Scene scene{robot, cell.deed, phone.path, copies.path};
        cell.disturbance.play(scene);
        if (!scene.kills.empty()) {
            left = scene.kills;
        } else {
            robot.mend();
            robot.setNetwork(true);
            robot.rest(15);
        }
    }
    for (const fs::path& folder : left) {
        SCOPED_TRACE(folder.filename());
        startAnewAndCompare(folder, cell, before);
    }
}

struct Ledger : testing::TestWithParam<Deed> {};

}

TEST_P(Ledger, IsRight) {
    const VeteransPhone phone;
    const char* wanted = std::getenv("DISTURBANCE");
    for (const Disturbance& disturbance : allDisturbances()) {
        if (wanted && disturbance.name != wanted)
            continue;
        SCOPED_TRACE(GetParam().name + " with " + disturbance.name);
        const auto start = std::chrono::steady_clock::now();
        play({GetParam(), disturbance}, phone.folder.path);
        std::cerr << disturbance.name << " " << std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() << "\n";
    }
}

INSTANTIATE_TEST_SUITE_P(Of, Ledger, testing::ValuesIn(allDeeds()),
                         [](const auto& deed) { return deed.param.name; });
