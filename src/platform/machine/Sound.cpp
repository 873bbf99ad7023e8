#include "platform/machine/Sound.h"

#include "platform/basics/Report.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <mutex>
#include <span>

namespace {

constexpr int CHANNELS = 64; // short sounds that can be heard at once
constexpr int MUSIC = CHANNELS;
constexpr int NONE = -1;
constexpr double LONG = 20; // seconds; what lasts longer is decoded while it plays

// For each channel, the last play that got it.
std::array<unsigned, CHANNELS + 1> tickets;

// The mixer cuts off what is too loud, and that cracks. So it adds up at half the volume, and the peaks of
// many bombs are bent into what the loudspeaker can do.
constexpr int HEADROOM = 2;

float withoutPeaks(float sample) {
    constexpr float UNTOUCHED = 24000, REST = 32767 - UNTOUCHED;
    const float over = std::abs(sample) - UNTOUCHED;
    return over <= 0 ? sample : std::copysign(UNTOUCHED + REST * std::tanh(over / REST), sample);
}

// Where a tone is cut off or gets another volume, the wave breaks, and that clicks. So the step is added to
// what follows there, and fades within a few milliseconds. Two buffers are asked for, because one may be
// under way already.
std::atomic<int> buffersToMend;

void finishMix(void* /*unused*/, Uint8* bytes, int size) {
    constexpr float FADE = 0.995f;              // from one sample to the next
    static std::array<float, 8> last{}, step{}; // of each loudspeaker
    static const size_t loudspeakers = [] {
        int count = 2;
        Mix_QuerySpec(nullptr, nullptr, &count);
        return std::min<size_t>(count, last.size());
    }();
    const std::span samples(reinterpret_cast<Sint16*>(bytes), size / sizeof(Sint16));
    if (buffersToMend > 0) {
        --buffersToMend;
        for (size_t i = 0; i < loudspeakers; ++i)
            step[i] = last[i] - static_cast<float>(samples[i] * HEADROOM);
    }
    for (size_t i = 0; i < samples.size(); ++i) {
        float &before = last[i % loudspeakers], &rest = step[i % loudspeakers];
        before = static_cast<float>(samples[i] * HEADROOM) + rest;
        samples[i] = static_cast<Sint16>(withoutPeaks(before));
        rest = std::abs(rest) < 1 ? 0 : rest * FADE;
    }
}

int mixerVolume(float volume) {
    return static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME / HEADROOM));
}

void setChannelVolume(int channel, float volume) {
    buffersToMend = 2;
    if (channel == MUSIC)
        Mix_VolumeMusic(mixerVolume(volume));
    else
        Mix_Volume(channel, mixerVolume(volume));
}

}

struct Sound::Data {
    Bytes packed; // of a long sound
    Mix_Music* music = nullptr;
    Mix_Chunk* chunk = nullptr;

    ~Data() {
        if (music)
            Mix_FreeMusic(music);
        if (chunk)
            Mix_FreeChunk(chunk);
    }
};

// Without a sound card everything plays into the void, so that decoding works all the same.
bool Sound::openLoudspeaker() {
    static const bool open = [] {
        auto tryToOpen = [] { return Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024) == 0; };
        bool opened = tryToOpen();
        if (!opened) {
            report(std::string("No sound: ") + SDL_GetError());
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
            SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
            opened = tryToOpen();
        }
        if (opened) {
            Mix_AllocateChannels(CHANNELS);
            Mix_SetPostMix(finishMix, nullptr);
        }
        return opened;
    }();
    return open;
}

std::shared_ptr<Sound> Sound::fromBytes(ByteView bytes, std::string_view name) {
    std::string problem;
    const auto sound = decode(bytes, problem);
    if (!sound)
        report(std::string(name) + ": " + problem);
    return sound;
}

std::shared_ptr<Sound> Sound::decode(ByteView bytes, std::string& problem) {
    // The mixer sets its decoders up when they are first needed, without a lock of its own.
    static std::mutex decoders;
    const std::lock_guard lock(decoders);
    std::shared_ptr<Sound> sound(new Sound);
    sound->_data = std::make_unique<Data>();
    Data& data = *sound->_data;
    data.packed = bytes.copy();
    auto reader = [&] {
        return SDL_RWFromConstMem(data.packed.data(), static_cast<int>(data.packed.size()));
    };

    if (openLoudspeaker() && !data.packed.empty())
        data.music = Mix_LoadMUS_RW(reader(), 1);
    if (data.music)
        sound->_length = Mix_MusicDuration(data.music);
    if (sound->_length > 0 && sound->_length < LONG) {
        Mix_FreeMusic(std::exchange(data.music, nullptr));
        data.chunk = Mix_LoadWAV_RW(reader(), 1);
        data.packed = {};
    }
    if (sound->_length > 0 && (data.music || data.chunk))
        return sound;
    problem = std::string("expected a sound (MP3, OGG or WAV): ") + Mix_GetError();
    return nullptr;
}

Sound::~Sound() = default;

std::shared_ptr<Playback> Sound::play(Clock& clock, int loops, float volume) {
    std::shared_ptr<Playback> playback(new Playback(shared_from_this(), std::max(loops, 0), volume));
    clock.add(playback);
    return playback;
}

Playback::Playback(std::shared_ptr<Sound> sound, int loops, float volume)
    : _sound(std::move(sound)),
      _end(_sound->_length * (loops + 1.0)),
      _volume(volume) {
    Sound::Data& data = *_sound->_data;
    _channel = data.music ? MUSIC : Mix_GroupAvailable(-1);
    if (_channel == NONE)
        return;
    _ticket = ++tickets[_channel];
    setChannelVolume(_channel, volume);
    if (data.music)
        Mix_PlayMusic(data.music, loops + 1);
    else
        Mix_PlayChannel(_channel, data.chunk, loops);
}

Playback::~Playback() {
    stop();
}

bool Playback::heard() const {
    return _playing && _channel != NONE && tickets[_channel] == _ticket;
}

void Playback::setVolume(float volume) {
    _volume = volume;
    if (heard())
        setChannelVolume(_channel, volume);
}

void Playback::stop() {
    if (heard()) {
        buffersToMend = 2;
        _channel == MUSIC ? Mix_HaltMusic() : Mix_HaltChannel(_channel);
    }
    _playing = false;
}

bool Playback::advance(double seconds) {
    _position = std::min(_position + seconds, _end);
    return _playing && _position < _end;
}

void Playback::left(Clock&, bool finished) {
    if (!finished)
        stop();
    // The loudspeaker is a moment behind the clock: the last tone may fade by itself.
    if (std::exchange(_playing, false))
        dispatch(COMPLETE);
}
