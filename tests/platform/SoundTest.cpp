/*
 * Checks that sounds last as long as their clock says, without waiting in real time.
 * Sound::fromBytes() decodes or refuses, play() ties a playback to a clock, and advancing that
 * clock moves the playback to its end and its one COMPLETE.
 */
#include "platform/machine/Sound.h"
#include "tools/SilentWav.h"
#include "tools/TestMachine.h"

#include <gtest/gtest.h>

namespace {

// Silence, 1152 samples of 44100 a second in each frame.
Bytes mp3(int frames) {
    Bytes bytes;
    for (int frame = 0; frame < frames; ++frame) {
        bytes.insert(bytes.end(), {0xFF, 0xFB, 0x10, 0xC0}); // 32 kbit a second, mono
        // With its header a frame has 104 bytes: 1152 samples at 32 kbit and 44100 a second take
        // 104.49, rounded down. Forty frames last 46080 / 44100, about 1.045 seconds.
        bytes.resize(bytes.size() + 100);
    }
    return bytes;
}

TEST(Sound, EndsWithItsClock) {
    struct {
        const char* name;
        Bytes bytes;
        double length;
    } sounds[] = {
        {"short.wav", silentWav(0.5), 0.5}, {"music.wav", silentWav(25), 25}, {"quiet.mp3", mp3(40), 1.045}};
    for (auto& [name, bytes, length] : sounds) {
        SCOPED_TRACE(name);
        Clock clock;
        int completed = 0;
        auto sound = Sound::fromBytes(bytes, name);
        ASSERT_TRUE(sound);
        EXPECT_NEAR(sound->length(), length, 0.06);

        // The 1 asks for one repeat, so the sound lasts twice its length: still playing at 1.5
        // lengths and done at 2.5.
        auto playback = sound->play(clock, 1);
        // The playback has to go on without the sound it came from.
        sound.reset();
        auto listener = playback->on(Playback::COMPLETE, [&] { ++completed; });
        clock.advance(length * 1.5);
        // The position runs on through the repeat and doesn't start again at 0.
        EXPECT_NEAR(playback->position(), length * 1.5, 0.001);
        EXPECT_TRUE(playback->playing());
        clock.advance(length);
        EXPECT_FALSE(playback->playing());
        EXPECT_EQ(completed, 1);
        EXPECT_TRUE(clock.idle());
    }
}

TEST(Sound, NeverCompletesOnceItIsStopped) {
    Clock clock;
    auto sound = Sound::fromBytes(silentWav(0.1), "silence.wav");
    std::vector<Listener> listeners;
    int completed = 0;
    auto play = [&] {
        auto playback = sound->play(clock);
        listeners.push_back(playback->on(Playback::COMPLETE, [&] { ++completed; }));
        return playback;
    };
    // Three ways to end early, by stop(), by removal and by purging the clock, and none may count
    // as completed.
    play()->stop();
    clock.advance(1);
    clock.remove(play().get());
    play();
    clock.purge();
    EXPECT_EQ(completed, 0);

    // More than anybody can hear at once still end in their time.
    for (int count = 0; count < 100; ++count)
        play()->setVolume(0.01f);
    clock.advance(1);
    EXPECT_EQ(completed, 100);
}

TEST(Sound, BrokenBytesAreRefusedWithOneLine) {
    const ReportedLines reported;
    Bytes cutOff = silentWav(0.5);
    // Thirty bytes end inside the headers, before any sample.
    cutOff.resize(30);
    for (const Bytes& bytes : {Bytes{}, Bytes(1000, 'x'), ByteView("OggS, or so it says").copy(), cutOff})
        EXPECT_FALSE(Sound::fromBytes(bytes, "broken.ogg"));
    // Four refusals, four lines: each broken input is told exactly once.
    ASSERT_EQ(reported.lines.size(), 4);
    EXPECT_TRUE(reported.lines[0].starts_with("broken.ogg: "));
}

}
