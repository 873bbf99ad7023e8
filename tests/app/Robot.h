// Plays the real program with touches, without a screen and on a clock turned by hand. With FILMS=1 it keeps
// a picture of everything it was told to look at.
//
//     Robot robot(folder);
//     robot.press("BtnPlay");
//     robot.play();
//     robot.look("victory");
//
// That robot plays alone. With a RobotSetup it has backstage: a server, friends, a store and videos.
//
//     Robot robot(folder, {.isLoggedIn = true, .level = 9, .coins = 100});
//     robot.spoil("shop/buy", {Fault::SILENT});
//     EXPECT_EQ(robot.calls("level/end").size(), 1u);
//     EXPECT_EQ(robot.onServer()["save"]["profile"]["coins"], 71);
#pragma once

#include "app/MobilePrePreloader.h"
#include "app/PreloadPart.h"
#include "backstage/Backstage.h"
#include "backstage/server/ServerClock.h"
#include "core/TestCore.h"
#include "core/utils/DateUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "game/LevelsModel.h"
#include "game/tutorial/TutorialController.h"
#include "match3/turn/TQSwapWaitMatchCommand.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "resource/AssetQueue.h"
#include "resource/MobileBackloadAssetsUpdater.h"
#include "resource/URLUpdater.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "server/Timestamp.h"
#include "tools/DecodedAssets.h"
#include "tools/StageForTests.h"

#include <nlohmann/json.hpp>

using backstage::Fault;

// A second robot in the same folder is the same phone started again; one with another `user` is a friend's.
struct RobotSetup {
    bool hasBackstage = true;
    bool isLoggedIn = false;         // it presses Connect, unless the last run has done so
    std::optional<int> level, coins; // all levels before are won
    std::string user = backstage::PLAYER;
    backstage::Programme programme;
    int64_t clockAhead = 0; // seconds by which the phone's time of day is wrong
    int width = 1024, height = 768;
    bool isDeveloper = false;
    // tests/CMakeLists.txt says whose phones are small. Kept pictures show the large art.
    bool isSmallPhone = HAS_SMALL_ART && !std::getenv("FILMS");
    Json launchParameters = Json::object();
    std::function<void(backstage::Backstage&)> prepare; // before the game starts
    std::vector<std::string>* alerts = nullptr;         // gets the texts of those that the phone shows
};

class Robot : TestCore {
public:
    using TestCore::logged, TestCore::machine;

    // What the game stores stays in `folder`.
    explicit Robot(const std::filesystem::path& folder) : Robot(folder, {.hasBackstage = false}) {}

    Robot(const std::filesystem::path& folder, RobotSetup setup)
        : TestCore(
              withAssets(setup.user == backstage::PLAYER ? folder : folder / setup.user, setup.isSmallPhone)),
          stage(setup.width, setup.height) {
        DecodedAssets::use();
        AppConfig::setDevVersion(setup.isDeveloper);
        stage->clock().add({&clock, [](Animated*) {}});
        machine.phone.facts.language = setup.launchParameters.value("language", "en");
        if (setup.isSmallPhone)
            machine.phone.facts.screenDpi = 640;
        if (setup.alerts)
            machine.phone.setAlerts([told = setup.alerts](const Alert& alert) {
                told->push_back(alert.text);
                return 0;
            });
        if (setup.hasBackstage)
            openBackstage(folder, setup);
        // No time passes while a request or a file is on its way, however busy the machine is.
        _frameListener = stage->on(Stage::FRAME, [this] { settle(); });
        stage->add(_game = std::make_shared<MobilePrePreloader>(*stage, setup.launchParameters));
        try {
            until("the game has started", [this] { return logged.has("[PRELOAD-STEP-12]") && isResting(); });
            levels().random = Random(1);
            becomePlayer(setup);
        } catch (...) {
            end();
            throw;
        }
    }

    ~Robot() { end(); }

    // ---- Backstage

