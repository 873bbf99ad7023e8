/*
 * Runs a deed while something goes wrong around it: answers are spoilt or late, the network goes,
 * somebody else logs in, or the program ends at a bad moment. Each disturbance is a function on a
 * scene, which holds the robot, the deed and the phone's folder. It usually spoils the traffic
 * first, begins the deed, and then lets time pass. Where the program is to end, a copy of the
 * phone goes into the scene's kills, and the table at the end names the outcome to expect.
 */
#include "plays/ledger/Disturbances.h"

#include "plays/ledger/Accounts.h"
#include "tools/KillEverywhere.h"

// Nothing is stopped here: the folder is copied as it lies at this instant, which is what a killed
// program would leave. The copies are numbered from 0, and their parent folder must exist already.
void Scene::kill() {
    kills.push_back(copies / std::to_string(kills.size()));
    std::filesystem::copy(phone, kills.back(),
                          std::filesystem::copy_options::recursive |
                              std::filesystem::copy_options::copy_symlinks);
}

// Just the game's own storage is exchanged; what the server keeps under the same folder stays as
// it was. An empty path stands for a phone without any storage. The given folder is moved, so the
// caller can't use it again.
void Scene::killAndPutBack(const std::filesystem::path& storage) {
    kill();
    std::filesystem::remove_all(kills.back() / "storage");
    if (!storage.empty())
        std::filesystem::rename(storage, kills.back() / "storage");
}

