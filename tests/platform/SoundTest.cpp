#include "platform/machine/Sound.h"

#include "platform/basics/Report.h"

#include <gtest/gtest.h>

namespace {

void append(Bytes& bytes, ByteView more) {
    bytes.insert(bytes.end(), more.begin(), more.end());
}

void append(Bytes& bytes, uint32_t value, int size) {
    for (int byte = 0; byte < size; ++byte)
        bytes.push_back(static_cast<uint8_t>(value >> (8 * byte)));
}

// A hum of 8000 samples a second.
Bytes wav(double seconds) {
    auto samples = static_cast<uint32_t>(seconds * 8000);
    Bytes bytes;
    append(bytes, "RIFF");
    append(bytes, 36 + samples, 4);
    append(bytes, "WAVEfmt ");
    append(bytes, 16, 4);
    append(bytes, 1, 2); // plain samples
    append(bytes, 1, 2); // mono
    append(bytes, 8000, 4);
    append(bytes, 8000, 4);
    append(bytes, 1, 2);
    append(bytes, 8, 2); // bits a sample
    append(bytes, "data");
    append(bytes, samples, 4);
    for (uint32_t sample = 0; sample < samples; ++sample)
        bytes.push_back(static_cast<uint8_t>(128 + (sample / 20 % 2 ? 8 : -8)));
    return bytes;
}

// Silence, 1152 samples of 44100 a second in each frame.
Bytes mp3(int frames) {
    Bytes bytes;
    for (int frame = 0; frame < frames; ++frame) {
        append(bytes, 0xC010FBFF, 4); // 32 kbit a second, mono
        bytes.resize(bytes.size() + 100);
    }
    return bytes;
}

TEST(Sound, EndsWithItsClock) {
    struct {
        const char* name;
        Bytes bytes;
        double length;
    } sounds[] = {{"short.wav", wav(0.5), 0.5}, {"music.wav", wav(25), 25}, {"quiet.mp3", mp3(40), 1.045}};
    for (auto& [name, bytes, length] : sounds) {
        SCOPED_TRACE(name);
        Clock clock;
        int completed = 0;
        auto sound = Sound::fromBytes(bytes, name);
        ASSERT_TRUE(sound);
        EXPECT_NEAR(sound->length(), length, 0.06);

        auto playback = sound->play(clock, 1);
        sound.reset();
        auto listener = playback->on(Playback::COMPLETE, [&] { ++completed; });
        clock.advance(length * 1.5);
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
    auto sound = Sound::fromBytes(wav(0.1), "hum.wav");
    std::vector<Listener> listeners;
    int completed = 0;
    auto play = [&] {
        auto playback = sound->play(clock);
        listeners.push_back(playback->on(Playback::COMPLETE, [&] { ++completed; }));
        return playback;
    };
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
    std::vector<std::string> lines;
    setReporter([&](const std::string& line) { lines.push_back(line); });
    Bytes cutOff = wav(0.5);
    cutOff.resize(30);
    for (const Bytes& bytes : {Bytes{}, Bytes(1000, 'x'), ByteView("OggS, or so it says").copy(), cutOff})
        EXPECT_FALSE(Sound::fromBytes(bytes, "broken.ogg"));
    setReporter(nullptr);
    ASSERT_EQ(lines.size(), 4);
    EXPECT_TRUE(lines[0].starts_with("broken.ogg: "));
}

}
