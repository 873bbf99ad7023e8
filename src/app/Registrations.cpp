#include "app/Registrations.h"

#include "app/BuildSettings.h"
#include "core/SystemManager.h"
#include "dialogs/entry/EnterToPointDialog.h"
#include "dialogs/entry/EnterToPointEpochDialog.h"
#include "dialogs/entry/ExitDialog.h"
#include "dialogs/entry/OverCombinationsDialog.h"
#include "dialogs/entry/VideoAdsController.h"
#include "dialogs/friends/FriendPickers.h"
#include "dialogs/mail/MailDialogs.h"
#include "dialogs/results/AskMovesModel.h"
#include "dialogs/results/DefeatDialog.h"
#include "dialogs/results/FinishLocationDialog.h"
#include "dialogs/results/FriendDialogs.h"
#include "dialogs/results/LoosingDialog.h"
#include "dialogs/results/VictoryDialog.h"
#include "dialogs/shop/BuyGoodsDialog.h"
#include "dialogs/shop/BuyLifeDialog.h"
#include "dialogs/shop/CashShopDialog.h"
#include "dialogs/shop/FirstPaidDialog.h"
#include "dialogs/shop/PayPromoDialog.h"
#include "dialogs/shop/PayPromoDialogController.h"
#include "dialogs/shop/ShopSaleDialog.h"
#include "dialogs/shop/StarterPackSaleDialog.h"
#include "dialogs/shop/UpdatedCashShopDialog.h"
#include "dialogs/shop/VIPDialog.h"
#include "event/EventDialogs.h"
#include "event/EventLocationController.h"
#include "event/EventLocationScreen.h"
#include "event/presents/DailyRewardDialog.h"
#include "event/presents/DailyRewardModel.h"
#include "event/presents/InactiveController.h"
#include "event/presents/LikeUsDialog.h"
#include "event/presents/NewsDialog.h"
#include "event/presents/NewsModel.h"
#include "event/presents/RateGameController.h"
#include "event/presents/RateGameDialog.h"
#include "event/presents/ReferrerReward.h"
#include "event/presents/StartPopupController.h"
#include "event/presents/ViralQuest.h"
#include "event/presents/WheelOfFortuneDialog.h"
#include "framework/AudioManager.h"
#include "framework/ComponentManager.h"
#include "framework/DialogManager.h"
#include "framework/FontProvider.h"
#include "framework/ImageLoader.h"
#include "framework/ScreenManager.h"
#include "framework/SpinnerManager.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "game/LevelsModel.h"
#include "game/MobileBackloadAssetsHelper.h"
#include "game/boosters/BoostersController.h"
#include "game/tutorial/Tutorial.h"
#include "heroes/HeroesController.h"
#include "heroes/ResourcesModel.h"
#include "home/BoosterDialogs.h"
#include "home/ChargingHeroSkillDialog.h"
#include "home/HeroLevelUpDialog.h"
#include "home/HeroSkillsDialog.h"
#include "home/HomeScreen.h"
#include "home/NotEnoughResourcesDialog.h"
#include "hud/Curtain.h"
#include "hud/GameButtons.h"
#include "hud/LifePanel.h"
#include "hud/LoadingSpinners.h"
#include "hud/SystemDialogs.h"
#include "lobby/FbConnectDialog.h"
#include "lobby/LobbyScreen.h"
#include "lobby/StartScreen.h"
#include "lobby/map/MapBranchesModel.h"
#include "lobby/map/MapController.h"
#include "lobby/map/TreasureChestModel.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "platform/Machine.h"
#include "platform/Texture.h"
#include "player/PlayerController.h"
#include "promo/FakeIOSAdvertisementDialog.h"
#include "promo/InGameBanner.h"
#include "promo/Offers.h"
#include "promo/OffersReward.h"
#include "promo/PopupCrossPromoController.h"
#include "promo/PromoDialogs.h"
#include "promo/Promotion.h"
#include "promo/XPromoDialogController.h"
#include "resource/ResourceManager.h"
#include "server/CacheService.h"
#include "server/MobileServerManager.h"
#include "services/BackKey.h"
#include "services/MobileController.h"
#include "shop/FirstPaidModel.h"
#include "shop/OnePurchaseSaleController.h"
#include "shop/ShopController.h"
#include "shop/ShopSaleController.h"
#include "shop/VIPController.h"
#include "shop/WheelModel.h"
#include "shop/WheelOfFortuneController.h"
#include "social/FriendsController.h"
#include "social/MailModel.h"
#include "social/SmartViralQueueController.h"
#include "social/SocialPostings.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