namespace {

// The short rest is for answers that come at once, the long one for cases in which the game has to
// try again.
constexpr double ANSWERED_SECONDS = 2, PATIENCE_SECONDS = 40;
constexpr int64_t MONTH = 30 * 86400;

// Returns before the answer has come, so whoever calls this must let time pass afterwards.
void run(Scene& scene) {
    scene.deed.run(scene.robot);
}

std::function<void(Scene&)> withFault(Fault fault, double seconds) {
    return [=](Scene& scene) {
        // Must come before the deed, whose call may go out as soon as it runs.
        scene.robot.spoil(scene.deed.call, fault);
        run(scene);
        scene.robot.rest(seconds);
    };
}

// The server hears of the deed, or doesn't, and the program has gone before it answers.
std::function<void(Scene&)> killedWith(Fault fault) {
    // One step of 0.1 seconds lets the call leave, but is far too short for an answer that takes
    // 5.
    return [=](Scene& scene) {
        scene.robot.spoil(scene.deed.call, fault);
        run(scene);
        scene.robot.step(0.1);
        scene.kill();
    };
}

void killedWhenAnswered(Scene& scene) {
    run(scene);
    // Waits at most five seconds for the call to be recorded; without one the kill comes all the
    // same.
    scene.robot.waitFor([&] { return !scene.robot.calls(scene.deed.call).empty(); }, 5);
    scene.robot.step(0.02);
    scene.kill();
}

void killedAfterEachWrite(Scene& scene) {
    const auto runAndRest = [&] {
        run(scene);
        scene.robot.rest(ANSWERED_SECONDS);
    };
    // The deed runs inside this call, which hands back the whole list of copies. With accountsIn
    // as the measure, a write that changes nobody's belongings doesn't count as a change.
    scene.kills = copyAfterEveryChange(scene.phone, scene.copies, runAndRest, accountsIn);
}

void withoutNetwork(Scene& scene) {
    // The network is gone a second before the deed, so that the game can notice it first.
    scene.robot.spoil(backstage::Traffic::SERVER, {Fault::GONE});
    scene.robot.setNetwork(false);
    scene.robot.rest(1);
    run(scene);
    scene.robot.rest(ANSWERED_SECONDS);
}

void networkGoesDuring(Scene& scene) {
    // The first call still reaches the server and just its answer is lost. The connection breaks
    // after that, so the deed counts as done although the phone can't hear of it.
    scene.robot.spoil(scene.deed.call, {Fault::LOST, 1});
    run(scene);
    scene.robot.step(0.1);
    scene.robot.spoil(backstage::Traffic::SERVER, {Fault::GONE});
    scene.robot.rest(PATIENCE_SECONDS);
}

void behindAnother(Scene& scene) {
    // The slow profile request has to be on its way first, hence the small step before the deed.
    // The rest is longer by the same 4 seconds.
    scene.robot.spoil("auth/getprofile", {.kind = Fault::SLOW, .seconds = 4});
    scene.robot.system().getController<PlayerController>()->getUserProfile();
    scene.robot.step(0.02);
    run(scene);
    scene.robot.rest(ANSWERED_SECONDS + 4);
}

// Another device has told the server of its deeds, of which this one has not heard.
void besideAnother(Scene& scene) {
    // The 7 coins and 3 of resource 2 stand again in the row SecondDevice and must agree with it.
    scene.robot.changeOnServer([](Json& record) {
        Json& save = record["save"];
        save["profile"]["coins"] = save["profile"]["coins"].get<int>() + 7;
        save["resources"]["2"] = ObjectUtil::integer(save["resources"], "2") + 3;
    });
    run(scene);
    scene.robot.rest(ANSWERED_SECONDS);
}

void beforeANight(Scene& scene) {
    // The answer needs 2 seconds and the game is put to sleep after 0.1, so the four hours fall
    // between question and answer.
    scene.robot.spoil(scene.deed.call, {.kind = Fault::SLOW, .seconds = 2});
    run(scene);
    scene.robot.step(0.1);
    scene.robot.stage->setActive(false);
    scene.robot.skipTime(4 * 3600);
    scene.robot.rest(1);
    scene.robot.stage->setActive(true);
    scene.robot.rest(ANSWERED_SECONDS + 2);
}

// While the answer is on its way, somebody else begins to play on this phone.
std::function<void(Scene&)> besideLogin(const char* network) {
    return [network](Scene& scene) {
        // Noted before the other login, which changes who plays. The rest of 8 seconds outlasts
        // the answer's 5, so it arrives while the other one is playing.
        const std::string player = scene.robot.server().player().network;
        scene.robot.spoil(scene.deed.call, {.kind = Fault::SLOW, .times = 1, .seconds = 5});
        run(scene);
        scene.robot.step(0.1);
        scene.robot.playAs(network);
        scene.robot.rest(8);
        scene.robot.playAs(player);
    };
}

// The server has heard of it, and then the phone is put back from an older backup.
void beforeABackupReturns(Scene& scene) {
    constexpr auto WHOLE = std::filesystem::copy_options::recursive;
    // Taken before the deed, so that this storage knows nothing of it while the server does.
    const std::filesystem::path backup = scene.copies / "backup";
    std::filesystem::copy(scene.phone / "storage", backup, WHOLE);
    run(scene);
    scene.robot.rest(ANSWERED_SECONDS + 5);
    scene.killAndPutBack(backup);
}

void beforeANewInstallation(Scene& scene) {
    run(scene);
    scene.robot.rest(ANSWERED_SECONDS + 5);
    scene.killAndPutBack();
}

// The wrong clock comes from the table's last field, a month of 2,592,000 seconds ahead or behind.
void beforeTheClockIsRight(Scene& scene) {
    run(scene);
    scene.robot.rest(ANSWERED_SECONDS);
    scene.kill();
}

// What the server has not answered waits while somebody else plays, for whom it is not.
void whileAnotherPlays(Scene& scene) {
    // The call keeps failing until mend, by which time the other account is playing. The long rest
    // then gives the game time to send something under the wrong name, if it were to.
    scene.robot.spoil(scene.deed.call, {Fault::FAILING});
    run(scene);
    scene.robot.rest(ANSWERED_SECONDS);
    scene.robot.playAs("vk");
    scene.robot.mend();
    scene.robot.rest(PATIENCE_SECONDS);
    scene.robot.playAs("fb");
}

// What was paid for is there, and the phone is gone before the game server has heard of it.
void losePhone(Scene& scene) {
    // Both calls are silenced, because either could carry the news to the server.
    for (const char* letter : {"mobile-sync/online", "sync"})
        scene.robot.spoil(letter, {Fault::SILENT});
    run(scene);
    scene.robot.rest(ANSWERED_SECONDS);
    scene.killAndPutBack();
}

void withAFullDisk(Scene& scene) {
    // The lack of space is pretended to the game alone, so the copy for the kill can still be
    // made.
    scene.robot.machine.storage.pretendFreeSpace(0);
    run(scene);
    scene.robot.rest(ANSWERED_SECONDS);
    scene.kill();
}

}