    bool hasBackstage() const { return _backstage != nullptr; }
    backstage::Backstage& backstage() { return *_backstage; }
    // backstage/Traffic.h has the names of the calls.
    void spoil(const std::string& call, Fault fault) { _backstage->traffic().spoil(call, fault); }
    void mend() { _backstage->traffic().mend(); }
    std::vector<Json> calls(std::string_view call) { return _backstage->traffic().calls(call); }
    // The server's record of this phone's user; backstage/server/Players.h tells its form.
    Json onServer() { return _backstage->players().record(_backstage->user()); }
    void changeOnServer(const std::function<void(Json& record)>& change) {
        _backstage->players().change(_backstage->user(), change);
    }
    // Whoever plays has these sections from now on, here and on the server.
    void changeSave(const Json& sections) {
        const auto [network, id] = server().player();
        const auto change = [&](Json& record) {
            if (record["save"].contains("profile")) // else the phone will tell it
                saveSections::copyKept(sections, record["save"]);
        };
        if (_backstage)
            _backstage->players().change(network == "no" ? machine.phone.facts.deviceId : id, change,
                                         network);
        server().saveOfflineSave(sections, true);
    }
    // From now on the storage is slow: each pack takes so long, and a turned phone has no view meanwhile.
    static void setStorageSeconds(std::function<double()> seconds) {
        AssetQueue::pretendedSeconds = std::move(seconds);
    }
    void setNetwork(bool isThere) {
        machine.network.pretend(isThere ? NetworkType::WIFI : NetworkType::NONE);
    }
    // Time goes on for game and server, without the frames in between: the phone sleeps. Only with backstage.
    void skipTime(int64_t seconds) { _time += static_cast<double>(seconds); }
    // Somebody sets the phone's time of day; 0 makes it right again. Its other clock and the server's run on
    // as they did.
    void setClockAhead(int64_t seconds) { _clockAhead = seconds; }

    bool isLoggedIn() { return server().socialNetworkCodeAuthorized() == "fb"; }
    // By the button of the start screen, or by another one.
    void logIn(const std::string& button = "BtnSocialFb") {
        press(button);
        until("the login begins", [this] { return isLoggedIn() || sees<FbConnect>(); });
        if (!isLoggedIn())
            press("ButtonEnerSocial");
        until("the player is logged in", [this] { return isLoggedIn(); });
        stage.wait(1);
    }

    // ---- The game

    // The log's lines of errors so far.
    std::string errors() const {
        std::string found;
        for (const std::string& line : logged.lines)
            if (Log::isMistake(line))
                found += line + "\n";
        return found;
    }

    GameServerManager& server() { return system().getController<ServerConnection>()->gameServerManager(); }
    MePlayerModel& me() { return system().getController<PlayerController>()->mePlayerModel(); }
    SystemManager& system() { return *SystemManager::getInstance(); }
    ScreenManager& screens() { return *system().screenManager(); }
    DialogManager& dialogs() { return *system().dialogManager(); }
    LevelsModel& levels() { return *system().getModel<LevelsModel>(); }
    TutorialController& lessons() { return *system().getController<TutorialController>(); }
    GameScreen* level() { return dynamic_cast<GameScreen*>(screens().currentScreen()); }
    template <class Shown> bool sees() {
        return dialogs().currentDialog() &&
               dialogs().currentDialog()->request().type() == TypeKey::of<Shown>() &&
               dialogs().currentDialog()->isShown();
    }
    template <class Notice> bool isTold() { // by a notice, beneath which all goes on
        const auto& shown = dialogs().showedDialogTypeArray();
        return std::ranges::count(shown, TypeKey::of<Notice>()) > 0 &&
               dialogs().displayingDialogsCount() == std::ssize(shown);
    }

    template <class Shown> void await(const char* what = "the dialog is there") {
        until(what, [this] { return sees<Shown>(); });
    }
    template <class Shown> void open(Shown shown) {
        dialogs().show(std::move(shown));
        await<Shown>();
    }

