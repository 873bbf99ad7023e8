/*
 * Stacks the lands in one layer between a sky at the back and a shared layer of points at the
 * front. The controller's pools decide which lands are built, and each finished build restores the
 * drawing order and tries to centre the player's point. Opening a new location replaces the sky,
 * waits for the controller to report the land, slides the sky aside and then returns to the
 * ordinary update. A null _layer means that the map was not built, and the public updates check
 * for that.
 */
#include "attic/vertical/Map.h"

#include "core/Log.h"
#include "framework/layouts/ResizeManager.h"
#include "platform/motion/Tween.h"

namespace vertical {

void Map::assignView() {
    // Returns before anything is made, so _layer stays null and unassignView() has nothing to
    // undo.
    if (!_setup.LevelModelType || !_setup.MapPointBitmapFont)
        return Log::error(LOG, "the map can't be built without LevelModelType and MapPointBitmapFont");
    LocationModel& model = _setup.controller.modelLocations();
    model.playerLevel = _setup.controller.playerLevel();
    _setup.controller.isPointsLocked = _isCentred = false;
    viewObject()->setScale(resizeManager()->appScale());
    displayContainer()->add(_layer = std::make_shared<Container>());
    _layer->setName("mapLocationLayer");
    // It joins _layer only in putInOrder(). Like the scroller, it must exist before
    // createLocations(), where a land can be built at once and dispatch BUILT.
    _pointsLayer = std::make_shared<Container>();
    _scroller = makeComponent<ScrollerMap>(_setup.controller);
    _scroller->setViewObject(_layer);
    model.scrollerMap = _scroller.get();
    createHiddenLayer();
    createLocations();
    onAppResize();
    keep(_setup.controller.on(MapControllerEvent::UPDATE_LOAD_LOCATIONS,
                              [this](const std::vector<int>& pool) { keepBuilt(pool); }));
    // A player in land 4 of 10 gives 3, 4 and 5. Lands that createLocations() built outside this
    // pool are released again.
    keepBuilt(model.getListLocationForLoad(model.playerLevel));
}

void Map::unassignView() {
    if (!_layer)
        return;
    // The model holds plain pointers, so they are cleared before the sky and the scroller go.
    _setup.controller.modelLocations().hiddenLayer = nullptr;
    _setup.controller.modelLocations().scrollerMap = nullptr;
    _openedListener = {};
    // Stops a slide begun by moveHiddenLayer(), which has this container as its target.
    clock().removeWithTarget(_skyContainer.get());
    _locations.clear();
    _scroller.reset();
    _sky.reset();
    _layer->removeFromParent(true);
    _layer = _pointsLayer = _skyContainer = nullptr;
}

// Runs on first assignment and again for each opening, when the new sky takes the place of the old
// one. Index 0 keeps it behind the lands, and the model's pointer is set anew.
void Map::createHiddenLayer() {
    _sky = makeComponent<HiddenLayer>();
    _layer->remove(_skyContainer.get(), true);
    _layer->insert(_skyContainer = std::make_shared<Container>(), 0);
    _skyContainer->setName("mapHiddenContainer");
    _sky->initialize(_setup.pack, _skyContainer);
    _setup.controller.modelLocations().hiddenLayer = _sky.get();
    if (!_sky->viewObject())
        Log::error(LOG, "createHiddenLayer ERROR");
}

void Map::createLocations() {
    float y = 0;
    for (int id = _setup.controller.modelLocations().totalLocations(); id > 0; --id) {
        Log::log(LOG, "createLocations idLocation", id);
        const auto land =
            _locations.emplace_back(makeComponent<LocationMap>(_setup, id, y, _layer, _pointsLayer));
        // Measured while the land is still a placeholder, so spacing follows the constants and not
        // the drawing. With three lands, 3 lies at 0, 2 at 2350 - 758 = 1592 and 1 at 3184.
        y += land->view()->height() - OVERLAP;
        keep(land->on(LocationMap::BUILT, [this] {
            putInOrder();
            centreOnPlayer();
        }));
        // Comes after the listener, since BUILT can be dispatched within this call.
        land->buildIfAtHand();
    }
}

LocationMap* Map::location(int id) const {
    const auto found =
        std::ranges::find_if(_locations, [id](const auto& land) { return land->idLocation == id; });
    return found == _locations.end() ? nullptr : found->get();
}

// This happens once, as soon as the player's land is built.
void Map::centreOnPlayer() {
    const LocationModel& model = _setup.controller.modelLocations();
    const int level = std::min(model.playerLevel, model.maxlevel());
    const LocationMap* land = location(model.getLocationByLevel(level));
    const MapPoint* point = land ? land->point(level) : nullptr;
    // The flag is taken only once a point is found, so lands built earlier without the player
    // don't use up the one centring.
    if (point && !std::exchange(_isCentred, true))
        _scroller->moveToPlayerPoint(*point->viewObject());
}

void Map::keepBuilt(const std::vector<int>& pool) {
    constexpr size_t MOST_BUILT = 4;
    // A larger pool is ignored as a whole: nothing is loaded or released.
    if (pool.size() > MOST_BUILT)
        return;
    for (const auto& land : _locations) {
        const bool isWanted = std::ranges::count(pool, land->idLocation) > 0;
        if (!isWanted && !land->isFake()) {
            Log::log(LOG, "removeLocationAsset id:", land->idLocation);
            land->release();
        } else if (isWanted && land->isFake() && !land->isLoading()) {
            Log::log(LOG, "loadLocationAssets id:", land->idLocation);
            land->load();
        }
    }
    // A released land has just added its placeholder again, which must go back behind the built
    // lands.
    putInOrder();
}

// From the back: the sky, the placeholders, the built lands from the top down, the points.
void Map::putInOrder() {
    // Adding a child again moves it to the front. _locations runs from the top down, so each built
    // land covers the lower edge of the one above it.
    for (const auto& land : _locations)
        if (!land->isFake())
            _layer->add(land->viewObject());
    _layer->add(_pointsLayer);
}

void Map::onAppResize() {
    if (_scroller)
        _scroller->onUpdate();
}

void Map::onUpdate() {
    onAppResize();
    updateLocations();
}

void Map::updateLocations(bool isOpenNewLocation) {
    Log::log(LOG, "updateLocations isOpenNewLocation", isOpenNewLocation);
    if (!_layer)
        return;
    // True only on the first ordinary update after an opening, which gives the points and the
    // scrolling back.
    if (std::exchange(_isOpenNewLocation, isOpenNewLocation) && !isOpenNewLocation) {
        _setup.controller.isPointsLocked = false;
        _scroller->isScrollEnabled = true;
    }
    if (!isOpenNewLocation) {
        for (const auto& land : _locations)
            land->update();
        return;
    }
    createHiddenLayer();
    _openedListener = _setup.controller.on(MapControllerEvent::LOCATION_LOADED,
                                           [this](const IMapLocation* opened) { moveHiddenLayer(*opened); });
    _scroller->isScrollEnabled = false;
    loadOriginalLocation();
}

// The controller brings the new land, so there is nothing to wait for here and the player may scroll again.
void Map::loadOriginalLocation() {
    if (std::exchange(_lockLoad, true))
        return;
    Log::log(LOG, "loadOriginalLocation");
    _lockLoad = false;
    _scroller->isScrollEnabled = true;
}

void Map::moveHiddenLayer(const IMapLocation& opened) {
    constexpr double SECONDS = 3;
    Log::log(LOG, "moveHiddenLayer newLocation.idLocation", opened.idLocation, "mapHiddenContainer.x",
             _skyContainer->x());
    // The sky's resting place after the slide: a land at x 0 and 1800 wide gives 1745. A land
    // without a view counts as having no width.
    const float end = opened.x() + (opened.view() ? opened.view()->width() : 0) - SHIFT_MAP_WEB;
    tween(clock(), _skyContainer, SECONDS)
        .to(X, _skyContainer->x() + _skyContainer->width())
        .onComplete(forView([this, end] {
            _skyContainer->setX(end);
            // Leads to updateLocations(false), which ends the opening.
            onUpdate();
        }));
    _openedListener = {};
}

}
