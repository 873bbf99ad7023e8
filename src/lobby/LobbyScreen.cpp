/*
 * Shows one location at a time and takes it from loading to life. MapController's SHOW_LOCATION
 * leads to showLocation, which builds the next location beside the old one; locationReady swaps
 * them, lays the map out and centres it. goOn then wakes the location, but waits while a dialog is
 * open. It is called when the screen is shown, a location is ready, the map is updated or the
 * dialogs are through, so whichever comes last gets things moving.
 */
#include "lobby/LobbyScreen.h"

#include "core/ObjectUtil.h"
#include "framework/AudioManager.h"
#include "framework/DialogManager.h"
#include "framework/ResizeManager.h"
#include "framework/ScreenManager.h"
#include "framework/SoundType.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "game/tutorial/HeroLevelUpTutorial.h"
#include "hud/SystemDialogs.h"
#include "hud/TopPanel.h"
#include "lobby/map/FlyingResources.h"
#include "lobby/map/MapBranchesModel.h"
#include "lobby/map/MapController.h"
#include "player/PlayerController.h"
#include "services/BackKey.h"

#include <nlohmann/json.hpp>

LobbyScreen::LobbyScreen() {
    setViewClassNames("ScreenMap.ScreenMapV", "ScreenMap.ScreenMapH");
}

std::vector<std::string> LobbyScreen::additionalPackNames() {
    return {"Locations", "CommonElements", "CommonElementsBox", "Tutorial"};
}

void LobbyScreen::assignView() {
    auto& map = *getController<MapController>();
    // Without a filled list in the pack, modelLocations keeps what it already has.
    if (const Json* locations = assetManager()->getObject("locations"); locations && !locations->empty())
        map.modelLocations().initList(*locations);

    // Two layers keep scale and drag apart: _mapPlace is scaled to the window, while _mapLayer is
    // moved inside it in the map's own units.
    _mapPlace = std::make_shared<Container>();
    _mapLayer = std::make_shared<Container>();
    _mapPlace->add(_mapLayer);
    _drag.setViewObject(_mapLayer);

    _topPanel = &attach<TopPanel>("TopPanelButtons");
    attach<ZButton>("BtnHome").click([] { screenManager()->show(Home{}); });
    attach<ZButton>("BtnLeft").click([&map] { map.showPreviousLocation(); });
    attach<ZButton>("BtnRight").click([&map] { map.showNextLocation(); });
    attach<ZButton>("SettingsButtons.BtnSettings").click([this] { _settings.switchState(); });
    _settings.setViewObject(getViewChildByPath("SettingsButtons.PanelSettings"));
    _settings.onExit = [] { dialogManager()->show(ExitGame{}); };
    if (hasPart("MapRightPanel"))
        part("MapRightPanel").setVisible(false);

    keep(map.on(MapController::SHOW_LOCATION,
                [this](const MapController::Shown& shown) { showLocation(shown.location, shown.forChest); }));
    keep(getController<GameController>()->on(GameController::UPDATE_MAP,
                                             [this](const Json& answer) { mapUpdated(answer); }));
    keep(getController<BackKey>()->on(BackKey::PRESSED, [] {
        if (!dialogManager()->currentDialog())
            screenManager()->show(Start{});
    }));
    // Comes last, because the handler of SHOW_LOCATION needs the layers and the drag from above.
    map.showLatestLocation();
}

void LobbyScreen::unassignView() {
    // The panel and the drag let go of their views before the map is taken down. A location that
    // is still being built is dropped along with the current one.
    _settings.setViewObject(nullptr);
    _drag.setViewObject(nullptr);
    _dialogs.stop();
    _location.reset();
    _nextLocation.reset();
    _mapPlace->removeFromParent(true);
    getController<MapController>()->forgetChoice();
}

void LobbyScreen::onShowComplete() {
    audioManager()->playMusic(AudioName::LOBBY_MUSIC, true);
    clock().call(0, forView([this] { goOn(); })); // the news of a win come first
    HeroLevelUpTutorial::arrived(HeroLevelUpTutorial::MAP, *this);
}

// The map

void LobbyScreen::showLocation(int index, bool isForChest) {
    updateArrows();
    _nextLocation = std::make_shared<LocationMap>(index);
    // Set before build, so that the callback is in place whenever the location becomes ready.
    _nextLocation->onChestOpened = [this](const Json& drop, Point from) { chestOpened(drop, from); };
    _nextLocation->build(_mapLayer, [this, isForChest] { locationReady(isForChest); });
}

