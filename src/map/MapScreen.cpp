/*
 * Keeps a map alive through a whole showing while the panels around it come and go with the view.
 * beginShowing subscribes to wins, logins and profile changes, and callShowStart builds the map
 * once and holds the show back until it is ready. A win closes travel, updates the map in two
 * passes and opens travel again. A chest's reward waits in _reward until there is a shown view for
 * it to fly across, so a rebuilt view can start the flight afresh.
 */
#include "map/MapScreen.h"

#include "core/config/Device.h"
#include "core/net/InternetChecker.h"
#include "core/utils/ObjectUtil.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/ZButton.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "game/tutorial/HeroLevelUpTutorial.h"
#include "hud/panels/CornerButtons.h"
#include "hud/panels/TopPanel.h"
#include "map/FriendListPanelController.h"
#include "map/chests/TreasureChestModel.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "resource/ConstantsAsset.h"
#include "server/ServerConnection.h"
#include "services/CurrentMobile.h"
#include "services/MobileController.h"
#include "social/MailModel.h"

MapScreen::MapScreen() {
    setViewClassNames("ScreenMap.ScreenMapV", "ScreenMap.ScreenMapH");
    viewOptions.isScale = false;
}

std::vector<std::string> MapScreen::additionalPackNames() {
    return {"Locations",
            "PopupConnectionLost",
            "AnimAirship",
            ConstantsAsset::COMMON_ELEMENTS,
            ConstantsAsset::COMMON_ELEMENTS_BOX,
            ConstantsAsset::TUTORIAL};
}

// Letters come from friends, so a guest has none.
static void askForMail() {
    if (!mobile().socialManager().isNoSocialNetwork())
        SystemManager::getInstance()->getModel<MailModel>()->getMailList();
}

// These events can arrive before buildMap has run, so the handlers that reach the map test _map
// first.
void MapScreen::beginShowing() {
    keepForShowing(getController<GameController>()->on(GameController::UPDATE_MAP,
                                                       [this](const Json& answer) { mapUpdated(answer); }));
    keepForShowing(getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, [this] {
        askForMail();
        playerChanged();
    }));
    // Another device may have won more.
    keepForShowing(getController<ServerConnection>()->on(LevelsModel::USER_LEVELS, [this] {
        if (_map)
            _map->updateLocations(false);
        followPlayer();
    }));
    keepForShowing(
        getController<PlayerController>()->on(PlayerController::ME_UPDATED, [this] { followPlayer(); }));
    keepForShowing(mobile().on(Mobile::INTERNET_AVAILABLE_CHANGE, [] {
        if (InternetChecker::isInternetAvailable())
            askForMail();
    }));
}

void MapScreen::endShowing() {
    _flight.reset();
    _reward.reset();
    _dragHold = _rotationHold = nullptr;
    _map.reset();
    // The exchange empties the member before the container leaves its parent, so placeParts can no
    // longer insert it.
    if (_mapPlace)
        std::exchange(_mapPlace, nullptr)->removeFromParent(true);
    getController<MapController>()->forgetChoice();
}

void MapScreen::assignView() {
    // A missing or empty list leaves the locations model as it was.
    if (const Json* locations = assetManager()->getObject("locations"); locations && !locations->empty())
        getController<MapController>()->modelLocations().initList(*locations);
    if (hasPart("ContainerBackgraund")) // the map takes its place
        part("ContainerBackgraund").removeFromParent(true);
    _topPanel = &attach<TopPanel>("TopPanelButtons");
    askForMail();
    attach<ZButton>("BtnHome").click([] { getController<MapController>()->goToHomeLocation(); });
    attach<CornerButtons>("SettingsButtons");
}

// _reward is kept here on purpose: a flight cut short by the loss of the view starts again from
// onShowComplete. Only endShowing drops the reward along with the flight.
void MapScreen::unassignView() {
    _flight.reset();
    _dragHold = _rotationHold = nullptr;
}

