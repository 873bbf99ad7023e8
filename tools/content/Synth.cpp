/*
 * Turns a score into stereo samples, and samples into the bytes of an MP3. `play` mixes the notes,
 * adds the echo, trims a sound that is no loop and only then measures the loudness, since each of
 * these steps changes it; gain and soft limit come last. In a loop both notes and echo run on from
 * the end into the beginning, and its length stays as the score gives it. `toMp3` lets the encoder
 * write into a string through callbacks.
 */
#include "Synth.h"

#include "Instruments.h"
#include "Loudness.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <sndfile.h>
#include <tuple>

static constexpr double RATE = Audio::RATE;
static constexpr float LOUDEST = 0.89f; // leaves room for the peaks that MP3 adds

// The echo of a little theatre: the nearest walls answer one by one, then all of them at once, later and
// duller.
class Reverb {
public:
    // The spread lengthens the lines of one side, so that left and right ring differently. The
    // feedback must stay below 1, or the echo would never die away.
    Reverb(int spread, bool large) : _feedback(large ? 0.82f : 0.7f), _spread(spread) {
        for (int length : {1116, 1188, 1277, 1356, 1422, 1491, 1557, 1617})
            _echoes.emplace_back(length + spread);
        for (int length : {556, 441, 341, 225})
            _smears.emplace_back(length + spread);
    }
    float answer(float dry) {
        // `_bass` follows only slow changes, up to about 210 Hz at this rate; what remains without
        // it goes into the echo.
        _bass += (dry - _bass) * 0.03f; // low tones would only make it boom
        _air.next() = dry - _bass;
        float in = _air.ago(150), wet = 0, near = 0;
        // The farthest look back is 719 + 4 * 23 = 811 samples, which has to fit into the 1000 of
        // `_air`.
        for (int wall : {331, 487, 719})
            near += _air.ago(wall + 4 * _spread);
        for (Line& echo : _echoes) {
            float& old = echo.next();
            wet += old;
            // The sound is dulled inside the feedback, so it loses more of its high tones with
            // every round.
            echo.dull = old * 0.65f + echo.dull * 0.35f;
            old = in * 0.12f + echo.dull * _feedback;
        }
        for (Line& smear : _smears) {
            float& old = smear.next();
            // `old` refers into the line, so `out` must be worked out before the next statement
            // overwrites it.
            float out = old - wet * 0.5f;
            old = wet + old * 0.5f;
            wet = out;
        }
        return wet + 0.25f * near;
    }

private:
    struct Line {
        std::vector<float> samples;
        size_t at = 0;
        float dull = 0;
        explicit Line(int length) : samples(length) {}
        // Steps on to the oldest sample and hands out its place: the caller reads what was written
        // one line length ago, then puts the newest there.
        float& next() { return samples[at = (at + 1) % samples.size()]; }
        // Counts back from the newest sample; a `time` beyond the line's length could take the
        // index below zero.
        float ago(int time) const { return samples[(at + samples.size() - time) % samples.size()]; }
    };
    float _feedback, _bass = 0;
    int _spread;
    Line _air{1000};
    std::vector<Line> _echoes, _smears;
};

static void addReverb(Audio& audio, bool loop) {
    Reverb left(0, loop), right(23, loop);
    auto pass = [&](float loud) {
        for (size_t i = 0; i < audio.left.size(); ++i) {
            float& l = audio.left[i];
            float& r = audio.right[i];
            // Both mixes are made before `l` changes, or the right side would also take in the
            // echo just added to the left.
            float toLeft = 0.7f * l + 0.3f * r, toRight = 0.3f * l + 0.7f * r;
            l += loud * left.answer(toLeft);
            r += loud * right.answer(toRight);
        }
    };
    if (loop) // a silent round first, so that the echo of the end is heard at the beginning
        pass(0);
    // Both passes share the same two reverbs, so after the silent round their lines are still
    // full.
    pass(loop ? 0.42f : 0.34f);
}

