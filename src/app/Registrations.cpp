#include "app/Registrations.h"

#include "core/SystemManager.h"
#include "features/boosters/Register.h"
#include "features/entry/Register.h"
#include "features/event/Register.h"
#include "features/friends/Register.h"
#include "features/home/Register.h"
#include "features/lobby/Register.h"
#include "features/mail/Register.h"
#include "features/presents/Register.h"
#include "features/promo/Register.h"
#include "features/prompts/Register.h"
#include "features/results/Register.h"
#include "features/shop/Register.h"
#include "features/start/Register.h"
#include "features/wheel/Register.h"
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
#include "statistics/AnalyticsServices.h"

#include <nlohmann/json.hpp>

namespace {

// Order matters: a service may only look up those registered before it.
constexpr void (*ROOMS[])(SystemManager&) = {
    registerServer,  registerPlayer, registerServices, registerSocial,   registerGoods, registerHeroes,
    registerHud,     registerGame,   registerMap,      registerStart,    registerLobby, registerHome,
    registerEvent,   registerEntry,  registerResults,  registerBoosters, registerShop,  registerWheel,
    registerFriends, registerMail,   registerPresents, registerPrompts,  registerPromo,
};

void setUpStatistics() {
    addStatistic("facebook", "");
}

void setUpPacks(ResourceManager& resources) {
    resources.setUndisposablePacks({"PopupsPack_1", "PopupsPack_2", "StarsAnim", "HeroSkins", "GameFieldPack",
                                    "ScreenGameBg", ConstantsAsset::COMMON_ELEMENTS,
                                    ConstantsAsset::COMMON_ELEMENTS_BOX});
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
    audio.setChannelLimit(AudioManager::SOUND_CHANNEL, 20);
}

// The face of whoever has no picture. Some networks send "null" instead of an address, or that of a picture
// of nobody.
void setUpDefaultAvatar() {
    const auto texture = embeddedTexture(Machine::current().install, "Avatar.jpg");
    std::vector<std::string> keys = MobileConfigVO::installed().placeholderAvatars;
    keys.insert(keys.end(), {ImageLoader::DEFAULT_KEY, "null"});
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
    setUpAudio(*systemManager.audioManager());
    setUpPacks(*systemManager.resourceManager());
    setUpDefaultAvatar();
    setUpStatistics();
}
