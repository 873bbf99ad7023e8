#include "platform/Sound.h"
#include "Synth.h"

#include <cmath>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

static Score read(const std::string& text) {
    return readScore(text, "test.score");
}

TEST(Scores, SignsBecomeNotesInTime) {
    Score score = read("tempo 60\n"
                       "step 1/2\n"
                       "tune = harp 0.5 left 1  # a voice\n"
                       "tune A4 - . (C5 E5) | A4~A5! C4,E4\n");
    ASSERT_EQ(score.notes.size(), 6);
    EXPECT_DOUBLE_EQ(score.length, 3);
    EXPECT_EQ(score.notes[0].instrument, Instrument::HARP);
    EXPECT_DOUBLE_EQ(score.notes[0].length, 1); // held
    EXPECT_NEAR(score.notes[0].from, 440, 0.01);
    EXPECT_DOUBLE_EQ(score.notes[2].start, 1.75); // the second in the time of one
    EXPECT_NEAR(score.notes[3].to, 880, 0.01);
    EXPECT_DOUBLE_EQ(score.notes[3].loudness, 0.7);
    EXPECT_DOUBLE_EQ(score.notes[5].start, score.notes[4].start);
}

TEST(Scores, ComplaintsNameTheLine) {
    for (auto [text, complains] : {std::pair("bell C5\nbell H5", "line 2: \"H5\" is no note"),
                                   {"tempo fast", "line 1: expected a number"},
                                   {"tuba C3", "no instrument is called \"tuba\""},
                                   {"bell (C5 E5", "never closed"},
                                   {"# nothing", "has no notes"},
                                   {"loop\nbell C5 C5 C5\nwood x x", "\"wood\" doesn't fit"}}) {
        try {
            read(text);
            ADD_FAILURE() << text;
        } catch (const std::exception& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr(complains));
        }
    }
}

TEST(Sounds, ALoopHasNoSeam) {
    Audio audio = play(read("tempo 120\nloop\nharp C4 E4 G4 C5\nflute C5 - - -"));
    EXPECT_EQ(audio.left.size(), Audio::RATE);
    // The step from the end to the beginning is no larger than others around it, but for the first stroke.
    float largest = 0;
    for (size_t i = 1; i < 2000; ++i)
        largest = std::max(largest, std::abs(audio.left[i] - audio.left[i - 1]));
    EXPECT_LE(std::abs(audio.left.front() - audio.left.back()), largest);
    EXPECT_GT(std::abs(audio.left.front()), 0.001f); // the last tones still ring

    // Packed, it is still as long as before: no silence is added at its ends.
    std::string mp3 = toMp3(audio);
    auto sound = Sound::fromBytes(mp3, "loop");
    ASSERT_TRUE(sound);
    EXPECT_NEAR(sound->length(), 1, 1. / Audio::RATE);
}