// The curtain stays down until there is a land to see.
void MapScreen::callShowStart() {
    // A rebuilt view finds the map of the earlier one still there, so it is not built twice.
    // Without a view no map is made, and the show starts at once.
    if (!_map && viewObject())
        buildMap();
    if (!_map || _map->isReady())
        Screen::callShowStart();
    else
        keep(_map->on(MapLocationBased::READY, [this] { Screen::callShowStart(); }));
}

void MapScreen::buildMap() {
    getController<FriendListPanelController>()->initialize();
    // Index 0 puts the container beneath the panels.
    viewContainer()->insert(_mapPlace = std::make_shared<Container>(), 0);
    _map = createMapComponent();
    _map->setViewObject(_mapPlace);
    constexpr int AFTER_THE_PANELS = -1;
    keepForShowing(
        resizeManager()->on(ResizeManager::RESIZE, [this] { _map->onAppResize(); }, AFTER_THE_PANELS));
    // The reward is stored before flyReward is tried, because that may return without starting and
    // leave the reward for onShowComplete.
    keepForShowing(_map->on(MapLocationBased::SHOW_FLYING_RESOURCES, [this](const ChestReward& reward) {
        _reward = reward;
        flyReward();
    }));
    // The flight's target is measured again too, since a resize also moves the home button.
    keepForShowing(_map->on(MapLocationBased::RESIZE_FLYING_RESOURCES, [this](Point start) {
        if (_flight)
            _flight->onAppResize(start, homeOnStage());
    }));
}

// After a login even the same land is built anew, because its levels, stars and friends are another player's.
void MapScreen::playerChanged() {
    if (!_map)
        return;
    getController<FriendListPanelController>()->initialize();
    getController<MapController>()->showLatestLocation();
}

// When all parts of an answer have come.
void MapScreen::followPlayer() {
    // The level is compared inside the delayed call, not when the event comes, so handlers that
    // are still to run can bring the models up to date first.
    clock().call(0, forShowing([this] {
                     if (_map && _map->isAvatarBehind())
                         playerChanged();
                 }));
}

void MapScreen::onShowComplete() {
    flyReward();
    if (!hasComeIn())
        audioManager()->stopChannel(AudioManager::MUSIC_CHANNEL);
    playMusic(AudioName::LOBBY_MUSIC);
    if (hasComeIn())
        return;
    // Chests are asked for only when the player has a social network and it is online.
    const SocialManager& social = mobile().socialManager();
    if (!social.isNoSocialNetwork() && !social.isSocOffline())
        getModel<TreasureChestModel>()->updateChestInfo();
}

// Layout

float MapScreen::margin() {
    return 24 * Device::qualityCoeff();
}

Point MapScreen::window() const {
    const Rect screen = resizeManager()->screenIn(*viewObject());
    return {screen.right(), screen.bottom()};
}

void MapScreen::placeParts() {
    if (!viewObject())
        return;
    // Scale and origin must be set before the parts are placed: window() measures the screen in
    // the view's own coordinates, and the positions below are derived from it.
    viewObject()->setScale(TopPanel::screenScale());
    viewObject()->setPosition({0, 0});
    placeButtons();
    placeCornerImages();
    if (_mapPlace)
        viewContainer()->insert(_mapPlace, 0);
}

void MapScreen::placeButtons() {
    const Point size = window();
    part("TopPanelButtons").setPosition({margin(), margin()});
    _topPanel->kernButtons();
    DisplayObject &home = part("BtnHome"), &corner = part("SettingsButtons"), &offers = part("MapRightPanel");
    home.setPosition({size.x - margin() - home.width(), size.y - margin() - home.height()});
    corner.setPosition({margin(), size.y - margin() - corner.height()});

    // No level lies in the middle of the bottom row.
    DisplayObject &left = part("BtnLeft"), &right = part("BtnRight");
    // The pair is centred in the gap between the corner buttons and the home button. If the corner
    // ends at 100 and home starts at 700, the middle is 400; with a margin of 24 and a left button
    // 60 wide, left stands at 328 and right at 412, one margin apart.
    const float middle = (corner.x() + corner.width() + home.x()) / 2;
    left.setPosition({middle - margin() / 2 - left.width(), home.y()});
    right.setPosition({middle + margin() / 2, home.y()});

    // An upright window has room for the offers in the sky.
    const bool isUpright = resizeManager()->isPortraitOrientation();
    // One margin above the top panel and one below it: a panel 80 high with a margin of 24 gives
    // 128. In a wide window the offers are centred above the home button instead.
    const float inSky = 2 * margin() + part("TopPanelButtons").height();
    offers.setPosition(
        {size.x - margin() - offers.width(), isUpright ? inSky : (home.y() - offers.height()) / 2});
}

