// The buttons around the map: offers at its right edge, friends and the phone's services in the corner.
#pragma once

#include "hud/SettingsPanel.h"

class LobbyButtonsPanel : public Component {
    void assignView() override;
    void unassignView() override;

    void showOffers(); // those that stand for something now, one below the other
    void showFriends();

    GooglePanel _google;
    ZButton* _invite = nullptr;
};