void LobbyScreen::locationReady(bool isForChest) {
    // The move empties _nextLocation and ends this screen's hold on the old location.
    _location = std::move(_nextLocation);
    // Must precede showMiddle, since the drag learns here how much of the map fits into the
    // window.
    layOutMap();
    _drag.showMiddle(_location->pointOfInterest(isForChest), false);
    // While the screen is still coming in, nothing starts here; onShowComplete calls goOn later.
    if (isShown())
        goOn();
}

// As high as the screen.
void LobbyScreen::layOutMap() {
    // A resize can come before the first location is ready. Nothing is laid out then, and
    // locationReady makes up for it.
    if (!_location || !_location->viewObject())
        return;
    const auto width = static_cast<float>(resizeManager()->stageWidth()),
               height = static_cast<float>(resizeManager()->stageHeight());
    viewContainer()->insert(_mapPlace, 0);
    // A location 2160 high on a stage of 1080 gets scale 0.5. A stage 1920 wide then shows 1920 /
    // 0.5 = 3840 units of the map, and that is the window the drag needs.
    _mapPlace->setScale(height / _location->viewObject()->ownBounds().height);
    _drag.setWindow(width / _mapPlace->scaleX());
}

void LobbyScreen::centerDialog() {
    // The base class goes first, because the edges below are measured from where it leaves the
    // view.
    Screen::centerDialog();
    layOutMap();
    if (_location)
        _drag.showMiddle(_location->pointOfInterest(false), false);
    _topPanel->kernButtons();
    // The buttons keep to the edges of every window.
    constexpr float MARGIN = 28;
    // Stage edges in the view's coordinates: if the unscaled view starts at 100 on a stage 1200
    // wide, left is -100 and right is 1100. A button 80 wide at the right then gets x = 1100 - 28
    // - 80 = 992.
    const float left = viewObject()->toLocal({0, 0}).x,
                right = viewObject()->toLocal({static_cast<float>(resizeManager()->stageWidth()), 0}).x;
    part("TopPanelButtons").setX(left + MARGIN);
    part("SettingsButtons").setX(left);
    part("BtnLeft").setX(left + MARGIN);
    for (const char* name : {"BtnRight", "BtnHome"})
        part(name).setX(right - MARGIN - part(name).width());
}

// There is nothing to see beyond the player's own location.
void LobbyScreen::updateArrows() {
    const MapController& map = *getController<MapController>();
    part("BtnLeft").setVisible(map.currentLocationId() > 0);
    part("BtnRight").setVisible(map.currentLocationId() < map.getLatestLocationIndex());
}

// After a win

void LobbyScreen::mapUpdated(const Json& answer) {
    auto& map = *getController<MapController>();
    const Json& levels = ObjectUtil::getValueByKeys(answer, {"user_level"});
    if (levels.is_array() && !levels.empty()) {
        const int won = ObjectUtil::toInteger(ObjectUtil::getValueByKeys(levels[0], {"level"}));
        const int location = map.modelLocations().levelOfLocation(won);
        // True for a first win of a location's last level. If location 0 ends with level 20,
        // winning 20 unlocks 21, which lies in location 1, so 0 < 1 holds. Once the player is
        // further on, unlockLevel is no longer won + 1 and a replay shows no dialog. Levels from
        // MIN_LEVEL up are left out.
        if (won < MapBranchesModel::MIN_LEVEL && getModel<LevelsModel>()->unlockLevel == won + 1 &&
            location < map.modelLocations().levelOfLocation(won + 1)) {
            map.finishedLocation();
            dialogManager()->show(FinishLocation{location});
        }
    }
    // Runs without a win as well. If the dialog above is open by now, goOn waits for the queue to
    // end.
    goOn();
}

// The map lives once the player has read everything.
void LobbyScreen::goOn() {
    if (dialogManager()->currentDialog()) {
        // Holding the listener in one member means that repeated calls during a dialog leave just
        // the latest one waiting.
        _dialogs = dialogManager()->on(DialogConstants::DIALOGS_QUEUE_COMPLETE, [this] { goOn(); });
        return;
    }
    // Stopped before the location goes on, so that the end of a later queue doesn't wake it again
    // by itself.
    _dialogs.stop();
    if (_location)
        _location->goOn();
}

void LobbyScreen::chestOpened(const Json& drop, Point from) {
    const auto middle = [this](const char* name) {
        return part(name).toGlobal(part(name).ownBounds().center());
    };
    // Blocked for the length of the flight; the callback lifts it before the hero tutorial begins.
    _drag.blockSwap = true;
    flyResources(*assetManager(), drop, from, middle("BtnHome"), middle("TopPanelButtons.PanelCoins"),
                 forView([this] {
                     _drag.blockSwap = false;
                     HeroLevelUpTutorial::begin(*this);
                 }));
}
