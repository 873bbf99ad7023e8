#include "platform/machine/Sound.h"
#include "Loudness.h"
#include "Synth.h"

#include <cmath>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <map>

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

TEST(Scores, VoicesMeetAtEveryPart) {
    Score score = read("tempo 60\nstep 1\nloop\n"
                       "wood x\nharp C4 . D4 .\n"
                       "part\n"
                       "harp E4 .");
    std::map<Instrument, std::vector<double>> starts;
    for (const Note& note : score.notes)
        starts[note.instrument].push_back(note.start);
    EXPECT_EQ(score.length, 6);
    EXPECT_EQ(starts[Instrument::WOOD], (std::vector<double>{0, 1, 2, 3})); // goes round, then rests
    EXPECT_EQ(starts[Instrument::HARP], (std::vector<double>{0, 2, 4}));
}

TEST(Scores, ComplaintsNameTheLine) {
    for (auto [text, complains] : {std::pair("bell C5\nbell H5", "line 2: \"H5\" is no note"),
                                   {"tempo fast", "line 1: expected a number"},
                                   {"tuba C3", "no instrument is called \"tuba\""},
                                   {"bell (C5 E5", "never closed"},
                                   {"tune = bell 0.8 rigth 0.2", "expected left or right"},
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

TEST(Sounds, AreAsLoudAsTheirScoreSays) {
    for (const char* notes :
         {"wood x", "harp C3 E3 G3\nair C5~C6 - -", "drum C6! C6!\nbell C5,E5,G5", "loop\nflute C5 . G5 ."}) {
        Audio audio = play(read(std::string("loudness -16\n") + notes));
        float peak = 0;
        for (const auto* side : {&audio.left, &audio.right})
            for (float sample : *side)
                peak = std::max(peak, std::abs(sample));
        EXPECT_LT(peak, 0.9f) << notes;
        EXPECT_NEAR(loudness(audio, notes[0] == 'l'), -16, 1) << notes;
    }
    // A tone of 997 Hz on both sides, half as high as can be, is what the scale was made with.
    Audio tone;
    for (int i = 0; i < Audio::RATE; ++i)
        tone.left.push_back(static_cast<float>(0.5 * std::sin(i * 2 * M_PI * 997 / Audio::RATE)));
    tone.right = tone.left;
    EXPECT_NEAR(loudness(tone, true), -6, 0.1);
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