    // True while no screen or dialog loads or moves in or out.
    bool isResting() {
        const Dialog* dialog = dialogs().currentDialog();
        return screens().currentScreen() && screens().currentScreen()->isShown() &&
               (!dialog || dialog->isShown()) && !isShadeLeaving();
    }

    // A shade still catches touches for a moment after its dialog or spinner has gone.
    bool isShadeLeaving() {
        for (const Container* layer : {system().dialogsLayer(), system().spinnerLayer()})
            if (const auto shade = std::dynamic_pointer_cast<Shade>(layer->find("shade"));
                shade && shade->isLeaving())
                return true;
        return false;
    }

    // Plays frames until the condition holds, and fails after `most` seconds of the game.
    void until(const char* what, const std::function<bool()>& condition, double most = 60) {
        for (double time = 0; !condition(); time += 1.0 / 60) {
            if (time > most)
                fail(std::string("waited in vain until ") + what);
            stage.wait(1.0 / 60);
            settle();
        }
    }

    // One frame, with the files and answers that it has asked for.
    void step(double seconds) {
        stage->step(seconds);
        settle();
    }

    // Draws what the player sees. With FILMS=1 the picture is kept under its name.
    void look(const std::string& name) { StageForTests::save(stage->picture(), name); }

    // True for the whole itself, too.
    static bool isWithin(const DisplayObject& whole, const DisplayObject* part) {
        while (part && part != &whole)
            part = part->parent();
        return part;
    }

    // Taps a button by its name, and fails where the player could not reach it.
    void press(const std::string& name) {
        until("everything rests", [this] { return isResting(); });
        std::shared_ptr<DisplayObject> button = find(*stage, name);
        if (!button)
            fail(name + " can't be seen");
        const Point middle = StageForTests::middle(*button);
        std::shared_ptr<DisplayObject> touched = stage->hitTest(stage->toLocal(middle));
        if (!touched || !touched->parent()) // the stage itself
            fail(name + " lies where nothing can be touched");
        if (!isWithin(*button, touched.get()))
            fail(name + " lies under " + touched->parent()->name() + "." + touched->name());
        stage.tap(middle);
        stage.wait(0.1);
    }

    // From the start screen, for a player beyond the first level. The dialogs that open by themselves are
    // closed.
    void openMap() {
        auto isOnMap = [this] {
            return isResting() && screens().currentScreen()->request().type() == TypeKey::of<Lobby>();
        };
        until("everything rests", [this] { return isResting(); });
        if (!isOnMap())
            press("BtnPlay");
        until("the map is there", isOnMap);
        closeDialogs();
    }

    void closeDialogs() {
        for (stage.wait(1); dialogs().currentDialog(); stage.wait(1)) {
            until("the dialog rests", [this] { return isResting(); });
            if (Dialog* dialog = dialogs().currentDialog())
                dialog->hide();
        }
    }

    bool canMove() {
        const auto* waiting = system().getController<TQSwapGamePlayController>()->swapCommand();
        const bool isBoardSeen = level() && level()->board() && level()->board()->view();
        return isBoardSeen && waiting && !waiting->isSwapping();
    }

    void turn(int width, int height) {
        stage->resizeWindow(width, height);
        stage.wait(0.5);
    }

    Point middle(CellPosition cell) {
        const TQGameFieldView& view = *level()->board()->view();
        return view.cellsGroundLayer().toGlobal(view.getCellCenterPoint(cell));
    }

    void swap(CellPosition from, CellPosition to) {
        stage.drag(middle(from), middle(to));
        stage.wait(0.5);
    }

    // True while a lesson waits for the player to aim a booster or a skill.
    bool isAiming() {
        return level() && lessons().hasAnyTutorial() &&
               system().getController<TQSwapGamePlayController>()->lockBoosters();
    }

