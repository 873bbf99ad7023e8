/*
 * Hands each request to the audio manager of the running game, which is looked up anew every time
 * so that no pointer to it is kept, and drops the request while there is no game or no manager.
 */
#include "match3/art/BoardSound.h"

#include "core/SystemManager.h"
#include "framework/audio/AudioManager.h"

static AudioManager* audio() {
    const SystemManager* game = SystemManager::getInstance();
    return game ? game->audioManager() : nullptr;
}

void BoardSound::play(int soundType) {
    play(SoundType::getType(soundType).assetKey);
}

void BoardSound::playMusic(int soundType) {
    if (audio())
        audio()->playMusic(SoundType::getType(soundType).assetKey, true);
}

void BoardSound::playOnOwnChannel(int soundType) {
    const SoundType& sound = SoundType::getType(soundType);
    if (audio())
        audio()->playSound(sound.assetKey, sound.name);
}

void BoardSound::play(const char* name) {
    if (audio())
        audio()->playSound(name);
}