const std::vector<Disturbance>& allDisturbances() {
    using enum Disturbance::Outcome;
    // Rows whose name begins with Guests reuse a function with "no" as the player, and some expect
    // another outcome: a backup put back is DONE for the account but UNHEARD for the guest.
    static const std::vector<Disturbance> DISTURBANCES = {
        {"Nothing", DONE, withFault({}, ANSWERED_SECONDS)},
        {"TerseServer", DONE, withFault({Fault::TERSE}, ANSWERED_SECONDS)},
        {"LateAnswer", DONE, withFault({.kind = Fault::SLOW, .times = 1, .seconds = 12}, 15)},
        {"LostAnswer", DONE, withFault({Fault::LOST, 1}, PATIENCE_SECONDS)},
        {"LostAnswers", DONE, withFault({Fault::LOST, 2}, PATIENCE_SECONDS)},
        {"Refusal", REFUSED, withFault({Fault::CANCELLED, 1}, ANSWERED_SECONDS)},
        {"BrokenServer", UNHEARD, withFault({Fault::FAILING, 1}, ANSWERED_SECONDS)},
        {"ImpatientProxy", DONE, withFault({Fault::OVERDUE, 1}, ANSWERED_SECONDS)},
        {"NoNetwork", UNREACHABLE, withoutNetwork},
        {"BrokenConnection", UNHEARD, withFault({Fault::GONE, 2}, PATIENCE_SECONDS)},
        {"NetworkGoesDuring", DONE, networkGoesDuring},
        {"Silence", UNHEARD, withFault({Fault::SILENT, 1}, PATIENCE_SECONDS)},
        {"KillBeforeTheServerHears", UNTOLD, killedWith({Fault::SILENT})},
        {"KillBeforeTheAnswer", DONE, killedWith({.kind = Fault::SLOW, .seconds = 5})},
        {"KillAfterTheAnswer", DONE, killedWhenAnswered},
        {"KillAfterEachWrite", GROWING, killedAfterEachWrite},
        {"BusyLine", DONE, behindAnother},
        {"SecondDevice", DONE, besideAnother, {{"coins", 7}, {"resource 2", 3}}},
        {"Logout", DONE, besideLogin("no")},
        {"AnotherLogin", DONE, besideLogin("vk")},
        {"AnotherPlaysFirst", UNHEARD, whileAnotherPlays},
        {"GuestsLogin", UNHEARD, besideLogin("fb"), {}, false, "no"},
        {"Backup", DONE, beforeABackupReturns},
        {"GuestsBackup", UNHEARD, beforeABackupReturns, {}, false, "no"},
        {"NewInstallation", DONE, beforeANewInstallation},
        {"GuestsNewInstallation", UNHEARD, beforeANewInstallation, {}, false, "no"},
        {"LostPhone", UNTOLD, losePhone},
        {"GuestsLostPhone", UNTOLD, losePhone, {}, false, "no"},
        {"ClockAhead", UNREACHABLE, beforeTheClockIsRight, {}, false, "fb", MONTH},
        {"ClockBehind", UNREACHABLE, beforeTheClockIsRight, {}, false, "fb", -MONTH},
        {"GuestsClock", UNREACHABLE, beforeTheClockIsRight, {}, false, "no", MONTH},
        {"FullDisk", UNTOLD, withAFullDisk},
        {"Night", DONE, beforeANight, {}, true},
    };
    return DISTURBANCES;
}