    // Two places of a lesson's arrow. Between neighbours the hand slides; others it taps one by one.
    static bool areNeighbors(const Json& one, const Json& other) {
        const auto distance = [&](int axis) {
            return std::abs(one[axis].get<int>() - other[axis].get<int>());
        };
        return distance(0) <= 1 && distance(1) <= 1;
    }

    void touch(CellPosition cell) {
        stage.tap(middle(cell));
        stage.wait(0.3);
    }

    // One stroke through these places, each a column and a row.
    void draw(const Json& path) {
        Point place;
        for (const Json& cell : path) {
            place = middle({cell[1], cell[0]});
            stage->touch(0, &cell == &path.front() ? TouchPhase::BEGAN : TouchPhase::MOVED, place);
            stage.wait(0.1);
        }
        stage->touch(0, TouchPhase::ENDED, place);
    }

    // The middle of the first thing that the lesson leaves open.
    Point hole() {
        const CustomTutorial* lesson = lessons().getCurrentTutorial();
        if (!lesson || !lesson->mask() || lesson->mask()->objects().empty())
            return {};
        return TutorialMask::areaOf(*lesson->mask()->objects().front()).center();
    }

    // None where no lesson goes on.
    const Json* lessonStep() {
        if (!lessons().isActivated())
            return nullptr;
        const GameFieldModel& board = level()->board()->model();
        return &(*board.level().tutorial)[std::max(0, board.currentTutorialStep - 1)];
    }

