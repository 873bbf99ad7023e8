// Sounds and music, with a loudspeaker or without one.
//     auto playback = sound->play(clock);
//     _listener = playback->on(Playback::COMPLETE, [this] { playNext(); });
#pragma once

#include "platform/basics/Bytes.h"
#include "platform/basics/Event.h"
#include "platform/motion/Clock.h"

#include <memory>
#include <string_view>

class Playback;

class Sound : public std::enable_shared_from_this<Sound> {
public:
    // MP3, OGG or WAV. None where the bytes are broken, with one line in the log naming `name`.
    static std::shared_ptr<Sound> fromBytes(ByteView bytes, std::string_view name);
    // The same on any thread, once the loudspeaker was opened on the main one. `problem` says what is broken.
    static std::shared_ptr<Sound> decode(ByteView bytes, std::string& problem);
    static bool openLoudspeaker(); // only the first call does anything
    ~Sound();

    double length() const { return _length; } // seconds

    // Starts from the beginning and plays `loops` more times after the first. Many short sounds play at once,
    // but only one long one, such as music: the next takes its place.
    std::shared_ptr<Playback> play(Clock& clock, int loops = 0, float volume = 1);

private:
    friend class Playback;
    Sound() = default;

    struct Data;
    std::unique_ptr<Data> _data;
    double _length = 0;
};

// One play of a sound. Its time is that of the clock it plays on, so that it also ends where nothing can be
// heard; taken off its clock it falls silent.
class Playback : public EventDispatcher, public Animated {
public:
    static constexpr Event<> COMPLETE{"soundComplete"}; // played to its end; never told after a stop

    ~Playback() override;

    double position() const { return _position; } // seconds it has played, all rounds together
    bool playing() const { return _playing; }
    float volume() const { return _volume; }
    void setVolume(float volume); // 0 is silent, 1 as loud as recorded and the loudest
    void stop();

    bool advance(double seconds) override;
    void left(Clock& clock, bool finished) override;

private:
    friend class Sound;
    Playback(std::shared_ptr<Sound> sound, int loops, float volume);
    bool heard() const;

    std::shared_ptr<Sound> _sound;
    double _position = 0, _end;
    float _volume;
    bool _playing = true;
    int _channel;         // the mixer's; none while every one is busy
    unsigned _ticket = 0; // tells whether the channel still plays for this one
};
