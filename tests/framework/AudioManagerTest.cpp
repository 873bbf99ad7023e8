/*
 * Checks when AudioManager starts, stops, queues and restores sounds and music, on clocks that the
 * tests move by hand. The sounds come from a SoundPack that the manager may use while a Hold from
 * holdSounds exists. The fixture turns the manager's events into a story of "+name" and "-name",
 * so that a test can compare both what happened and in which order. Switches and volume are read
 * back through Preferences, which are initialised before a manager is. The SoundType tests at the
 * end need no manager and look up rows of a table shared by the whole program.
 */
#include "framework/audio/AudioManager.h"

#include "core/SystemManager.h"
#include "core/TestCore.h"
#include "framework/audio/SoundType.h"
#include "platform/machine/Sound.h"
#include "resource/AssetSource.h"
#include "tools/SilentWav.h"
#include "tools/StageForTests.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct SoundPack : AssetSource {
    // It is read anew by each getSound, so a test can change what the pack holds while the manager
    // is already using it.
    std::string names; // of the sounds that it holds
    std::shared_ptr<Sound> sound = Sound::fromBytes(silentWav(), "silence.wav");

    const Json* getObject(std::string_view) const override { return nullptr; }
    std::shared_ptr<Sound> getSound(std::string_view name) const override {
        // This looks for a piece of text and not for a whole word: with "lobby level" the name
        // "lev" would be found too. A null result makes playSound return false.
        return names.find(name) == std::string::npos ? nullptr : sound;
    }
};

struct AudioManagerTest : testing::Test, TestCore {
    AudioManagerTest() {
        Preferences::initialize("settings");
        auto manager = std::make_shared<AudioManager>();
        // Music starts without a fade-in here; fading out still takes its time, and the tests
        // count on that.
        manager->defaultFadeInTimeSec = 0;
        systemManager.addManager(manager);
        systemManager.initialize();
        // The plain pointer stays valid because systemManager shares the ownership of the manager.
        audio = manager.get();
        sounds = audio->holdSounds(source);
        pack.names = "lobby level click win";
        listen(AudioManager::SOUND_PLAY, "+"), listen(AudioManager::MUSIC_PLAY, "+");
        listen(AudioManager::SOUND_STOP, "-"), listen(AudioManager::MUSIC_STOP, "-");
    }

    // Sounds and music get the same signs, so the story does not tell which of the two a name was
    // played as.
    void listen(Event<std::string> event, const char* sign) {
        listeners.push_back(
            audio->on(event, [this, sign](const std::string& name) { story.push_back(sign + name); }));
    }

    // The order of the members matters. The pack refers to source and must follow it, and as
    // members are destroyed from the last to the first, the listeners go before the story they
    // write to and the hold goes before the manager.
    const std::shared_ptr<SoundPack> source = std::make_shared<SoundPack>();
    SoundPack& pack = *source;
    SystemManager systemManager{clock};
    AudioManager* audio;
    Hold sounds;
    std::vector<std::string> story;
    std::vector<Listener> listeners;
};

}

TEST_F(AudioManagerTest, AFullChannelCutsOffItsOldest) {
    int completed = 0;
    // With room for two, "lobby" pushes out "click". The one that was pushed out neither calls its
    // callback nor reports a "-", so three starts are followed by two ends.
    audio->setChannelLimit(AudioManager::SOUND_CHANNEL, 2);
    for (const char* name : {"click", "win", "lobby"})
        EXPECT_TRUE(audio->playSound(name, "", [&] { ++completed; }));
    clock.advance(1);
    EXPECT_EQ(completed, 2) << "nobody waits for the one that was cut off";
    EXPECT_THAT(story, ElementsAre("+click", "+win", "+lobby", "-win", "-lobby"));
}

TEST_F(AudioManagerTest, AChannelWithoutRoomPlaysWhatNobodyCanStop) {
    // A limit of 0 does not forbid playing: the sound starts, but the channel does not keep it, so
    // stopChannel finds nothing to stop.
    audio->setChannelLimit("free", 0);
    EXPECT_TRUE(audio->playSound("click", "free"));
    EXPECT_FALSE(audio->stopChannel("free"));
    audio->playSound("win", "other");
    EXPECT_TRUE(audio->stopChannel("other"));
}

