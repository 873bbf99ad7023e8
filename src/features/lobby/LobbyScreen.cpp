#include "features/lobby/LobbyScreen.h"

#include "core/ObjectUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "game/tutorial/HeroLevelUpTutorial.h"
#include "map/FlyingResources.h"
#include "map/LobbyButtonsPanel.h"
#include "map/MapBranchesModel.h"
#include "map/MapController.h"
#include "services/BackKey.h"

#include <nlohmann/json.hpp>

void LobbyScreen::assignView() {
    MapScreen::assignView();
    auto& map = *getController<MapController>();
    if (const Json* locations = assetManager()->getObject("locations"); locations && !locations->empty())
        map.modelLocations().initList(*locations);

    attach<ZButton>("BtnLeft").click([&map] { map.showPreviousLocation(); });
    attach<ZButton>("BtnRight").click([&map] { map.showNextLocation(); });
    keep(map.on(MapController::SHOW_LOCATION, [this](const MapController::Shown& shown) {
        showLocationAt(shown.location, shown.forChest);
    }));
    keep(getController<GameController>()->on(GameController::UPDATE_MAP,
                                             [this](const Json& answer) { mapUpdated(answer); }));
    keep(getController<BackKey>()->on(BackKey::PRESSED, [] {
        if (!dialogManager()->currentDialog())
            screenManager()->show(Start{});
    }));
    attach(makeComponent<LobbyButtonsPanel>()).setViewObject(viewObject());
    map.showLatestLocation();
}

void LobbyScreen::unassignView() {
    MapScreen::unassignView();
    getController<MapController>()->forgetChoice();
}

void LobbyScreen::onShowComplete() {
    MapScreen::onShowComplete();
    HeroLevelUpTutorial::arrived(HeroLevelUpTutorial::MAP, *this);
}

void LobbyScreen::showLocationAt(int index, bool isForChest) {
    updateArrows();
    auto location = makeComponent<LocationMap>(index);
    location->onChestOpened = [this](const Json& drop, Point from) { chestOpened(drop, from); };
    showLocation(std::move(location), isForChest);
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
        const int won = ObjectUtil::integer(levels[0], "level");
        const int location = map.modelLocations().levelOfLocation(won);
        if (won < MapBranchesModel::MIN_LEVEL && getModel<LevelsModel>()->unlockLevel == won + 1 &&
            location < map.modelLocations().levelOfLocation(won + 1)) {
            map.finishedLocation();
            dialogManager()->show(FinishLocation{location});
        }
    }
    goOn();
}

void LobbyScreen::chestOpened(const Json& drop, Point from) {
    const auto middle = [this](const char* name) {
        return part(name).toGlobal(part(name).ownBounds().center());
    };
    drag.blockSwap = true;
    flyResources(*assetManager(), drop, from, middle("BtnHome"), middle("TopPanelButtons.PanelCoins"),
                 forView([this] {
                     drag.blockSwap = false;
                     HeroLevelUpTutorial::begin(*this);
                 }));
}
