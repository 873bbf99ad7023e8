/*
 * Plays music and sounds from the packs that are held, sorted into channels that each have a
 * limit. A play request goes to start, which finds the sound and makes an item that stays in its
 * channel until it completes, is stopped or has to make room. Requests that may wait go into the
 * channel's queue, and completed takes the next one from there. The music last asked for is
 * remembered apart from the items, so that it can begin again when audio is switched on or a pack
 * has loaded. Volumes and switches are read from the preferences first and pass through refresh
 * when they change.
 */
#include "framework/audio/AudioManager.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/Preferences.h"
#include "platform/display/Stage.h"
#include "platform/machine/Sound.h"
#include "platform/motion/Tween.h"
#include "resource/AssetSource.h"

#include <nlohmann/json.hpp>
#include <ranges>

namespace {

constexpr int FOR_EVER = 10000;

bool isMusic(std::string_view channel) {
    return channel == AudioManager::MUSIC_CHANNEL;
}

}

void AudioManager::initialize(SystemManager& systemManager) {
    BaseManager::initialize(systemManager);
    _isAudioOn = Preferences::getSetting("isAudioOn", true);
    _isMusicOn = Preferences::getSetting("isMusicOn", true);
    _isSoundOn = Preferences::getSetting("isSoundOn", true);
    _audioVolume = Preferences::getSetting("audioVolume", 1.0);
    _musicVolume = Preferences::getSetting("musicVolume", 1.0);
    _soundVolume = Preferences::getSetting("soundVolume", 1.0);
    if (Stage* stage = systemManager.stage()) {
        _activateListener = stage->on(Stage::ACTIVATED, [this] { setEnabled(true); });
        _deactivateListener = stage->on(Stage::DEACTIVATED, [this] { setEnabled(false); });
        _frameListener =
            stage->on(Stage::FRAME, [this] { _frameStart = this->systemManager()->clock().now(); });
    }
}

void AudioManager::dispose() {
    _activateListener.stop();
    _deactivateListener.stop();
    _frameListener.stop();
    _music.reset();
    // Silenced without stop events, since nothing should react while the manager ends.
    for (auto& item : playing())
        silence(*item);
    _channels.clear();
    _sources.clear();
    BaseManager::dispose();
}

Hold AudioManager::holdSounds(std::shared_ptr<AssetSource> pack) {
    // One entry per pack, however often it is held; the end of the last hold removes it. New packs
    // go to the end, and start takes the first that has the name, so a pack held earlier wins.
    auto source = std::ranges::find(_sources, pack, &Source::pack);
    if (source == _sources.end())
        source = _sources.insert(source,
                                 {pack, pack->on(AssetSource::POST_LOAD_COMPLETE, [this] { refreshMusic(); }),
                                  std::make_unique<Lock>([this, pack = pack.get()](bool isHeld) {
                                      if (!isHeld)
                                          removeSource(pack);
                                  })});
    return source->lock->hold("sounds");
}

void AudioManager::removeSource(const AssetSource* pack) {
    // Ended without a fade, because the pack is about to be let go.
    for (auto& item : playing())
        if (item->source == pack)
            stop(item, 0);
    std::erase_if(_sources, [&](const Source& source) { return source.pack.get() == pack; });
}

bool AudioManager::playMusic(const std::string& name, bool isLoop, std::function<void()> onComplete,
                             double fadeIn) {
    return start({name, MUSIC_CHANNEL, isLoop ? FOR_EVER : 0, std::move(onComplete), fadeIn});
}

bool AudioManager::playSound(const std::string& name, const std::string& channel,
                             std::function<void()> onComplete, double fadeIn) {
    return start({name, channel.empty() ? SOUND_CHANNEL : channel, 0, std::move(onComplete), fadeIn});
}

bool AudioManager::playOrEnqueueMusic(const std::string& name, bool isLoop,
                                      std::function<void()> onComplete) {
    return enqueue({name, MUSIC_CHANNEL, isLoop ? FOR_EVER : 0, std::move(onComplete)});
}