    // Does what the lesson's step shows: it follows the arrow, or touches what is not dark. False where no
    // lesson goes on, or the step leaves the move to the player.
    bool learn() {
        until("the lesson goes on", [this] {
            const Json* step = lessonStep();
            return !step || step->contains("match") || lessons().tutorialHitTest(hole());
        });
        const Json* step = lessonStep();
        if (!step || step->contains("match"))
            return false;
        const auto path = step->value("arrow", Json::array());
        if (path.size() > 1 && !areNeighbors(path[0], path[1]))
            for (const Json& cell : path)
                touch({cell[1], cell[0]});
        else if (path.size() == 2)
            swap({path[0][1], path[0][0]}, {path[1][1], path[1][0]});
        else if (path.size() > 2)
            draw(path);
        else if (path.size() == 1)
            stage.tap(middle({path[0][1], path[0][0]}));
        else if (step->contains("highlightBuyButton"))
            press("BtnChargingMoney");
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

    // Plays until the level is won or lost, or for so many moves.
    void play(int moves = 1000) {
        for (; moves > 0; --moves) {
            until("a move can be made", [&] {
                return isResting() && (canMove() || isAiming() || dialogs().currentDialog() || !level());
            });
            if (!canMove() && !isAiming())
                return;
            const int count = level()->board()->model().count();
            if (learn()) {
                // A step of a lesson that costs no move is not counted as one.
                moves += count == level()->board()->model().count();
                continue;
            }
            if (!canMove()) { // a booster is still at work
                stage.wait(0.1);
                ++moves;
                continue;
            }
            const auto swap = level()->board()->model().availableCombinationSwap;
            if (!swap)
                fail("no move is possible");
            this->swap(swap->first, swap->second);
        }
    }

    // What the player could touch; none where it can't be seen. "PanelCoins.BtnAdd" is a part of a part,
    // but the dots of a label such as "[.....] coins" belong to its name.
    static std::shared_ptr<DisplayObject> find(const Container& container, const std::string& name) {
        if (const size_t dot = name.find('.'); dot != std::string::npos && name[dot + 1] != '.') {
            const auto outer = std::dynamic_pointer_cast<Container>(find(container, name.substr(0, dot)));
            return outer ? find(*outer, name.substr(dot + 1)) : nullptr;
        }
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

    // Ends the test, and leaves a picture of what the robot saw last.
    [[noreturn]] void fail(const std::string& problem) {
        const auto* test = testing::UnitTest::GetInstance()->current_test_info();
        const std::string name = test ? std::string(test->test_suite_name()) + "." + test->name() : "robot";
        const std::string picture = StageForTests::keep(stage->picture(), "failed " + name);
        throw std::runtime_error(problem + "\nIts last picture is " + picture + "\n" + errors());
    }

    StageForTests stage;

private:
    void openBackstage(const std::filesystem::path& folder, RobotSetup& setup) {
        std::string problem;
        _backstage = backstage::Backstage::open({folder / "backstage",
                                                 setup.isSmallPhone ? "build/content-sd" : "build/content",
                                                 setup.user, setup.programme},
                                                problem);
        if (!_backstage)
            throw std::runtime_error("no backstage: " + problem);
        setup.launchParameters["config_url"] = _backstage->configAddress();

        // The true time follows the clock, and never goes back from one robot to the next.
        _time = std::max(_time, static_cast<double>(DateUtil::unixTime()));
        _clockAhead = setup.clockAhead;
        const auto time = [this] { return static_cast<int64_t>((_time + clock.now()) * 1000); };
        _realTime = std::exchange(DateUtil::now, [this, time] { return time() + _clockAhead * 1000; });
        DateUtil::uptime = time;
        backstage::serverTime = [time] { return time() / 1000; };
        if (setup.prepare)
            setup.prepare(*_backstage);
    }

    void settle() {
        if (!_backstage)
            return TestCore::settle();
        auto isAsking = [this] { return machine.http.running() > _backstage->heldRequests(); };
        do {
            machine.storage.finishWork();
            machine.install.finishWork();
            if (isAsking())
                machine.http.wait(0.001);
            clock.advance(0);
        } while (isAsking() || machine.storage.working() || machine.install.working());
    }

    void becomePlayer(const RobotSetup& setup) {
        if (_backstage)
            until("somebody plays", [this] { return !server().socialNetworkCodeAuthorized().empty(); });
        if (setup.isLoggedIn && !isLoggedIn()) {
            changeOnServer([&](Json& record) { giveProgress(record["save"], setup); });
            logIn();
        }
        if (!setup.level && !setup.coins)
            return;
        // A first login adds a present to the coins, so the progress is set once more after it.
        Json save = server().getOfflineSave();
        giveProgress(save, setup);
        changeSave(save);
    }

    void giveProgress(Json& save, const RobotSetup& setup) {
        if (setup.coins)
            save["profile"]["coins"] = *setup.coins;
        if (!setup.level)
            return;
        save["profile"]["level"] = *setup.level;
        save["user_levels"] = Json::array();
        for (int won = 1; won < *setup.level; ++won)
            save["user_levels"].push_back({{"level", won}, {"score", 5000}, {"stars", 1 + won % 3}});
    }

    void end() {
        _frameListener.stop();
        stage->clear();
        _game.reset();
        setStorageSeconds(nullptr);
        if (!_backstage)
            return;
        _backstage.reset();
        _time += clock.now();
        DateUtil::now = _realTime;
        DateUtil::uptime = [] { return DateUtil::now(); };
        backstage::serverTime = DateUtil::unixTime;
    }

    static std::filesystem::path withAssets(const std::filesystem::path& folder, bool isSmallPhone) {
        const char* art = isSmallPhone ? "build/content-sd/install" : "build/content/install";
        std::filesystem::create_directories(folder);
        if (!std::filesystem::exists(folder / "install"))
            std::filesystem::create_directory_symlink(std::filesystem::absolute(art), folder / "install");
        return folder;
    }

    std::unique_ptr<backstage::Backstage> _backstage;
    std::shared_ptr<MobilePrePreloader> _game;
    static inline double _time = 0; // when the clock stood at 0, in seconds since 1970
    int64_t _clockAhead = 0;
    std::function<int64_t()> _realTime;
    Listener _frameListener;
    int _lessonsLearnt = 0;
};
