/*
 * Registers the game's services, dialogs and fonts, and gives some of them their starting values.
 * The fonts come first, then the functions in ROOMS and after them those in FEATURES, all working
 * on the same SystemManager. The audio and resource settings follow the registrations because they
 * are made on managers fetched from it. The default avatar and the Facebook statistics service
 * don't go through it and come last.
 */
#include "app/Registrations.h"

#include "app/Features.h"
#include "core/SystemManager.h"
#include "framework/audio/AudioManager.h"
#include "framework/texts/FontProvider.h"
#include "framework/widgets/EmbeddedImage.h"
#include "framework/widgets/ImageLoader.h"
#include "game/Register.h"
#include "heroes/Register.h"
#include "hud/Register.h"
#include "map/Register.h"
#include "platform/display/Texture.h"
#include "platform/machine/Machine.h"
#include "player/Register.h"
#include "resource/ConstantsAsset.h"
#include "resource/ResourceManager.h"
#include "server/MobileConfigVO.h"
#include "server/Register.h"
#include "services/Register.h"
#include "shop/Register.h"
#include "social/Register.h"
#include "statistics/FacebookStatService.h"

#include <nlohmann/json.hpp>

namespace {

// Order matters: a service may only look up those registered before it. The features follow.
constexpr void (*ROOMS[])(SystemManager&) = {
    registerServer, registerPlayer, registerServices, registerSocial, registerGoods,
    registerHeroes, registerHud,    registerGame,     registerMap,
};

void setUpPacks(ResourceManager& resources) {
    resources.setUndisposablePacks({"PopupsPack_1", "PopupsPack_2", "StarsAnim", "HeroSkins", "GameFieldPack",
                                    "ScreenGameBg", ConstantsAsset::COMMON_ELEMENTS,
                                    ConstantsAsset::COMMON_ELEMENTS_BOX});
    // An entry is a pack name, optionally with a list of further names; only the last one has such
    // a list. HeroSkins stands both there and as an entry of its own.
    resources.preloadAssetPackNameArray = {
        {"HeroSkins"},
        {"SpinnerAnimation"},
        {"Levels"},
        {"Translate"},
        {"ScreenLoader"},
        {"ScreenGameBg"},
        {"PopupsPack_1",
         {ConstantsAsset::COMMON_ELEMENTS, ConstantsAsset::COMMON_ELEMENTS_BOX, "StarsAnim", "HeroSkins",
          "GameFieldPack"}},
    };
}

void setUpAudio(AudioManager& audio) {
    audio.setSoundVolume(0.8);
    audio.setMusicVolume(0.8);
    audio.defaultFadeInTimeSec = 0;
    // The limit of 20 is for SOUND_CHANNEL alone.
    audio.setChannelLimit(AudioManager::SOUND_CHANNEL, 20);
}

// The face of whoever has no picture. Some networks send "null" instead of an address, or that of a picture
// of nobody.
void setUpDefaultAvatar() {
    const auto texture = embeddedTexture(Machine::current().install, "Avatar.jpg");
    // This is a copy, so the two keys added below stay out of the installed settings.
    std::vector<std::string> keys = MobileConfigVO::installed().placeholderAvatars;
    keys.insert(keys.end(), {ImageLoader::DEFAULT_KEY, "null"});
    // The same texture is stored under each key, so a lookup by any of them finds this face. If
    // the picture could not be loaded, nothing is cached.
    for (const std::string& key : keys)
        if (texture)
            ImageLoader::cacheTexture(texture, key);
}

}

void registerEverything(SystemManager& systemManager) {
    FontProvider::registerBitmapFonts();
    FontProvider::registerEmbedFonts();
    for (const auto registerRoom : ROOMS)
        registerRoom(systemManager);
    for (const auto registerFeature : FEATURES)
        registerFeature(systemManager);
    // Both managers must exist once the loops have run, as their pointers are dereferenced
    // directly.
    setUpAudio(*systemManager.audioManager());
    setUpPacks(*systemManager.resourceManager());
    setUpDefaultAvatar();
    Statistics::addService(std::make_shared<FacebookStatService>());
}
