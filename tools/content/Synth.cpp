#include "Synth.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <random>
#include <sndfile.h>

static constexpr double RATE = Audio::RATE;
static constexpr double SILENCE = 0.001; // of a note's own loudness

struct Partial {
    double ratio, loudness, decay; // decay in seconds to a third
};

// A struck or plucked thing: tones that each die away in their own time.
static std::vector<float> strike(const Note& note, const std::vector<Partial>& partials,
                                 double attack = 0.001) {
    double longest = 0;
    for (const Partial& partial : partials)
        longest = std::max(longest, partial.decay);
    std::vector<float> sound(size_t(RATE * longest * -std::log(SILENCE)));
    for (const Partial& partial : partials) {
        double frequency = note.from * partial.ratio;
        if (frequency > RATE * 0.45)
            continue;
        // One turn and a little loss for each sample.
        std::complex<double> turn =
            std::polar(std::exp(-1 / (RATE * partial.decay)), 2 * M_PI * frequency / RATE);
        std::complex<double> now = partial.loudness;
        for (float& sample : sound) {
            sample += static_cast<float>(now.imag());
            now *= turn;
        }
    }
    size_t rise = size_t(RATE * attack);
    for (size_t i = 0; i < std::min(rise, sound.size()); ++i)
        sound[i] *= static_cast<float>(i) / static_cast<float>(rise);
    return sound;
}

// Noise through a window round a pitch, which may wander.
static std::vector<float> noise(const Note& note, double length, double narrow, double attack, double decay,
                                std::mt19937& dice) {
    std::vector<float> sound(size_t(RATE * length));
    std::uniform_real_distribution<double> toss(-1, 1);
    double low = 0, band = 0;
    for (size_t i = 0; i < sound.size(); ++i) {
        double time = i / RATE, way = time / length;
        double frequency = note.from * std::pow(note.to / note.from, way);
        double f = 2 * std::sin(M_PI * std::min(frequency / RATE, 0.16));
        double high = toss(dice) - low - narrow * band;
        band += f * high;
        low += f * band;
        double shape = std::min(time / attack, 1.) * std::exp(-std::max(0., time - attack) / decay);
        sound[i] = static_cast<float>(band * shape * std::min(1., (1 - way) * 20));
    }
    return sound;
}

static std::vector<float> drum(const Note& note) {
    std::vector<float> sound(size_t(RATE * 0.9));
    double phase = 0;
    for (size_t i = 0; i < sound.size(); ++i) {
        double time = i / RATE;
        phase += 2 * M_PI * note.from / 4 * (1 + 1.6 * std::exp(-time / 0.025)) / RATE;
        sound[i] = static_cast<float>(std::sin(phase) * std::exp(-time / 0.14));
    }
    return sound;
}

static std::vector<float> flute(const Note& note, std::mt19937& dice) {
    constexpr double RELEASE = 0.12;
    double length = note.length + RELEASE;
    std::vector<float> sound = noise(note, length, 0.6, 0.04, 10, dice);
    double phase = 0;
    for (size_t i = 0; i < sound.size(); ++i) {
        double time = i / RATE, way = std::min(time / note.length, 1.);
        double frequency = note.from * std::pow(note.to / note.from, way);
        phase += 2 * M_PI * frequency * (1 + 0.005 * std::sin(time * 33) * std::min(time * 3, 1.)) / RATE;
        double shape = std::min(time / 0.05, 1.) * std::clamp((length - time) / RELEASE, 0., 1.);
        double tone = std::sin(phase) + 0.18 * std::sin(2 * phase) + 0.06 * std::sin(3 * phase);
        sound[i] = static_cast<float>(shape * (0.7 * tone + 0.04 * sound[i]));
    }
    return sound;
}

static std::vector<float> sound(const Note& note, std::mt19937& dice) {
    double high = std::pow(523.25 / note.from, 0.6); // low tones ring longer
    switch (note.instrument) {
    case Instrument::BELL:
        return strike(note, {{1, 0.75, 0.42 * high},
                             {2, 0.22, 0.3 * high},
                             {3.01, 0.09, 0.18 * high},
                             {6.27, 0.14, 0.045},
                             {11.2, 0.05, 0.012}});
    case Instrument::HARP:
        return strike(note,
                      {{1, 0.8, 0.38 * high},
                       {2, 0.36, 0.26 * high},
                       {3, 0.17, 0.18 * high},
                       {4, 0.1, 0.12 * high},
                       {5, 0.05, 0.08 * high},
                       {7, 0.03, 0.04 * high}},
                      0.003);
    case Instrument::WOOD:
        return strike(note, {{1, 0.9, 0.035}, {2.57, 0.45, 0.018}, {4.95, 0.25, 0.007}}, 0.0004);
    case Instrument::DRUM:
        return drum(note);
    case Instrument::SHAKER:
        return noise({.from = 5200, .to = 6400}, 0.14, 0.7, 0.006, 0.028, dice);
    case Instrument::AIR:
        return noise(note, note.length * 1.25, 0.35, note.length * 0.35, note.length * 0.3, dice);
    case Instrument::FLUTE:
        return flute(note, dice);
    }
    return {};
}