void MapScreen::placeCornerImages() {
    // The first image stands for all four: where it exists, the others are fetched without a test.
    if (!hasPart("ImageUIEvent1"))
        return;
    // Images 1 and 2 take the left edge, 3 and 4 the right; the odd ones lie at the top, the even
    // ones at the bottom. They take no touches, so they can't block a button they overlap.
    for (int corner = 0; corner < 4; ++corner) {
        DisplayObject& image = part("ImageUIEvent" + std::to_string(corner + 1));
        const Point far = window() - Point{image.width(), image.height()};
        image.setPosition({corner < 2 ? 0 : far.x, corner % 2 == 0 ? 0 : far.y});
        image.setTouchable(false);
    }
}

// After a win

void MapScreen::mapUpdated(const Json& answer) {
    auto& map = *getController<MapController>();
    const Json& levels = ObjectUtil::valueOf(answer, "user_level");
    // Zero means that the answer holds no win. Only the first entry is looked at.
    const int won = levels.is_array() && !levels.empty() ? ObjectUtil::integer(levels[0], "level") : 0;
    const bool isOpenNewLocation = won > 0 && map.hasOpenedLocation();
    setTravelEnabled(false);
    // This may be called before the dialogs below are shown, because it waits a second before it
    // asks whether one is open.
    updateAfterDialogs(isOpenNewLocation);
    if (isOpenNewLocation) {
        map.finishedLocation();
        dialogManager()->show(FinishLocation{map.modelLocations().levelOfLocation(won)});
    } else if (won > 0) {
        checkForDialogsAtLevelEnd(won);
    }
}

// The player's profile may come a moment after the levels, so the map is updated twice.
void MapScreen::updateAfterDialogs(bool isOpenNewLocation) {
    constexpr double SECOND = 1;
    const auto update = [=, this] {
        if (_map)
            _map->updateLocations(isOpenNewLocation);
    };
    // Travel stays closed for at least two seconds: one before the dialogs are checked and one
    // between the two updates. It is opened only after the second update.
    const auto updateTwice = [=, this] {
        update();
        clock().call(SECOND, forShowing([=, this] {
                         update();
                         setTravelEnabled(true);
                     }));
    };
    clock().call(SECOND,
                 forShowing([=, this] { dialogManager()->whenNothingIsOpen(forShowing(updateTwice)); }));
}

// What was in a chest

// A reward that comes while the panels are built anew flies when they are there.
void MapScreen::flyReward() {
    if (!_reward || !viewObject() || !isShown())
        return;
    // _map needs no test: a reward comes from the map's own event, and endShowing clears both.
    _dragHold = _map->blockSwapMap("a chest's reward");
    _rotationHold = resizeManager()->rotationLock().hold("a chest's reward");
    _flight = std::make_unique<FlyingResourceAnimator>(assetManager());
    // rewardLanded destroys the animator that is just dispatching COMPLETE, so it is put off until
    // that dispatch has returned.
    keep(_flight->on(FlyingResourceAnimator::COMPLETE,
                     [this] { clock().call(0, forView([this] { rewardLanded(); })); }));
    _flight->createFlyingResources(_reward->globalStartPoint, homeOnStage(),
                                   part("TopPanelButtons").toGlobal({}), _reward->data);
}

void MapScreen::rewardLanded() {
    _reward.reset();
    _flight.reset();
    // The tutorial begins before the holds are released, so dragging and rotation are still locked
    // while it starts.
    HeroLevelUpTutorial::begin(*this);
    _dragHold = _rotationHold = nullptr;
}