bool AudioManager::playOrEnqueueSound(const std::string& name, const std::string& channel,
                                      std::function<void()> onComplete) {
    return enqueue({name, channel.empty() ? SOUND_CHANNEL : channel, 0, std::move(onComplete)});
}

bool AudioManager::enqueue(const Play& play) {
    Channel& channel = _channels[play.channel];
    // False here means queued, not refused: the request plays when an item of the channel
    // completes.
    if (!channel.isFull())
        return start(play);
    channel.waiting.push_back(play);
    return false;
}

bool AudioManager::start(const Play& play) {
    if (hasJustBegun(play.name))
        return false;
    // Remembered before the sound is looked for, so music that is switched off or not loaded yet
    // can still be started by refreshMusic.
    if (isMusic(play.channel))
        _music = play;

    std::shared_ptr<Sound> sound;
    const AssetSource* found = nullptr;
    for (const Source& source : _sources)
        if ((sound = source.pack->getSound(play.name))) {
            found = source.pack.get();
            break;
        }
    double volume = currentVolume(play.channel);
    Channel& channel = _channels[play.channel];
    // A volume of 0 stands for switched off as well as turned down; either way nothing plays.
    if (!sound || volume == 0)
        return false;
    // With a limit of 0 no item is kept: the sound cannot be stopped or faded later, and
    // onComplete is not called.
    if (channel.limit == 0) {
        sound->play(systemManager()->clock(), play.loops, static_cast<float>(volume));
        systemManager()->clock().call(sound->length(), [] {
            Log::warn(LOG, TypeKey::of<AudioManager>(),
                      "(soundChannel_soundCompleteHandler) <return> There is no audioItem in "
                      "getAudioItemBySoundChannel()!");
        });
        dispatch(SOUND_PLAY, play.name);
        return true;
    }

    // The oldest makes room; nobody is told, because its channel goes on sounding.
    while (channel.isFull()) {
        silence(*channel.items.front());
        channel.items.erase(channel.items.begin());
    }

    auto item = std::make_shared<Item>(Item{play, found, heardTime()});
    item->playback = sound->play(systemManager()->clock(), play.loops, static_cast<float>(volume));
    // The listener belongs to the item, so it holds a plain pointer; a shared one would keep the
    // item alive for ever. The search gives back the owning pointer, and finds nothing if the item
    // has left its channel.
    item->completeListener = item->playback->on(Playback::COMPLETE, [this, item = item.get()] {
        for (auto& one : playing())
            if (one.get() == item)
                completed(one);
    });
    channel.items.push_back(item);
    fadeIn(item, play.fadeIn == DEFAULT_FADE ? defaultFadeInTimeSec : play.fadeIn);
    dispatch(isMusic(play.channel) ? MUSIC_PLAY : SOUND_PLAY, play.name);
    return true;
}

// Many gems that fall at once would otherwise sound like one very loud gem.
bool AudioManager::hasJustBegun(const std::string& name) const {
    auto items = playing();
    // Times are in seconds, the delay in milliseconds. With a delay of 50, a gem begun at 2.00
    // blocks the same name at 2.03 (30 ms) but not at 2.06 (60 ms). The channel makes no
    // difference.
    return std::any_of(items.begin(), items.end(), [&](const auto& item) {
        return item->play.name == name && (heardTime() - item->begun) * 1000 < delayBeforePlayingSameSoundMs;
    });
}

// A late frame makes up for its time in one go, so whatever begins in it is heard at once.
double AudioManager::heardTime() const {
    return systemManager()->stage() ? _frameStart : systemManager()->clock().now();
}

void AudioManager::completed(const std::shared_ptr<Item>& item) {
    // Music is forgotten before the callback, so that the callback can start the next piece
    // without losing it again. The item still occupies its channel during the callback.
    const Play play = item->play;
    if (isMusic(play.channel))
        _music.reset();
    if (play.onComplete)
        play.onComplete();
    // The callback may have ended the manager.
    if (!isInitialized())
        return;
    end(item);

    Channel& channel = _channels[play.channel];
    // The callback may have filled the place already; then the queue goes on waiting.
    if (channel.isFull() || channel.waiting.empty())
        return;
    Play next = std::move(channel.waiting.front());
    channel.waiting.pop_front();
    start(next);
}

