/*
 * Plays a board sound through the game's audio manager, and quietly does nothing while there is no
 * game or no manager.
 */
#include "match3/effects/BoardSound.h"

#include "core/SystemManager.h"
#include "framework/audio/AudioManager.h"

static AudioManager* audio() {
    const SystemManager* game = SystemManager::getInstance();
    return game ? game->audioManager() : nullptr;
}

void BoardSound::play(int soundType) {
    const SoundType& sound = SoundType::getType(soundType);
    // A sound with an empty key is passed over too.
    if (audio() && *sound.assetKey)
        audio()->playSound(sound.assetKey, sound.name);
}

void BoardSound::play(const char* name) {
    if (audio())
        audio()->playSound(name);
}
