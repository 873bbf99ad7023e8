// The map between the levels: one land at a time, with arrows to the others.
#pragma once

#include "map/MapScreen.h"
#include "player/DialogRequests.h"

class LobbyScreen : public DialogFor<Lobby, MapScreen> {
private:
    bool isLobby() const override { return true; }
    std::shared_ptr<MapLocationBased> createMapComponent() override;
    void beginShowing() override;
    void onShowComplete() override;
};
