#include "map/MapLocationBased.h"

#include "framework/layouts/ResizeManager.h"
#include "player/PlayerController.h"
#include "resource/MobileBackloadAssetsUpdater.h"

void MapLocationBased::assignView() {
    displayContainer()->add(_layer = std::make_shared<Container>());
    attach(_drag).setViewObject(_layer);
    keep(_drag->on(DragAndMove::DRAG_MAP, [this] { dragged(); }));
    keep(_drag->on(DragAndMove::STOP_DRAG_MAP, [this](Point offset) { dragStopped(offset); }));

    auto& map = *getController<MapController>();
    keep(map.on(MapController::SHOW_LOCATION,
                [this](const MapController::Shown& shown) { showLocation(shown); }));
    keep(MobileBackloadAssetsUpdater::getInstance().on(MobileBackloadAssetsUpdater::CONTENT_COMPLETE,
                                                       [this] { showMendedLocation(); }));
    map.showLatestLocation();
}

void MapLocationBased::unassignView() {
    _pointsHold.reset();
    _location = _nextLocation = nullptr;
    _layer->removeFromParent(true);
}

SubLocationMap* MapLocationBased::currentLocation() const {
    return _location && _location->viewObject() ? _location.get() : nullptr;
}

void MapLocationBased::showLocation(const MapController::Shown& shown) {
    _drag->reset();
    _nextLocation = createLocationMapComponent(shown);
    _nextLocation->idLocation = shown.location;
    _readyListener = _nextLocation->on(SubLocationMap::READY, [this] {
        _location = std::move(_nextLocation);
        fitIntoWindow();
        if (std::exchange(_isMended, false))
            clock().call(0, forView([this] { showMendedLocation(); }));
        dispatch(READY);
    });
    _nextLocation->build(_layer);
}

// Its files were damaged, so that nothing could be shown, and have been fetched anew.
void MapLocationBased::showMendedLocation() {
    _isMended = _nextLocation != nullptr;
    if (_isMended || !_location || currentLocation())
        return;
    _location = nullptr; // it holds the damaged pack
    getController<MapController>()->showLatestLocation();
}

// A window that is longer than the land is filled too: it shows less of the sky and of the foreground.
void MapLocationBased::fitIntoWindow() {
    constexpr float SKY_SHARE = 0.65f; // of what is cut off
    const Rect land = currentLocation() ? _location->size() : Rect{};
    if (land.empty())
        return;
    const float width = resizeManager()->stageWidth(), height = resizeManager()->stageHeight();
    const float scale = std::max(height / land.height, width / land.width);
    viewObject()->setScale(scale);
    viewObject()->setY(std::round(SKY_SHARE * (height - scale * land.height)));
    _drag->onAppResize(land.width);
}

void MapLocationBased::onAppResize() {
    fitIntoWindow();
}

void MapLocationBased::updateLocations(bool isOpenNewLocation) {
    if (isOpenNewLocation) {
        auto& map = *getController<MapController>();
        map.noUpdateMapWhenLoadContentComplete = true;
        map.showLatestLocation();
    }
    if (_location)
        _location->update();
}

void MapLocationBased::ignoreTap() {
    _pointsHold = getController<MapController>()->pointsLock().hold("a finger that moves the map");
}

// A level hears of the lifted finger before the map does, so the touch that ends a drag opens none.
void MapLocationBased::dragStopped(Point offset) {
    _pointsHold.reset();
    getController<MapController>()->dispatch(MapController::STOP_DRAG_MAP, offset);
}