TEST_F(AudioManagerTest, ASoundThatHasJustBegunDoesNotBeginAgain) {
    EXPECT_TRUE(audio->playSound("click"));
    // The pause between two starts belongs to the name and not to the channel: after 0.04 s
    // "click" is refused on another channel too, after 0.06 s it is accepted.
    clock.advance(0.04);
    EXPECT_FALSE(audio->playSound("click", "other"));
    clock.advance(0.02);
    EXPECT_TRUE(audio->playSound("click", "other"));
    EXPECT_FALSE(audio->playSound("unknown"));
}

TEST_F(AudioManagerTest, MusicComesBackWhenItIsSwitchedOn) {
    audio->playMusic("lobby", true);
    clock.advance(30);
    audio->setMusicOn(false);
    clock.advance(0.4);
    EXPECT_THAT(story, ElementsAre("+lobby")) << "it fades out";
    clock.advance(0.2);
    // Nothing is played while music is off, but the name is remembered, and it is this name that
    // starts when the switch goes on again.
    EXPECT_FALSE(audio->playMusic("level", true));
    EXPECT_EQ(audio->currentMusicName(), "level");
    {
        // A second manager shares nothing with the first but the Preferences, so it stands for the
        // next run of the game.
        AudioManager nextRun;
        nextRun.initialize(systemManager);
        const Hold sameSounds = nextRun.holdSounds(source);
        EXPECT_FALSE(nextRun.playMusic("lobby")) << "it is still off when the game starts again";
    }
    audio->setMusicOn(true);
    EXPECT_THAT(story, ElementsAre("+lobby", "-lobby", "+level"));

    audio->stopMusic();
    EXPECT_EQ(audio->currentMusicName(), "");
    // The default passed here is false, so true can only come from the stored setting. Stopping
    // the music did not switch it off.
    EXPECT_TRUE(Preferences::getSetting("isMusicOn", false));
}

TEST_F(AudioManagerTest, TheMasterSwitchSilencesAllAndBringsOnlyTheMusicBack) {
    audio->playOrEnqueueMusic("lobby");
    audio->playSound("win");
    audio->playSound("click", "click");
    // This sound has ended before the switch is used, and it is not to come back with the music.
    audio->stopSound("win", 0);
    audio->setAudioOn(false);
    clock.advance(0.6);
    // "click" and "lobby" are both ended by the switch, and their order among themselves is left
    // open.
    EXPECT_THAT(story, testing::UnorderedElementsAre("+lobby", "+win", "+click", "-win", "-click", "-lobby"));

    story.clear();
    // Being switched on is not enough at volume 0. The music begins only when the volume rises to
    // 0.5, and the two sounds do not return at all.
    audio->setAudioVolume(0);
    audio->setAudioOn(true);
    EXPECT_THAT(story, IsEmpty());
    audio->setAudioVolume(0.5);
    EXPECT_THAT(story, ElementsAre("+lobby"));
    EXPECT_EQ(Preferences::getSetting("audioVolume", 1.0), 0.5);
}

TEST_F(AudioManagerTest, MusicWaitsForItsPack) {
    // The pack does not hold "finale" yet. The wish is kept, and is tried again whenever the pack
    // tells that it has loaded: in vain the first time, with success the second.
    audio->playMusic("finale");
    pack.dispatch(AssetSource::POST_LOAD_COMPLETE);
    EXPECT_THAT(story, IsEmpty());
    pack.names = "finale";
    pack.dispatch(AssetSource::POST_LOAD_COMPLETE);
    EXPECT_THAT(story, ElementsAre("+finale"));

    // The next screen may have the same pack.
    Hold next = audio->holdSounds(source);
    // One hold on the pack is left, so the music goes on; it stops when the last one is released.
    sounds.reset();
    EXPECT_THAT(story, ElementsAre("+finale"));
    next.reset();
    EXPECT_THAT(story, ElementsAre("+finale", "-finale"));
}

