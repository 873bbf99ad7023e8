// The buttons that only the map of the lands has: offers at its right edge, the arrows to other lands, and
// the invitation of friends. Its view is the whole screen's.
#pragma once

#include "framework/widgets/ZButton.h"

class LobbyButtonsPanel : public Component {
public:
    void setNavigationButtonState(bool isEnabled); // of both arrows, also for the views to come
    // Those offers that are there stand together, from the top down.
    void showOffers();

private:
    void assignView() override;
    void addOffers();
    void addInvitation();
    void addArrows();
    void showArrows();

    bool _areArrowsEnabled = true;
    ZButton *_left = nullptr, *_right = nullptr;
};