namespace {

// Each after those that it asks for.
void registerServices(SystemManager& systemManager) {
    const MobileConfigVO config = MobileConfigVO::read(Machine::current().install);
    const auto gameServer = std::make_shared<MobileServerManager>(config);
    systemManager.registerController(gameServer);
    systemManager.registerController(std::make_shared<ServerConnection>(gameServer));
    auto& server = *systemManager.getController<ServerConnection>();
    server.setCryptKey(config.requestKey);
    systemManager.registerController(std::make_shared<CacheService>(server));
    systemManager.registerController(std::make_shared<BackKey>(systemManager));
    systemManager.registerController(std::make_shared<PlayerController>(systemManager));
    systemManager.getController<PlayerController>()->duplicateGameStartedDialogType =
        TypeKey::of<DuplicateGameStarted>();
    systemManager.registerController(std::make_shared<LifePanelController>(systemManager));
    systemManager.registerController(std::make_shared<MobileController>(systemManager));
    systemManager.registerController(std::make_shared<ShopController>(systemManager));
    systemManager.registerController(std::make_shared<VIPController>(systemManager));
    systemManager.registerModel(std::make_shared<FirstPaidModel>(systemManager));
    systemManager.registerController(std::make_shared<OnePurchaseSaleController>(systemManager));
    systemManager.registerController(std::make_shared<ShopSaleController>(systemManager));
    systemManager.registerController(std::make_shared<SmartViralQueueController>(systemManager));
    systemManager.registerController(std::make_shared<SocialPostings>(systemManager));
    systemManager.registerModel(std::make_shared<MailModel>(systemManager));
    systemManager.registerController(std::make_shared<FriendsController>(systemManager));
    systemManager.registerModel(std::make_shared<LevelsModel>(systemManager));
    systemManager.registerController(std::make_shared<GameScoreController>());
    systemManager.registerController(std::make_shared<TQSwapGamePlayController>(systemManager.clock()));
    systemManager.registerModel(std::make_shared<ResourcesModel>(systemManager));
    systemManager.registerModel(std::make_shared<HeroesModel>(systemManager));
    systemManager.registerController(std::make_shared<HeroesController>(systemManager));
    systemManager.registerController(std::make_shared<BoostersController>(
        systemManager, *systemManager.getController<TQSwapGamePlayController>()));
    systemManager.registerController(std::make_shared<GameController>(systemManager));
    systemManager.registerController(std::make_shared<Tutorial>(systemManager));
    systemManager.registerController(std::make_shared<VideoAdsController>(systemManager));
    systemManager.registerController(std::make_shared<PayPromoDialogController>(systemManager));
    systemManager.registerModel(std::make_shared<AskMovesModel>(systemManager));
    systemManager.registerController(std::make_shared<MobileBackloadAssetsHelper>(systemManager));
    systemManager.registerModel(std::make_shared<MapBranchesModel>(systemManager));
    const auto chests = std::make_shared<TreasureChestModel>(systemManager);
    systemManager.registerModel(chests);
    systemManager.registerModel<ITreasureChestModel>(chests);
    const auto map = std::make_shared<MapController>(systemManager);
    systemManager.registerController(map);
    systemManager.registerController<IMapController>(map);
    systemManager.registerModel(std::make_shared<DailyRewardModel>(systemManager));
    systemManager.registerModel(std::make_shared<ReferrerRewardModel>(systemManager));
    systemManager.registerModel(std::make_shared<NewsModel>(systemManager));
    systemManager.registerModel(std::make_shared<ViralModel>(systemManager));
    systemManager.registerModel(std::make_shared<WheelModel>(systemManager));
    systemManager.registerController(std::make_shared<WheelOfFortuneController>(systemManager));
    systemManager.registerController(std::make_shared<RateGameController>(systemManager));
    systemManager.registerController(std::make_shared<StartPopupController>(systemManager));
    systemManager.registerController(std::make_shared<InactiveController>(systemManager));
    const auto event = std::make_shared<EventLocationModel>(server);
    systemManager.registerModel(event);
    systemManager.registerModel<IEventLocationModel>(event);
    systemManager.registerController(std::make_shared<EventLocationController>(systemManager));
    systemManager.registerController(std::make_shared<Promotion>(systemManager));
    systemManager.registerModel(std::make_shared<InGameBanner>(systemManager));
    systemManager.registerModel(std::make_shared<Offers>(systemManager));
    systemManager.registerController(std::make_shared<PopupCrossPromoController>(systemManager));
    systemManager.registerController(std::make_shared<XPromoDialogController>(systemManager));
}

// What the player may like to see when the map comes up, or when they have done nothing for a while.
void registerOffers(SystemManager& systemManager) {
    const BillingService& store = systemManager.getController<ShopController>()->billing();
    const auto isStarterPackSold = [&store, sale = systemManager.getController<OnePurchaseSaleController>()] {
        return sale->isAvailable() && !store.problem();
    };
    auto& onMap = *systemManager.getController<StartPopupController>();
    onMap.offer(StarterPack{}, isStarterPackSold);
    onMap.offer(News{}, NewsDialog::isThereAny);
    onMap.offer(ReferrerReward{},
                [reward = systemManager.getModel<ReferrerRewardModel>()] { return reward->isThereAny(); });
    onMap.offer(BannerPromo{.isAtStart = true},
                [banner = systemManager.getModel<InGameBanner>()] { return banner->canShowPromo(); });
    onMap.offer(OffersPromo{.isAtStart = true},
                [offers = systemManager.getModel<Offers>()] { return offers->canShowPromo(); });
    const auto isMapDone = [sister = systemManager.getController<XPromoDialogController>()] {
        return sister->isMapDone() && sister->isLocationPromoAvailable();
    };
    onMap.offer(LocationPromo{}, isMapDone);
    auto& whenIdle = *systemManager.getController<InactiveController>();
    whenIdle.offer<Lobby>(EventInvitation{},
                          [event = systemManager.getController<EventLocationController>()] {
                              return event->canShowEventDialog();
                          });
    whenIdle.offer<Lobby>(LocationPromo{}, isMapDone);
    whenIdle.offer<Lobby>(InviteFriends{},
                          [queue = systemManager.getController<SmartViralQueueController>()] {
                              return !queue->getAllInviteUsers(RequestType::INVITE).empty();
                          });
    whenIdle.offer<PlayLevel>(FirstPurchase{}, [&store, offer = systemManager.getModel<FirstPaidModel>()] {
        return offer->isFirstPaidOfferAvailable() && !store.problem();
    });
    whenIdle.offer<PlayLevel>(StarterPack{}, isStarterPackSold);
    whenIdle.offer<PlayLevel>(BuyBooster{}, [boosters = systemManager.getController<BoostersController>()] {
        return !boosters->getAvailableBoosterTypes().empty();
    });
}

void bindScreens(ScreenManager& screens) {
    screens.bind<StartScreen>();
    screens.bind<GameScreen>();
    screens.bind<LobbyScreen>();
    screens.bind<HomeScreen>();
    screens.bind<EventLocationScreen>();
}

void bindDialogs(DialogManager& dialogs) {
    dialogs.bind<BetweenScreensMediator>();
    dialogs.bind<ConnectionErrorDialog>();
    dialogs.bind<DisconnectDialog>();
    dialogs.bind<LoadOriginContentDialog>();
    dialogs.bind<ExitGameDialog>();
    dialogs.bind<PermissionDialog>();
    dialogs.bind<DuplicateGameStartedDialog>();
    dialogs.bind<FbConnectDialog>();
    dialogs.bind<EnterToPointDialog>();
    dialogs.bind<EnterToPointEpochDialog>();
    dialogs.bind<VictoryDialog>();
    dialogs.bind<DefeatDialog>();
    dialogs.bind<LoosingDialog>();
    dialogs.bind<OvertakeFriendDialog>();
    dialogs.bind<BeatFriendRecordDialog>();
    dialogs.bind<FinishLocationDialog>();
    dialogs.bind<ExitDialog>();
    dialogs.bind<DailyRewardDialog>();
    dialogs.bind<NewsDialog>();
    dialogs.bind<RateGameDialog>();
    dialogs.bind<ReferrerRewardDialog>();
    dialogs.bind<LikeUsDialog>();
    dialogs.bind<ViralDialog>();
    dialogs.bind<WheelOfFortuneDialog>();
    dialogs.bind<OverCombinationsDialog>();
    dialogs.bind<HeroSkillsDialog>();
    dialogs.bind<NotEnoughResourcesDialog>();
    dialogs.bind<HeroLevelUpDialog>();
    dialogs.bind<ChargingHeroSkillDialog>();
    dialogs.bind<BoosterDiscoveredDialog>();
    dialogs.bind<BuyBoosterDialog>();
    dialogs.bind<UpdatedMailDialog>();
    dialogs.bind<MailDialog>();
    dialogs.bind<CashShopDialog>();
    dialogs.bind<UpdatedCashShopDialog>();
    dialogs.bind<BuyLifeDialog>();
    dialogs.bind<VIPDialog>();
    dialogs.bind<FirstPaidDialog>();
    dialogs.bind<StarterPackSaleDialog>();
    dialogs.bind<InviteFriendDialog>();
    dialogs.bind<AskLifeFriendDialog>();
    dialogs.bind<AskResourceFriendDialog>();
    dialogs.bind<PayPromoDialog>();
    dialogs.bind<ShopSaleDialog>();
    dialogs.bind<BuyGoodsDialog>();
    dialogs.bind<EventDialog>();
    dialogs.bind<InfoDialog>();
    dialogs.bind<AwardDialog>();
    dialogs.bind<PopupCrossPromo2>();
    dialogs.bind<PopupCrossPromo3>();
    dialogs.bind<PopupCrossPromoGreeting>();
    dialogs.bind<OffersReward>();
    dialogs.bind<LocationPromoDialog>();
    dialogs.bind<FakeIOSAdvertisementDialog>();
}

void setUpStatistics() {
    Statistics::reset();
    Statistics::addService(std::make_shared<FacebookStatService>());
}

void setUpPacks(ResourceManager& resources) {
    resources.setUndisposablePacks({"PopupsPack_1", "PopupsPack_2", "StarsAnim", "HeroSkins", "GameFieldPack",
                                    "ScreenGameBg", "CommonElements", "CommonElementsBox"});
    resources.preloadAssetPackNameArray = {
        {"HeroSkins"},
        {"SpinnerAnimation"},
        {"Levels"},
        {"Translate"},
        {"ScreenLoader"},
        {"ScreenGameBg"},
        {"PopupsPack_1", {"CommonElements", "CommonElementsBox", "StarsAnim", "HeroSkins", "GameFieldPack"}},
    };
}

void setUpAudio(AudioManager& audio) {
    audio.setSoundVolume(0.8);
    audio.setMusicVolume(0.8);
    audio.defaultFadeInTimeSec = 0;
    audio.setChannelLimit(AudioManager::SOUND_CHANNEL, 20);
}

void setUpWaiting(SpinnerManager& spinners) {
    spinners.setSpinnerType<LoadingSpinnerMobile>();
    spinners.setInternetSpinnerType<LoadingInternetSpiner>();
    ImageLoader::setSpinnerFactory(turningPinwheel);
}

// The face of whoever has no picture. Some networks send "null" instead of an address, or that of a picture
// of nobody.
void setUpDefaultAvatar() {
    const auto picture = Machine::current().install.read("embedded/Avatar.jpg");
    const auto texture = picture ? Texture::fromBytes(*picture, "Avatar.jpg") : nullptr;
    const Json settings = buildSettings();
    std::vector<std::string> keys = JsonReader(settings, "settings.json").texts("placeholder_avatars");
    keys.insert(keys.end(), {ImageLoader::DEFAULT_KEY, "null"});
    for (const std::string& key : keys)
        if (texture)
            ImageLoader::cacheTexture(texture, key);
}

}

void registerEverything(SystemManager& systemManager) {
    FontProvider::registerBitmapFonts();
    FontProvider::registerEmbedFonts();
    systemManager.componentManager()->registerComponentType<ZButton, TQButton>();
    registerServices(systemManager);
    registerOffers(systemManager);
    bindScreens(*systemManager.screenManager());
    bindDialogs(*systemManager.dialogManager());
    setUpAudio(*systemManager.audioManager());
    setUpPacks(*systemManager.resourceManager());
    setUpWaiting(*systemManager.spinnerManager());
    setUpDefaultAvatar();
    setUpStatistics();
}
