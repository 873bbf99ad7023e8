#include "Instruments.h"

#include "Synth.h"

#include <algorithm>
#include <cmath>
#include <complex>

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
        if (frequency > RATE * 0.4)
            continue;
        // A damped sine: each sample turns a complex number a little further and shrinks it.
        std::complex<double> turn =
            std::polar(std::exp(-1 / (RATE * partial.decay)), 2 * M_PI * frequency / RATE);
        std::complex<double> now = partial.loudness;
        size_t end = std::min(sound.size(), size_t(RATE * partial.decay * -std::log(SILENCE)));
        for (size_t i = 0; i < end; ++i) {
            sound[i] += static_cast<float>(now.imag());
            now *= turn;
        }
    }
    size_t rise = size_t(RATE * attack), fall = std::min<size_t>(sound.size(), 400);
    for (size_t i = 0; i < std::min(rise, sound.size()); ++i)
        sound[i] *= static_cast<float>(i) / static_cast<float>(rise);
    for (size_t i = 0; i < fall; ++i)
        sound[sound.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(fall);
    return sound;
}

// A string lacks the overtones that have a knot where it is plucked, and the high ones die first.
static std::vector<float> pluck(const Note& note, double ring, double soft) {
    constexpr double PLACE = 0.29, STIFFNESS = 0.00012;
    std::vector<Partial> partials;
    for (int n = 1; n <= 14; ++n)
        partials.push_back({n * std::sqrt(1 + STIFFNESS * n * n),
                            0.9 * std::sin(n * M_PI * PLACE) / std::pow(n, soft),
                            ring / (1 + 0.4 * (n - 1))});
    partials.push_back({1.0012, 0.25, ring}); // a neighbouring string hums along
    return strike(note, partials, 0.002);
}

// Noise through a band-pass filter, whose pitch glides from the note's first to its last.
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

// A skin gives way when it is hit, so its tones begin too high; a little of the stick is heard, too.
static std::vector<float> drum(const Note& note, std::mt19937& dice) {
    std::vector<float> sound = noise({.from = 900, .to = 500}, 0.5, 0.9, 0.001, 0.012, dice);
    double phase = 0;
    for (size_t i = 0; i < sound.size(); ++i) {
        double time = i / RATE;
        phase += 2 * M_PI * note.from / 4 * (1 + 0.9 * std::exp(-time / 0.018)) / RATE;
        double skin = 0.8 * std::sin(phase) * std::exp(-time / 0.1) +
                      0.55 * std::sin(1.59 * phase) * std::exp(-time / 0.07) +
                      0.4 * std::sin(2.3 * phase) * std::exp(-time / 0.045) +
                      0.25 * std::sin(3.6 * phase) * std::exp(-time / 0.025);
        sound[i] = static_cast<float>((skin * std::min(time / 0.001, 1.) + 0.35 * sound[i]) *
                                      std::min(1., (0.5 - time) * 20));
    }
    return sound;
}

// Breath that becomes a tone: its overtones come a little later than the tone itself.
static std::vector<float> blow(const Note& note, const std::vector<double>& overtones, double breath,
                               double attack, std::mt19937& dice) {
    constexpr double RELEASE = 0.09;
    double length = note.length + RELEASE;
    std::vector<float> sound = noise(note, length, 0.6, 0.03, 10, dice);
    double phase = 0;
    for (size_t i = 0; i < sound.size(); ++i) {
        double time = i / RATE, way = std::min(time / note.length, 1.);
        double frequency = note.from * std::pow(note.to / note.from, way);
        double vibrato = 0.0035 * std::sin(time * 32) * std::clamp((time - 0.25) * 3, 0., 1.);
        phase += 2 * M_PI * frequency * (1 + vibrato) / RATE;
        double full = std::min(time / attack, 1.) * std::clamp((length - time) / RELEASE, 0., 1.);
        double swell = 0.85 + 0.15 * std::sin(M_PI * std::min(way, 1.));
        double tone = 0, before = 0, now = std::sin(phase), bright = 1;
        for (size_t n = 0; n < overtones.size() && frequency * (n + 1) < RATE * 0.4; ++n) {
            tone += overtones[n] * now * bright;
            bright *= 0.6 + 0.4 * full;
            double next = 2 * std::cos(phase) * now - before; // the sine of the next multiple
            before = now;
            now = next;
        }
        sound[i] = static_cast<float>(full * swell * (0.6 * tone + breath * sound[i]));
    }
    return sound;
}

std::vector<float> sound(const Note& note, std::mt19937& dice) {
    double high = std::pow(523.25 / note.from, 0.6); // low tones ring longer
    switch (note.instrument) {
    case Instrument::BELL: // two teeth of a music box, not quite alike
        return strike(note, {{1, 0.45, 0.36 * high},
                             {1.0016, 0.35, 0.42 * high},
                             {2, 0.2, 0.26 * high},
                             {3.01, 0.11, 0.16 * high},
                             {6.27, 0.17, 0.05},
                             {11.2, 0.06, 0.014}});
    case Instrument::CELESTA:
        return strike(note,
                      {{1, 0.6, 0.5 * high},
                       {0.9991, 0.3, 0.55 * high},
                       {2, 0.1, 0.2 * high},
                       {4.02, 0.14, 0.06 * high},
                       {7.9, 0.05, 0.015}},
                      0.002);
    case Instrument::HARP:
        return pluck(note, 0.36 * high, 1.35);
    case Instrument::PIZZICATO:
        return pluck(note, 0.13 * high, 1.1);
    case Instrument::XYLOPHONE:
        return strike(note, {{1, 0.9, 0.09 * high}, {3, 0.3, 0.04 * high}, {6.1, 0.16, 0.012}}, 0.0006);
    case Instrument::WOOD:
        return strike(note, {{1, 0.9, 0.035}, {2.57, 0.45, 0.018}, {4.95, 0.25, 0.007}}, 0.0006);
    case Instrument::DRUM:
        return drum(note, dice);
    case Instrument::SHAKER:
        return noise({.from = 3600, .to = 4400}, 0.14, 0.55, 0.008, 0.026, dice);
    case Instrument::AIR:
        return noise(note, note.length * 1.25, 0.35, note.length * 0.35, note.length * 0.3, dice);
    case Instrument::FLUTE:
        return blow(note, {1, 0.2, 0.07, 0.02}, 0.05, 0.05, dice);
    case Instrument::CLARINET:
        return blow(note, {1, 0.05, 0.42, 0.06, 0.2, 0.05, 0.09, 0.03, 0.04}, 0.02, 0.035, dice);
    }
    return {};
}
