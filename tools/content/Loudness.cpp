/*
 * Measures loudness as the mean power of the samples, in decibels. Both channels pass through the
 * same two filters, then a sum of their squares slides along the sound and its highest value
 * counts.
 */
#include "Loudness.h"

#include <algorithm>
#include <array>
#include <cmath>

// An ear hears high tones better than low ones: two filters of the second order (ITU-R BS.1770).
static std::vector<double> asHeard(const std::vector<float>& samples) {
    struct Filter {
        std::array<double, 3> in;
        std::array<double, 2> back;
    };
    const double head = std::tan(M_PI * 1681.97 / Audio::RATE), q = 0.70718, gain = std::pow(10, 4 / 20.);
    const double part = std::pow(gain, 0.49967), all = 1 + head / q + head * head;
    const double low = std::tan(M_PI * 38.1355 / Audio::RATE), lowQ = 0.50033,
                 lowAll = 1 + low / lowQ + low * low;
    const Filter filters[] = {
        {{(gain + part * head / q + head * head) / all, 2 * (head * head - gain) / all,
          (gain - part * head / q + head * head) / all},
         {2 * (head * head - 1) / all, (1 - head / q + head * head) / all}},
        {{1, -2, 1}, {2 * (low * low - 1) / lowAll, (1 - low / lowQ + low * low) / lowAll}},
    };
    std::vector<double> heard(samples.begin(), samples.end());
    for (const Filter& filter : filters) {
        // These two carry what earlier samples leave for later ones, so the samples must be taken
        // in order. The second filter works on what the first has left in heard.
        double first = 0, second = 0;
        for (double& sample : heard) {
            double out = filter.in[0] * sample + first;
            first = filter.in[1] * sample - filter.back[0] * out + second;
            second = filter.in[2] * sample - filter.back[1] * out;
            sample = out;
        }
    }
    return heard;
}

double loudness(const Audio& audio, bool loop) {
    std::vector<double> left = asHeard(audio.left), right = asHeard(audio.right);
    // A loop's window is its whole length, so nothing is ever taken out of the sum. A sound
    // shorter than 0.4 seconds is still divided by the full window, as if silence followed.
    size_t moment = loop ? left.size() : size_t(Audio::RATE * 0.4);
    double now = 0, loudest = 0;
    for (size_t i = 0; i < left.size(); ++i) {
        now += left[i] * left[i] + right[i] * right[i];
        if (i >= moment)
            now -= left[i - moment] * left[i - moment] + right[i - moment] * right[i - moment];
        loudest = std::max(loudest, now);
    }
    // The tiny addend keeps the logarithm finite: silence gives about -120.7.
    return -0.691 + 10 * std::log10(loudest / static_cast<double>(moment) + 1e-12);
}
