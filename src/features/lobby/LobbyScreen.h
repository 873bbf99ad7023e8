// The map between the levels: one location at a time, with arrows to the others.
#pragma once

#include "map/MapScreen.h"
#include "player/DialogRequests.h"

class LobbyScreen : public DialogFor<Lobby, MapScreen> {
private:
    void assignView() override;
    void unassignView() override;
    void onShowComplete() override;

    void showLocationAt(int index, bool isForChest);
    void updateArrows();
    void mapUpdated(const Json& answer);
    void chestOpened(const Json& drop, Point from);
};
