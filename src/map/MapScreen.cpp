#include "map/MapScreen.h"

#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/layouts/ResizeManager.h"
#include "hud/SystemDialogs.h"
#include "hud/TopPanel.h"
#include "player/DialogRequests.h"

MapScreen::MapScreen() {
    setViewClassNames("ScreenMap.ScreenMapV", "ScreenMap.ScreenMapH");
}

std::vector<std::string> MapScreen::additionalPackNames() {
    return {"Locations", "CommonElements", "CommonElementsBox", "Tutorial"};
}

void MapScreen::assignView() {
    _mapPlace = std::make_shared<Container>();
    _mapLayer = std::make_shared<Container>();
    _mapPlace->add(_mapLayer);
    drag.setViewObject(_mapLayer);
    drag.landWidth = [this] { return _location ? _location->land().width : 0; };

    _topPanel = &attach<TopPanel>("TopPanelButtons");
    attach<ZButton>("BtnHome").click([] { screenManager()->show(Home{}); });
    _settings.setViewObject(getViewChildByPath("SettingsButtons.PanelSettings"));
    _settings.opensWith(attach<ZButton>("SettingsButtons.BtnSettings"));
    _settings.onExit = [] { dialogManager()->show(ExitGame{}); };
    // Each map shows what it has of these.
    for (const char* name : {"BtnLeft", "BtnRight", "MapRightPanel", "EventTitle", "BtnInfo", "BtnClose_NY"})
        part(name).setVisible(false);
}

void MapScreen::unassignView() {
    _settings.setViewObject(nullptr);
    drag.setViewObject(nullptr);
    _dialogs.stop();
    _location.reset();
    _nextLocation.reset();
    _mapPlace->removeFromParent(true);
}

void MapScreen::onShowComplete() {
    audioManager()->playMusic(AudioName::LOBBY_MUSIC, true);
    clock().call(0, forView([this] { goOn(); })); // the news of a win come first
}

void MapScreen::showLocation(std::shared_ptr<LocationMap> location, bool isForChest) {
    _nextLocation = std::move(location);
    _nextLocation->build(_mapLayer, [this, isForChest] {
        _location = std::move(_nextLocation);
        layOutMap();
        drag.showMiddle(_location->pointOfInterest(isForChest), false);
        if (isShown())
            goOn();
    });
}

void MapScreen::goOn() {
    if (dialogManager()->currentDialog()) {
        _dialogs = dialogManager()->on(DialogConstants::DIALOGS_QUEUE_COMPLETE, [this] { goOn(); });
        return;
    }
    _dialogs.stop();
    if (_location)
        _location->goOn();
}

// As high as the screen.
void MapScreen::layOutMap() {
    if (!_location || !_location->viewObject())
        return;
    const auto width = static_cast<float>(resizeManager()->stageWidth()),
               height = static_cast<float>(resizeManager()->stageHeight());
    viewContainer()->insert(_mapPlace, 0);
    _mapPlace->setScale(height / _location->land().height);
    drag.setWindow(width / _mapPlace->scaleX());
}

void MapScreen::centerDialog() {
    constexpr float MARGIN = 28;
    Screen::centerDialog();
    layOutMap();
    if (_location)
        drag.showMiddle(_location->pointOfInterest(false), false);
    _topPanel->kernButtons();
    keepLeft("TopPanelButtons", MARGIN);
    keepLeft("SettingsButtons", 0);
    keepLeft("BtnLeft", MARGIN);
    keepRight("BtnRight", MARGIN);
    keepRight("BtnHome", MARGIN);
    keepRight("MapRightPanel", MARGIN);
}

void MapScreen::keepLeft(const char* name, float margin) {
    part(name).setX(viewObject()->toLocal({0, 0}).x + margin);
}

void MapScreen::keepRight(const char* name, float margin) {
    const auto width = static_cast<float>(resizeManager()->stageWidth());
    part(name).setX(viewObject()->toLocal({width, 0}).x - margin - part(name).width());
}
