// A sound file that holds nothing but silence.
#pragma once

#include "platform/basics/Bytes.h"

inline Bytes silentWav(double seconds = 1) {
    constexpr uint32_t RATE = 8000;
    const auto samples = static_cast<uint32_t>(seconds * RATE);
    Bytes bytes;
    // Least significant byte first, as RIFF wants it.
    auto number = [&](uint32_t value, int size) {
        for (int index = 0; index < size; ++index)
            bytes.push_back(static_cast<uint8_t>(value >> (8 * index)));
    };
    auto text = [&](std::string_view letters) { bytes.insert(bytes.end(), letters.begin(), letters.end()); };
    // 36 is the rest of the header after this number. One second has 8000 samples of a byte each,
    // so the file has 8044 bytes.
    text("RIFF"), number(36 + samples, 4), text("WAVEfmt "), number(16, 4);
    number(1, 2), number(1, 2), number(RATE, 4), number(RATE, 4), number(1, 2), number(8, 2);
    // Samples of 8 bits are unsigned, so silence is 128.
    text("data"), number(samples, 4), bytes.resize(bytes.size() + samples, 128);
    return bytes;
}