// The walls: four echoes of different length that fade and dull, then two that smear them.
class Room {
public:
    explicit Room(int spread) {
        for (int length : {1116, 1188, 1277, 1356})
            _echoes.push_back({std::vector<float>(length + spread)});
        for (int length : {556, 225})
            _smears.push_back({std::vector<float>(length + spread)});
    }
    float answer(float dry) {
        float wet = 0;
        for (Line& echo : _echoes) {
            float& old = echo.next();
            wet += old;
            echo.dull = old * 0.7f + echo.dull * 0.3f;
            old = dry * 0.25f + echo.dull * 0.74f;
        }
        for (Line& smear : _smears) {
            float& old = smear.next();
            float out = old - wet * 0.5f;
            old = wet + old * 0.5f;
            wet = out;
        }
        return wet;
    }

private:
    struct Line {
        std::vector<float> samples;
        size_t at = 0;
        float dull = 0;
        float& next() { return samples[at = (at + 1) % samples.size()]; }
    };
    std::vector<Line> _echoes, _smears;
};

static void addRoom(std::vector<float>& samples, int spread, bool loop) {
    Room room(spread);
    if (loop) // it still hears the end of the round before
        for (float sample : samples)
            room.answer(sample);
    for (float& sample : samples)
        sample += 0.22f * room.answer(sample);
}

// Cuts off what can't be heard any more, softly.
static void trim(Audio& audio, float peak) {
    size_t end = audio.left.size();
    while (end > RATE / 20 &&
           std::max(std::abs(audio.left[end - 1]), std::abs(audio.right[end - 1])) < peak * 0.004f)
        --end;
    audio.left.resize(end);
    audio.right.resize(end);
    size_t fade = std::min<size_t>(end, RATE / 50);
    for (size_t i = 0; i < fade; ++i) {
        audio.left[end - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
        audio.right[end - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
    }
}

Audio play(const Score& score) {
    size_t length = size_t(std::lround(score.length * RATE));
    size_t all = score.loop ? length : length + size_t(RATE * 5);
    Audio audio{std::vector<float>(all), std::vector<float>(all)};
    std::mt19937 dice(7);
    for (const Note& note : score.notes) {
        std::vector<float> one = sound(note, dice);
        float left = static_cast<float>(note.loudness * std::sqrt((1 - note.side) / 2));
        float right = static_cast<float>(note.loudness * std::sqrt((1 + note.side) / 2));
        size_t at = size_t(note.start * RATE);
        for (size_t i = 0; i < one.size(); ++i, ++at) {
            if (at >= all && !score.loop)
                break;
            audio.left[at % all] +=
                left * one[i]; // what rings on after a loop's end is heard at its beginning
            audio.right[at % all] += right * one[i];
        }
    }
    addRoom(audio.left, 0, score.loop);
    addRoom(audio.right, 23, score.loop);

    float peak = 1e-6f;
    for (const auto* side : {&audio.left, &audio.right})
        for (float sample : *side)
            peak = std::max(peak, std::abs(sample));
    if (!score.loop)
        trim(audio, peak);
    for (auto* side : {&audio.left, &audio.right})
        for (float& sample : *side)
            sample *= static_cast<float>(score.volume) / peak;
    return audio;
}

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
        memory->bytes.resize(std::max(memory->bytes.size(), memory->at + size_t(count)));
        std::copy_n(static_cast<const char*>(from), count, memory->bytes.begin() + memory->at);
        memory->at += size_t(count);
        return count;
    };
    // MP3, for its frames say how many samples to leave out, and a loop has no seam.
    SF_INFO info{0, Audio::RATE, 2, SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, 0, 0};
    SNDFILE* file = sf_open_virtual(&io, SFM_WRITE, &info, &memory);
    if (!file)
        throw std::runtime_error(std::string("MP3: ") + sf_strerror(nullptr));
    int mode = SF_BITRATE_MODE_VARIABLE;
    double small = 0.5;
    sf_command(file, SFC_SET_BITRATE_MODE, &mode, sizeof mode);
    sf_command(file, SFC_SET_COMPRESSION_LEVEL, &small, sizeof small);
    std::vector<float> both(audio.left.size() * 2);
    for (size_t i = 0; i < audio.left.size(); ++i) {
        both[2 * i] = audio.left[i];
        both[2 * i + 1] = audio.right[i];
    }
    sf_writef_float(file, both.data(), sf_count_t(audio.left.size()));
    sf_close(file);
    return std::move(memory.bytes);
}
