// A screen with a map that a finger pushes along, beneath the panels that every map has.
#pragma once

#include "framework/dialogs/Screen.h"
#include "hud/SettingsPanel.h"
#include "map/DragAndMove.h"
#include "map/LocationMap.h"

class TopPanel;

class MapScreen : public Screen {
protected:
    MapScreen();

    std::vector<std::string> additionalPackNames() override;
    std::vector<std::string> postLoadPackNames() override { return {"sound"}; }
    void assignView() override;
    void unassignView() override;
    void onShowComplete() override;
    void centerDialog() override;

    // It takes the place of the one that is seen as soon as it is there.
    void showLocation(std::shared_ptr<LocationMap> location, bool isForChest = false);
    void goOn(); // the map lives once the player has read everything
    // So far from the left or the right edge of the window, however wide it is.
    void keepLeft(const char* name, float margin);
    void keepRight(const char* name, float margin);

    DragAndMove drag;

private:
    void layOutMap();

    TopPanel* _topPanel = nullptr;
    SettingsPanel _settings;
    std::shared_ptr<Container> _mapPlace, _mapLayer;
    std::shared_ptr<LocationMap> _location, _nextLocation;
    Listener _dialogs;
};
