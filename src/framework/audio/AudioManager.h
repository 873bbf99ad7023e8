// Plays every sound and all music by name, from the packs that were added as its sources. What plays stands
// in named channels: a channel holds so many sounds, and a new one cuts off the oldest. The current music is
// remembered, so that it starts again when music is switched on, when the game comes back to the front, or
// when its pack is there.
#pragma once

#include "core/BaseManager.h"
#include "core/Lock.h"
#include "platform/motion/Clock.h"

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class AssetSource;
class Playback;

class AudioManager : public BaseManager {
public:
    static constexpr const char* LOG = "framework.audio.manager";
    static constexpr const char* MUSIC_CHANNEL = "musicChannel"; // holds one at a time
    static constexpr const char* SOUND_CHANNEL = "defaultSoundChannel";

    static constexpr Event<> AUDIO_ON_CHANGE{"audioOnChange"}, MUSIC_ON_CHANGE{"musicOnChange"},
        SOUND_ON_CHANGE{"soundOnChange"};
    static constexpr Event<> AUDIO_VOLUME_CHANGE{"audioVolumeChange"},
        MUSIC_VOLUME_CHANGE{"musicVolumeChange"}, SOUND_VOLUME_CHANGE{"soundVolumeChange"};
    // With the sound's name. One that is cut off by the next is not told as stopped.
    static constexpr Event<std::string> MUSIC_PLAY{"musicPlay"}, SOUND_PLAY{"soundPlay"},
        MUSIC_STOP{"musicStop"}, SOUND_STOP{"soundStop"};
    static constexpr Event<> STOP_ALL{"stopAll"};

    static constexpr double DEFAULT_FADE = -1;

    void initialize(SystemManager& systemManager) override;
    void dispose() override;

    // A pack gives its sounds for as long as anybody holds this; then they stop.
    [[nodiscard]] Hold holdSounds(std::shared_ptr<AssetSource> pack);

    // False when nothing plays: the sound is unknown, switched off, or has only just begun elsewhere.
    // `onComplete` is called when it has played to its end, not when it is stopped. Fades are in seconds.
    bool playMusic(const std::string& name, bool isLoop = false, std::function<void()> onComplete = nullptr,
                   double fadeIn = DEFAULT_FADE);
    bool playSound(const std::string& name, const std::string& channel = SOUND_CHANNEL,
                   std::function<void()> onComplete = nullptr, double fadeIn = DEFAULT_FADE);
    // The same, but where the channel is full it waits until one has played to its end.
    bool playOrEnqueueMusic(const std::string& name, bool isLoop = true,
                            std::function<void()> onComplete = nullptr);
    bool playOrEnqueueSound(const std::string& name, const std::string& channel = SOUND_CHANNEL,
                            std::function<void()> onComplete = nullptr);

    // Without a name, all music or all sounds.
    void stopMusic(std::string_view name = {}, double fadeOut = DEFAULT_FADE);
    void stopSound(std::string_view name = {}, double fadeOut = DEFAULT_FADE);
    // True when anything played there.
    bool stopChannel(std::string_view channel, bool isAllExceptThis = false);
    void stopAll();

    // A channel holds one sound unless told. With 0, its sounds play and can't be stopped.
    void setChannelLimit(const std::string& channel, int limit);

    bool isAudioOn() const { return _isAudioOn && _isEnabled; } // never while in the background
    bool isMusicOn() const { return _isMusicOn; }
    bool isSoundOn() const { return _isSoundOn; }
    double audioVolume() const { return _audioVolume; }
    double musicVolume() const { return _musicVolume; }
    double soundVolume() const { return _soundVolume; }
    void setAudioOn(bool isOn) { set(_isAudioOn, isOn, "isAudioOn", AUDIO_ON_CHANGE); }
    void setMusicOn(bool isOn) { set(_isMusicOn, isOn, "isMusicOn", MUSIC_ON_CHANGE); }
    void setSoundOn(bool isOn) { set(_isSoundOn, isOn, "isSoundOn", SOUND_ON_CHANGE); }
    void setAudioVolume(double volume) { set(_audioVolume, volume, "audioVolume", AUDIO_VOLUME_CHANGE); }
    void setMusicVolume(double volume) { set(_musicVolume, volume, "musicVolume", MUSIC_VOLUME_CHANGE); }
    void setSoundVolume(double volume) { set(_soundVolume, volume, "soundVolume", SOUND_VOLUME_CHANGE); }

    std::string currentMusicName() const { return _music ? _music->name : ""; }

    double defaultFadeInTimeSec = 0.5; // also of a whole channel that is stopped
    double defaultFadeOutTimeSec = 0.5;
    double delayBeforePlayingSameSoundMs = 50;
    bool isDisableOnStageDeactivate = true; // silent while the game is in the background

private:
    // What was asked for.
    struct Play {
        std::string name, channel;
        int loops = 0;
        std::function<void()> onComplete;
        double fadeIn = DEFAULT_FADE;
    };
    struct Item {
        Play play;
        const AssetSource* source;
        double begun; // as heardTime
        std::shared_ptr<Playback> playback;
        Listener completeListener;
        std::shared_ptr<Animated> fade;
        bool isFadingOut = false;
    };
    struct Channel {
        int limit = 1;
        std::vector<std::shared_ptr<Item>> items; // the oldest first
        std::deque<Play> waiting;

        bool isFull() const { return static_cast<int>(items.size()) >= limit; }
    };
    struct Source {
        std::shared_ptr<AssetSource> pack;
        Listener postLoadListener;
        std::unique_ptr<Lock> lock;
    };

    void removeSource(const AssetSource* pack);
    bool start(const Play& play);
    bool enqueue(const Play& play);
    bool hasJustBegun(const std::string& name) const;
    double heardTime() const;
    void completed(const std::shared_ptr<Item>& item);
    void stop(const std::shared_ptr<Item>& item, double fadeOut);
    void end(const std::shared_ptr<Item>& item);
    void silence(Item& item);
    void fadeIn(const std::shared_ptr<Item>& item, double seconds);
    void fadeOut(const std::shared_ptr<Item>& item, double seconds);
    void refresh();
    void refreshMusic();
    void setEnabled(bool isEnabled);
    bool isOn(std::string_view channel) const;
    double currentVolume(std::string_view channel) const;
    std::vector<std::shared_ptr<Item>> playing() const;
    template <class Value> void set(Value& place, Value value, const char* key, Event<> event);

    bool _isAudioOn = true, _isMusicOn = true, _isSoundOn = true, _isEnabled = true;
    double _audioVolume = 1, _musicVolume = 1, _soundVolume = 1;
    std::optional<Play> _music; // the current one, heard or not
    std::vector<Source> _sources;
    std::map<std::string, Channel, std::less<>> _channels;
    Listener _activateListener, _deactivateListener, _frameListener;
    double _frameStart = 0;
};
