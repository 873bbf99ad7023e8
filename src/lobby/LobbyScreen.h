// The map between the levels: one location at a time, under a sky, with arrows to the others.
#pragma once

#include "framework/Screen.h"
#include "hud/SettingsPanel.h"
#include "lobby/map/DragAndMove.h"
#include "lobby/map/LocationMap.h"
#include "player/DialogRequests.h"

class TopPanel;

class LobbyScreen : public ScreenFor<Lobby> {
public:
    LobbyScreen();

private:
    std::vector<std::string> additionalPackNames() override;
    std::vector<std::string> postLoadPackNames() override { return {"sound"}; }
    void assignView() override;
    void unassignView() override;
    void onShowComplete() override;
    void centerDialog() override;

    void showLocation(int index, bool isForChest);
    void locationReady(bool isForChest);
    void layOutMap();
    void updateArrows();
    void mapUpdated(const Json& answer);
    void goOn();
    void chestOpened(const Json& drop, Point from);

    TopPanel* _topPanel = nullptr;
    SettingsPanel _settings;
    std::shared_ptr<Container> _mapPlace, _mapLayer;
    std::shared_ptr<LocationMap> _location, _nextLocation; // the old one stays until the next is there
    DragAndMove _drag;
    Listener _dialogs;
};
