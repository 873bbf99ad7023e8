// The buttons around the map: offers at its right edge, the arrows to other lands, and those in the corner.
// Its view is the whole screen's. Offers, arrows and the invitation are only for the map of the lands.
#pragma once

#include "framework/widgets/ZButton.h"

class LobbyButtonsPanel : public Component {
public:
    explicit LobbyButtonsPanel(bool isLobby) : _isLobby(isLobby) {}

    void setNavigationButtonState(bool isEnabled); // of both arrows, also for the views to come

private:
    void assignView() override;
    void addOffers();
    void showOffers();
    void addInvitation();
    void addArrows();
    void showArrows();

    const bool _isLobby;
    bool _areArrowsEnabled = true;
    ZButton *_left = nullptr, *_right = nullptr;
};