void AudioManager::stopMusic(std::string_view name, double fadeOut) {
    if (name.empty()) {
        stopChannel(MUSIC_CHANNEL);
        return;
    }
    // Done here because stop keeps the remembered music while music is switched off.
    if (_music && _music->name == name)
        _music.reset();
    for (auto& item : playing())
        if (isMusic(item->play.channel) && item->play.name == name)
            stop(item, fadeOut);
}

void AudioManager::stopSound(std::string_view name, double fadeOut) {
    // No name means every channel but the music. With a name, only the first match is stopped.
    if (name.empty()) {
        stopChannel(MUSIC_CHANNEL, true);
        return;
    }
    for (auto& item : playing())
        if (!isMusic(item->play.channel) && item->play.name == name) {
            stop(item, fadeOut);
            return;
        }
}

bool AudioManager::stopChannel(std::string_view name, bool isAllExceptThis) {
    for (auto& [channelName, channel] : _channels)
        if ((channelName == name) != isAllExceptThis)
            channel.waiting.clear();
    auto items = playing();
    std::erase_if(items, [&](const auto& item) { return (item->play.channel == name) == isAllExceptThis; });
    for (auto& item : items | std::views::reverse)
        stop(item, defaultFadeInTimeSec);
    // Tells whether something was playing; a queue that was only emptied does not count.
    return !items.empty();
}

void AudioManager::stopAll() {
    _music.reset();
    const auto items = playing();
    for (auto& item : items | std::views::reverse)
        stop(item, DEFAULT_FADE);
    dispatch(STOP_ALL);
}

void AudioManager::stop(const std::shared_ptr<Item>& item, double seconds) {
    // Music that is only switched off, or in the background, comes back.
    if (isMusic(item->play.channel) && _music && _music->name == item->play.name && isOn(MUSIC_CHANNEL))
        _music.reset();
    // Replaces the marker for "not given" by the usual time. Zero or less ends the item at once.
    seconds = seconds == DEFAULT_FADE ? defaultFadeOutTimeSec : seconds;
    if (seconds > 0)
        fadeOut(item, seconds);
    else
        end(item);
}

void AudioManager::end(const std::shared_ptr<Item>& item) {
    silence(*item);
    // Only the call that really removes the item tells listeners, so ending it twice gives one
    // event.
    if (std::erase(_channels[item->play.channel].items, item) > 0)
        dispatch(isMusic(item->play.channel) ? MUSIC_STOP : SOUND_STOP, item->play.name);
}

void AudioManager::silence(Item& item) {
    // Stopped first, so that nothing after this counts as a completion. The item stays in its
    // channel; taking it out is left to the caller.
    item.completeListener.stop();
    systemManager()->clock().remove(item.fade.get());
    systemManager()->clock().remove(item.playback.get());
}

void AudioManager::fadeIn(const std::shared_ptr<Item>& item, double seconds) {
    if (seconds <= 0)
        return;
    // Follows a volume that is changed meanwhile.
    auto fade = std::make_shared<Tween>(nullptr, seconds);
    // The tween carries a ratio, not a volume. With an audio volume of 0.8 and a music volume of
    // 0.5, a ratio of 0.5 sets 0.2; if the music volume rises to 1 meanwhile, the same ratio sets
    // 0.4.
    fade->to([] { return 0.0f; },
             [this, item = item.get()](float ratio) {
                 item->playback->setVolume(ratio * static_cast<float>(currentVolume(item->play.channel)));
             },
             1);
    // start began the playback at full volume, which would be heard until the first step.
    item->playback->setVolume(0);
    item->fade = fade;
    systemManager()->clock().add(fade);
}

