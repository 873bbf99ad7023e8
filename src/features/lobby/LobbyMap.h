// The map of the lands. When a land is whole and the curtain has gone, it glides to where the player wants to
// look.
#pragma once

#include "map/MapLocationBased.h"

class LocationMap;

class LobbyMap : public MapLocationBased {
public:
    LobbyMap() : MapLocationBased(DragAndMove::Kind::LANDS) {}

    void onAppResize() override;

private:
    enum class State { LOADING, BEHIND_CURTAIN, CENTRED };

    void assignView() override;
    std::shared_ptr<SubLocationMap> createLocationMapComponent(const MapController::Shown& shown) override;
    void dragged() override;
    void dragStopped(Point offset) override;
    void centre(bool isAnimated);
    void showAirShip(float offset);
    LocationMap* land() const;

    State _state = State::LOADING;
    bool _isForChest = false;
    Listener _secondHalfListener, _rewardListener;
};
