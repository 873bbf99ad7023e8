/*
 * Chooses where the airship goes and when it may leave. Once the pictures are loaded,
 * createAirShip() sets a starting place; afterwards window changes and finished flights both go
 * through setWindow(), which looks for a new place if the ship is out of sight.
 * calculateNewPosition() refuses during a flight and waits for open dialogs, then move() surveys
 * the land and sends the ship off. The last place is kept in the model, not here.
 */
#include "map/airship/AirShipController.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "framework/dialogs/DialogManager.h"
#include "map/MapController.h"
#include "player/PlayerController.h"
#include "resource/ResourceManager.h"

AirShipController::AirShipController(const MapPoints& points, std::vector<Rect> landmarks, Rect window)
    : _points(points),
      _landmarks(std::move(landmarks)),
      _window(window),
      _model(*getModel<AirShipModel>()) {}

void AirShipController::assignView() {
    _pictures = resourceManager()->getAssetManagerByPackName(AirShipView::ANIMATION_ASSET_NAME);
    _pictures->load(forView([this] { createAirShip(); }));
}

// It flies just before the land's picture, behind all else. It comes from the side of the land that was seen
// before, or else from just beyond the window.
void AirShipController::createAirShip() {
    const auto sky = std::make_shared<Container>();
    displayContainer()->insert(sky, 1);
    _ship = makeComponent<AirShipView>(_pictures);
    attach(_ship).setViewObject(sky);
    // The window may have moved during the flight, when calculateNewPosition() turned requests
    // down, so it is checked again after landing.
    keep(_ship->on(AirShipView::MOVE_COMPLETE, [this] { setWindow(_window); }));

    const int location = getController<MapController>()->currentLocationId();
    // Coming from location 3 to 2, the ship starts at the right edge of the land, and from 2 to 3
    // at the left. In the same location the last place is kept. Places are middles, so half a
    // width as margin puts the ship just inside the land or just outside the window.
    const int previous = std::exchange(_model.previousVisitedLocationID, location);
    const float margin = _ship->size().x / 2;
    if (previous != location)
        _model.lastPosition = {previous > location ? viewObject()->ownBounds().right() - margin : margin,
                               _window.center().y};
    else if (!_model.lastPosition)
        _model.lastPosition = {_window.x - margin, _window.center().y};
    calculateNewPosition();
}

void AirShipController::setWindow(Rect window) {
    _window = window;
    // Must come before the search: it may drop the last position, which would otherwise put the
    // ship back there and count as near the new target.
    _model.changeOffset(window.x);
    // This tests the ship's middle, so a ship that is partly cut off by the edge stays where it
    // is.
    if (_ship && !window.contains(_ship->position()))
        calculateNewPosition();
}

// The window without its edges, where the buttons are.
Rect AirShipController::airspace() const {
    const float buttons = 190 * Device::qualityCoeff();
    return {_window.x + buttons, buttons, _window.width - 2 * buttons, _window.height - 2 * buttons};
}

// The reserved places are the highest free one in each stretch of the window.
void AirShipController::survey() {
    std::vector<Rect> levels = _points.getListOfPointsBounds(*viewObject());
    for (Rect& level : levels)
        level =
            level.united({level.x, level.y - level.height, level.width, level.height}); // faces stand there
    _model.clear();
    _model.addLockRectangles(levels);
    _model.addLockRectangles(_landmarks);

    const Rect area = airspace();
    Rect place{area.x, area.y, _ship->size().x, _ship->size().y};
    // Each column is searched downwards from the top until the ship fits. If none fits before the
    // bottom, the column adds nothing, and an area narrower than the ship gives no places at all.
    for (; place.right() <= area.right(); place.x += AirShipModel::step()) {
        for (place.y = area.y; place.bottom() <= area.bottom() && !_model.isFree(place);)
            place.y += AirShipModel::step();
        if (place.bottom() <= area.bottom())
            _model.addReservedList({place.center()});
    }
}

void AirShipController::calculateNewPosition() {
    if (_ship->isFlyingNow())
        return;
    if (_model.lastPosition)
        _ship->setPosition(*_model.lastPosition);
    if (!dialogManager()->currentDialog())
        return move();
    _dialogListener =
        dialogManager()->on(DialogConstants::DIALOGS_QUEUE_COMPLETE, forView([this] { move(); }));
}

void AirShipController::move() {
    const float near = 10 * Device::qualityCoeff();
    // The listener has done its work once the ship may move. Left running, it would call move()
    // again after later dialogs.
    _dialogListener.stop();
    survey();
    std::optional<Point> target;
    if (const auto point =
            _points.getPointByLevelId(getController<PlayerController>()->mePlayerModel().level())) {
        // The slot is measured in the view of the points, but the search works in the land's
        // coordinates.
        const Rect level = _points.viewObject()->matrixTo(viewObject().get()).map(point->slot());
        target = _model.getFreePositionNearMapPoint(level, _ship->size(), airspace());
    } else {
        Log::log(LOG, this, "the player is elsewhere: it takes the place closest to the middle");
        target = _model.getClosestReservedPointByPoint(_window.center());
    }
    if (!target)
        return Log::log(LOG, this, "there is no free place");
    // Too short a way for a flight. No MOVE_COMPLETE follows then, so this also ends the chain of
    // landing and checking again.
    if (_model.lastPosition && (*target - *_model.lastPosition).length() <= near)
        return;
    // Stored before the flight begins, so whoever reads it in the meantime gets the goal and not a
    // point on the way.
    _model.lastPosition = target;
    _ship->moveTo(*target);
}