// Cuts off what can't be heard any more, softly.
static void trim(Audio& audio, float peak) {
    size_t end = audio.left.size();
    // The limit is 0.4 % of the peak, about 48 dB below it. At least 50 ms, or 2205 samples, are
    // kept.
    while (end > RATE / 20 &&
           std::max(std::abs(audio.left[end - 1]), std::abs(audio.right[end - 1])) < peak * 0.004f)
        --end;
    audio.left.resize(end);
    audio.right.resize(end);
    size_t fade = std::min<size_t>(end, RATE / 20);
    for (size_t i = 0; i < fade; ++i) {
        // Counted from the end, so the very last sample becomes 0 and the sound doesn't stop with
        // a click.
        audio.left[end - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
        audio.right[end - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
    }
}

// All notes, without the echo. What rings on after a loop's end is heard at its beginning.
static Audio playNotes(const Score& score) {
    size_t length = size_t(std::lround(score.length * RATE));
    // Outside a loop, five more seconds leave room for what rings on and for the echo; `trim`
    // takes away what stays quiet.
    size_t all = score.loop ? length : length + size_t(RATE * 5);
    Audio audio{std::vector<float>(all), std::vector<float>(all)};
    // The seed is fixed, so that the same notes get the same chance values each time.
    std::mt19937 dice(7);
    std::uniform_real_distribution<double> toss(-1, 1);
    std::map<std::tuple<Instrument, double, double, double>, std::vector<float>> played;
    for (const Note& note : score.notes) {
        // Notes that differ only in start, loudness or side share one rendering, for these three
        // are applied while mixing.
        std::vector<float>& one = played[{note.instrument, note.from, note.to, note.length}];
        if (one.empty())
            one = sound(note, dice);
        // Music sounds less mechanical when each note is a little late, louder or softer.
        double late = score.loop ? 0.004 + 0.004 * toss(dice) : 0,
               loud = score.loop ? 1 + 0.08 * toss(dice) : 1;
        // The squares of both factors add up to `loud * loudness` squared, so a note keeps its
        // power wherever it sits: in the middle each side gets about 0.71 of it.
        float left = static_cast<float>(loud * note.loudness * std::sqrt((1 - note.side) / 2));
        float right = static_cast<float>(loud * note.loudness * std::sqrt((1 + note.side) / 2));
        size_t at = size_t((note.start + late) * RATE);
        // In a loop of 10 s, a note of 2 s that starts at 9 s puts its second half at the
        // beginning. Elsewhere it is cut at the end, and the inner min keeps a late start from
        // making the difference wrap below zero.
        size_t end = score.loop ? one.size() : std::min(one.size(), all - std::min(at, all));
        for (size_t i = 0; i < end; ++i, ++at) {
            audio.left[at % all] += left * one[i];
            audio.right[at % all] += right * one[i];
        }
    }
    return audio;
}

Audio play(const Score& score) {
    Audio audio = playNotes(score);
    addReverb(audio, score.loop);
    auto peak = [&] {
        // Never quite 0: against a peak of 0 no sample would be below the limit in `trim`, and
        // silence would keep its full length.
        float peak = 1e-6f;
        for (const auto* side : {&audio.left, &audio.right})
            for (float sample : *side)
                peak = std::max(peak, std::abs(sample));
        return peak;
    };
    if (!score.loop)
        trim(audio, peak());
    // Decibels become a factor: measured at -26 and wanted at -20, the sound is multiplied by
    // 10^(6/20), about 2.
    float gain = static_cast<float>(std::pow(10, (score.loudness - loudness(audio, score.loop)) / 20));
    // Where the peak would be too loud, samples above `soft` are compressed, the more the louder they are.
    float excess = std::max(0.f, peak() * gain - LOUDEST), soft = LOUDEST * 0.6f, rest = LOUDEST - soft;
    for (auto* side : {&audio.left, &audio.right})
        for (float& sample : *side) {
            sample *= gain;
            // With `soft` at 0.534 and `rest` at 0.356, a sample of 1.0 becomes about 0.84. The
            // curve starts with slope 1, so there is no kink at `soft`, and it can't pass LOUDEST.
            if (float over = std::abs(sample) - soft; excess > 0 && over > 0)
                sample = std::copysign(soft + rest * std::tanh(over / rest), sample);
        }
    return audio;
}

// The file that the encoder believes it writes; the callbacks get it as `data`, so it must outlive
// the SNDFILE.
struct Memory {
    std::string bytes;
    size_t at = 0;
};

std::string toMp3(const Audio& audio) {
    Memory memory;
    SF_VIRTUAL_IO io{};
    io.get_filelen = [](void* data) { return sf_count_t(static_cast<Memory*>(data)->bytes.size()); };
    io.tell = [](void* data) { return sf_count_t(static_cast<Memory*>(data)->at); };
    io.seek = [](sf_count_t offset, int from, void* data) {
        auto* memory = static_cast<Memory*>(data);
        memory->at = size_t(offset) + (from == SEEK_CUR   ? memory->at
                                       : from == SEEK_END ? memory->bytes.size()
                                                          : 0);
        return sf_count_t(memory->at);
    };
    io.read = [](void* to, sf_count_t count, void* data) {
        auto* memory = static_cast<Memory*>(data);
        size_t read = memory->bytes.copy(static_cast<char*>(to), size_t(count), memory->at);
        memory->at += read;
        return sf_count_t(read);
    };
    io.write = [](const void* from, sf_count_t count, void* data) {
        auto* memory = static_cast<Memory*>(data);
        // Grows only when writing goes past the end: after a seek back, bytes are replaced and
        // those behind them stay.
        memory->bytes.resize(std::max(memory->bytes.size(), memory->at + size_t(count)));
        std::copy_n(static_cast<const char*>(from), count, memory->bytes.begin() + memory->at);
        memory->at += size_t(count);
        return count;
    };
    // This encoder notes in the file how many samples it has padded, so a loop plays without a seam.
    SF_INFO info{0, Audio::RATE, 2, SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, 0, 0};
    SNDFILE* file = sf_open_virtual(&io, SFM_WRITE, &info, &memory);
    // Without a handle, the library tells the error of the last failed opening.
    if (!file)
        throw std::runtime_error(std::string("MP3: ") + sf_strerror(nullptr));
    int mode = SF_BITRATE_MODE_VARIABLE;
    double small = 0.5;
    // Both settings must be made before the first samples are written.
    sf_command(file, SFC_SET_BITRATE_MODE, &mode, sizeof mode);
    sf_command(file, SFC_SET_COMPRESSION_LEVEL, &small, sizeof small);
    std::vector<float> both(audio.left.size() * 2);
    for (size_t i = 0; i < audio.left.size(); ++i) {
        both[2 * i] = audio.left[i];
        both[2 * i + 1] = audio.right[i];
    }
    // Counts frames, each a pair of left and right, not single samples.
    sf_writef_float(file, both.data(), sf_count_t(audio.left.size()));
    // Closing writes out what the encoder still holds, so the bytes are complete only after it.
    sf_close(file);
    return std::move(memory.bytes);
}