void AudioManager::fadeOut(const std::shared_ptr<Item>& item, double seconds) {
    // A second request leaves the running fade and its length as they are.
    if (std::exchange(item->isFadingOut, true))
        return;
    // Otherwise the fade in would go on setting the volume too. The new fade begins at the volume
    // reached so far.
    systemManager()->clock().remove(item->fade.get());
    Playback* playback = item->playback.get();
    auto fade = std::make_shared<Tween>(nullptr, seconds);
    fade->to([playback] { return playback->volume(); },
             [playback](float volume) { playback->setVolume(volume); }, 0);
    // Weak, because the item owns the fade and a shared pointer back would keep both alive.
    fade->onComplete([this, weak = std::weak_ptr(item)] {
        if (auto item = weak.lock())
            end(item);
    });
    item->fade = fade;
    systemManager()->clock().add(fade);
}

void AudioManager::refresh() {
    // Brings remembered music back where it is allowed again. Items on a channel that is now off
    // fade out, and the others take the new volume unless they are already fading out.
    refreshMusic();
    for (auto& item : playing())
        if (!isOn(item->play.channel))
            stop(item, DEFAULT_FADE);
        else if (!item->isFadingOut)
            item->playback->setVolume(static_cast<float>(currentVolume(item->play.channel)));
}

void AudioManager::refreshMusic() {
    auto& items = _channels[MUSIC_CHANNEL].items;
    // A piece that is fading out does not count as playing, so music switched off and quickly on
    // again restarts. start makes room by silencing the old one.
    if (_isMusicOn && _music && (items.empty() || items.front()->isFadingOut))
        start({_music->name, MUSIC_CHANNEL, _music->loops, _music->onComplete});
}

void AudioManager::setEnabled(bool isEnabled) {
    // In this mode only the music stops when the stage is left, and coming back starts nothing.
    if (!isDisableOnStageDeactivate) {
        if (!isEnabled)
            stopMusic();
        return;
    }
    const bool wasOn = isAudioOn();
    _isEnabled = isEnabled;
    refresh();
    if (isAudioOn() != wasOn)
        dispatch(AUDIO_ON_CHANGE);
    // refresh has only begun to fade the music out; in the background it ends at once. It stays
    // remembered, so the refresh on return can start it.
    if (!isEnabled)
        for (auto& item : playing())
            if (isMusic(item->play.channel))
                end(item);
}

bool AudioManager::isOn(std::string_view channel) const {
    return _isEnabled && _isAudioOn && (isMusic(channel) ? _isMusicOn : _isSoundOn);
}

double AudioManager::currentVolume(std::string_view channel) const {
    // The general volume scales the channel's own: 0.5 and 0.8 give 0.4.
    return isOn(channel) ? _audioVolume * (isMusic(channel) ? _musicVolume : _soundVolume) : 0;
}

// A copy, because whatever happens to one may change the channels.
std::vector<std::shared_ptr<AudioManager::Item>> AudioManager::playing() const {
    std::vector<std::shared_ptr<Item>> all;
    for (auto& [name, channel] : _channels)
        all.insert(all.end(), channel.items.begin(), channel.items.end());
    return all;
}

void AudioManager::setChannelLimit(const std::string& channel, int limit) {
    // Music keeps a limit of 1, since refreshMusic looks only at the first item.
    if (isMusic(channel) && limit != 1)
        return Log::warn(LOG, this, "(setChannelLimit)", "try to set music chanel limit", limit);
    if (limit < 0)
        Log::warn(LOG, this, "(setChannelLimit)", channel, "try to set chanel limit to negative value");
    // A negative limit counts as 0. Items already playing are not touched; the next start in the
    // channel makes room.
    _channels[channel].limit = std::max(limit, 0);
}

template <class Value> void AudioManager::set(Value& place, Value value, const char* key, Event<> event) {
    if (place == value)
        return;
    // Stored before refresh, which reads the member that place refers to. An unchanged value has
    // returned above, without saving or an event.
    place = value;
    Preferences::setSetting(key, value);
    refresh();
    dispatch(event);
}

// The template's body is only in this file, so each type it is used with elsewhere needs its line
// here to link.
template void AudioManager::set(bool&, bool, const char*, Event<>);
template void AudioManager::set(double&, double, const char*, Event<>);
