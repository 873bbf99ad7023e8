// The map between the levels: one land at a time, with arrows to the others.
#pragma once

#include "features/lobby/LobbyButtonsPanel.h"
#include "map/MapScreen.h"
#include "player/DialogRequests.h"

class LobbyScreen : public DialogFor<Lobby, MapScreen> {
public:
    // The lobby has a place below the top panel for a button that leads to an event, though it makes none.
    void setEventButton(std::shared_ptr<DisplayObject> button);
    void showEventButton(bool isShown);

private:
    std::shared_ptr<MapLocationBased> createMapComponent() override;
    void setTravelEnabled(bool isEnabled) override { _buttons->setNavigationButtonState(isEnabled); }
    void beginShowing() override;
    void assignView() override;
    void onShowComplete() override;
    void placeParts() override;

    std::shared_ptr<LobbyButtonsPanel> _buttons;
    std::shared_ptr<DisplayObject> _eventButton;
};