TEST_F(AudioManagerTest, AQueuedSoundStartsWhenAnotherHasPlayedToItsEnd) {
    EXPECT_TRUE(audio->playOrEnqueueSound("click"));
    // False means here that the sound was put in the queue behind "click" and not that it was
    // lost.
    EXPECT_FALSE(audio->playOrEnqueueSound("win"));
    clock.advance(1);
    EXPECT_THAT(story, ElementsAre("+click", "-click", "+win"));
    audio->stopAll();
    clock.advance(0.5);
    EXPECT_THAT(story, ElementsAre("+click", "-click", "+win", "-win"));
}

TEST(AudioManager, IsSilentInTheBackgroundWithoutChangingTheSetting) {
    TestCore core;
    Preferences::initialize("settings");
    StageForTests stage(64, 64);
    const auto pack = std::make_shared<SoundPack>();
    pack->names = "lobby";
    // The manager learns of the background from the stage, so this system is given one.
    SystemManager system(core.clock, &*stage);
    system.addManager(std::make_shared<AudioManager>());
    system.initialize();
    AudioManager& audio = *system.audioManager();
    const Hold sounds = audio.holdSounds(pack);
    std::string story;
    const Listener changed = audio.on(AudioManager::AUDIO_ON_CHANGE,
                                      [&] { story += audio.isAudioOn() ? "on " : "off "; }),
                   played = audio.on(AudioManager::MUSIC_PLAY, [&] { story += "music "; });

    audio.playMusic("lobby", true);
    stage->dispatch(Stage::DEACTIVATED);
    EXPECT_TRUE(Preferences::getSetting("isAudioOn", true));
    stage->dispatch(Stage::ACTIVATED);
    // Coming back, the music starts before the change is announced, hence "music on" and not "on
    // music".
    EXPECT_EQ(story, "music off music on ");
}

TEST(AudioManager, BeginsASoundOnceInAFrameThatIsLate) {
    TestCore core;
    Preferences::initialize("settings");
    StageForTests stage(64, 64);
    const auto pack = std::make_shared<SoundPack>();
    pack->names = "hit";
    SystemManager system(stage->clock(), &*stage);
    system.addManager(std::make_shared<AudioManager>());
    system.initialize();
    AudioManager& audio = *system.audioManager();
    audio.setChannelLimit(AudioManager::SOUND_CHANNEL, 20);
    const Hold sounds = audio.holdSounds(pack);
    int heard = 0;
    // playSound returns a bool, so heard counts the starts that were accepted.
    for (const double time : {0.01, 0.1, 0.19, 0.21})
        stage->clock().call(time, [&] { heard += audio.playSound("hit"); });

    // The first three calls all fall due within this one step. Although 0.01 and 0.19 lie further
    // apart than the usual pause, they would sound together, so just one is played. The call at
    // 0.21 belongs to the next step and is heard.
    stage->step(0.2);
    EXPECT_EQ(heard, 1);
    stage->step(0.02);
    EXPECT_EQ(heard, 2);
}

TEST(SoundType, IsSilenceOutsideItsTable) {
    // An id below the table and one beyond its end both give row 0, so a caller gets a valid row
    // in either case.
    for (const auto& [id, row] : {std::pair{-1, "[0:NO_SOUND:]"},
                                  {5, "[5:WINDOW_SHOW:?]"},
                                  {11, "[11:BONUS_TIME_START:bonus_time]"},
                                  {48, "[0:NO_SOUND:]"}})
        EXPECT_EQ(SoundType::getType(id).toString(), row);
}

TEST(SoundType, TakesAnotherTableUntilItIsEmptied) {
    const SoundType other[] = {{{0, "NO_SOUND"}}, {{1, "DRUM"}, "drum"}};
    SoundType::setup(other);
    EXPECT_EQ(SoundType::getType(1).toString(), "[1:DRUM:drum]");
    // The table is static and would stay for later tests. Emptying it brings back the usual one,
    // in which row 1 is "lobby" again.
    SoundType::empty();
    EXPECT_STREQ(SoundType::getType(1).assetKey, "lobby");
}
