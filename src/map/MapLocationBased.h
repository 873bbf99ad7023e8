// The map of a screen: it shows the location that the map's controller asks for, as high as the window, and
// lets a finger push it along. Its view is an empty container.
#pragma once

#include "map/DragAndMove.h"
#include "map/MapController.h"
#include "map/SubLocationMap.h"
#include "map/chests/FlyingResourceAnimator.h"

class MapLocationBased : public Component {
public:
    static constexpr Event<> READY{"ready"}; // a location stands there
    static constexpr Event<ChestReward> SHOW_FLYING_RESOURCES{"showFlyingResources"};
    static constexpr Event<Point> RESIZE_FLYING_RESOURCES{"resizeFlyingResources"}; // where they start now

    bool isReady() const { return _location != nullptr; }
    bool isAvatarBehind() const { return !_nextLocation && _location && _location->isAvatarBehind(); }
    virtual void onAppResize();
    virtual void updateLocations(bool isOpenNewLocation); // after a level was won
    [[nodiscard]] Hold blockSwapMap(std::string who) { return _drag->swapLock().hold(std::move(who)); }

protected:
    explicit MapLocationBased(DragAndMove::Kind kind) : _drag(makeComponent<DragAndMove>(kind)) {}

    void assignView() override;
    void unassignView() override;
    virtual std::shared_ptr<SubLocationMap> createLocationMapComponent(const MapController::Shown& shown) = 0;
    // A finger moves on the map. From a moment that this decides, it chooses no level any more.
    virtual void dragged() = 0;
    void ignoreTap();
    virtual void dragStopped(Point offset);

    DragAndMove& drag() const { return *_drag; }
    SubLocationMap* currentLocation() const; // none before the first, or where it has no drawing

private:
    void showLocation(const MapController::Shown& shown);
    void showMendedLocation();
    void fitIntoWindow();

    const std::shared_ptr<DragAndMove> _drag;
    std::shared_ptr<Container> _layer;
    std::shared_ptr<SubLocationMap> _location, _nextLocation; // the one stays until the other is ready
    Listener _readyListener;
    bool _isMended = false; // while the location was still loading
    Hold _pointsHold;
};
