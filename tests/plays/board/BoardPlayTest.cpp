// What the board asks of the real game screen.
#include "app/Robot.h"

#include "features/prompts/InactiveController.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/layouts/ResizeManager.h"
#include "services/BackKey.h"

TEST(BoardPlay, ATurnLocksTheScreenAndTheBonusRoundHasItsMusic) {
    TemporaryFolder folder;
    Robot robot(folder.path);
    SystemManager& system = robot.system();
    system.getController<GameController>()->startGame(1);
    robot.until("the level is there", [&] { return robot.level() && robot.isResting() && robot.canMove(); });
    // Plays through the lessons one turn at a time, since an active lesson could stand in the way
    // of the swap below. Five turns at most keep a lesson that never ends from hanging the test.
    for (int lesson = 0; lesson < 5 && robot.lessons().isActivated(); ++lesson)
        robot.play(1);
    robot.until("the board waits", [&] { return robot.canMove(); });
    robot.stage.wait(1);
    // The locks are free while the board waits, so finding them held later is the doing of the
    // turn.
    EXPECT_FALSE(system.screensTouchLock().isHeld());
    EXPECT_FALSE(system.resizeManager()->rotationLock().isHeld());

    GameFieldModel& board = robot.level()->board()->model();
    const BackKey& backKey = *system.getController<BackKey>();
    EXPECT_FALSE(backKey.isHeld());

    std::set<std::string> heard;
    const Listener sounds = system.audioManager()->on(AudioManager::SOUND_PLAY,
                                                      [&](const std::string& name) { heard.insert(name); });
    bool isBonusTime = false;
    // The flag is set from the event, because the round begins at some point after the swap, when
    // the board has finished its turn.
    const Listener bonusTime = board.on(BaseGameFieldEvent::START_COOLZUNT, [&] { isBonusTime = true; });
    // Each goal is set to its full count, so the next turn wins whatever it matches.
    for (const ObjectivePtr& goal : board.objectives())
        goal->setCurrentCount(goal->objectiveCount());
    // Swaps a pair the board itself knows to be a match. The pair is read without a check, which
    // is why the test has waited for a board that can move.
    robot.swap(board.availableCombinationSwap->first, board.availableCombinationSwap->second);
    // Screen touches, rotation and the back key have to be held as soon as the turn runs, since
    // each of them could disturb it.
    EXPECT_TRUE(system.screensTouchLock().isHeld());
    EXPECT_TRUE(system.resizeManager()->rotationLock().isHeld());
    EXPECT_TRUE(backKey.isHeld());

    robot.until("the hero calls", [&] { return isBonusTime; });
    robot.stage.wait(0.7);
    robot.look("bonus_banner");
    robot.until("its music plays",
                [&] { return system.audioManager()->currentMusicName() == AudioName::BONUS_TRACK; });
    // The sounds are gathered in a set, so a sound played earlier or more than once is found as
    // well.
    robot.until("the heroes cheer", [&] { return heard.contains("win"); }, 120);
    robot.stage.wait(1.5);
    robot.look("victory_banner");
    robot.until("the level is over", [&] { return robot.sees<Victory>(); }, 120);
    for (const char* sound :
         {"change", "upline_1", SoundType::getType(SoundType::FALL_GEM).assetKey, "bonus_time"})
        EXPECT_TRUE(heard.contains(sound)) << sound;
    // The lock must not outlast the level, or the victory screen could not be turned.
    EXPECT_FALSE(system.resizeManager()->rotationLock().isHeld());
}

TEST(BoardPlay, WhoWatchesTheBonusRoundIsOfferedNothing) {
    TemporaryFolder folder;
    Robot robot(folder.path, {.isLoggedIn = true, .level = 12});
    auto& idle = *robot.system().getController<InactiveController>();
    robot.system().getController<GameController>()->startGame(11);
    robot.until("the level is there", [&] { return robot.level() && robot.isResting() && robot.canMove(); });
    // First shows that an idle player on this level does get an offer. Without that, the silence
    // during the bonus round would prove nothing.
    idle.setInactiveTime(0.1);
    robot.until("the idle are offered something", [&] { return robot.dialogs().currentDialog(); });
    // Back to the usual time for the swap, so that no offer comes up before the bonus round has
    // begun.
    idle.setInactiveTime(InactiveController::INACTIVE_SECONDS);
    robot.closeDialogs();

    GameFieldModel& board = robot.level()->board()->model();
    for (const ObjectivePtr& goal : board.objectives())
        goal->setCurrentCount(goal->objectiveCount());
    robot.swap(board.availableCombinationSwap->first, board.availableCombinationSwap->second);
    const auto isBonusRound = [&] {
        return robot.system().getController<TQSwapGamePlayController>()->isBonusGame();
    };
    robot.until("the bonus round begins", isBonusRound);
    idle.setInactiveTime(0.1);
    // The wait ends with the round or with a dialog, whichever comes first. If a dialog came
    // first, the round would still be running and the check below would fail.
    robot.until("it ends", [&] { return !isBonusRound() || robot.dialogs().currentDialog(); });
    EXPECT_FALSE(isBonusRound());
}
