/*
 * Swaps one land between a flat placeholder and its built view. A build uses the map's own pack if
 * the drawing is there, else requests a separate one, and ends by dispatching BUILT; release()
 * goes the other way. The points leave the land's view for a layer shared by all lands, so they
 * are placed and removed apart from the rest. The spinner doubles as the loading flag, and a
 * missing view marks the land as fake.
 */
#include "attic/vertical/LocationMap.h"

#include "core/Log.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/SpinnerManager.h"
#include "map/FriendListPanelController.h"
#include "platform/display/Image.h"
#include "player/PlayerController.h"
#include "resource/ResourceManager.h"

namespace vertical {

LocationMap::LocationMap(MapSetup setup, int id, float y, std::shared_ptr<Container> layer,
                         std::shared_ptr<Container> pointsLayer)
    : _setup(std::move(setup)),
      _pointsLayer(std::move(pointsLayer)),
      _fakeQuad(std::make_shared<Quad>(WIDTH, id == 1 ? FIRST_LOCATION_HEIGHT : LOCATION_HEIGHT, 0x3d2c57)) {
    idLocation = id;
    setViewClassName("VerticalLocation" + std::to_string(id));
    viewOptions.isScale = false;
    _fakeQuad->setY(y);
    // Must come before setViewContainer(), which moves the layer away.
    layer->add(_fakeQuad);
    setViewContainer(std::move(layer));
}

// Both the drawing and the puppets must be there, and then load() takes its first branch and
// builds without a request. For id 3 it looks for VerticalLocation3 and
// Location3Animations_skeleton.
void LocationMap::buildIfAtHand() {
    const std::string animations = LocationAnimation::nameOf(idLocation);
    if (!_setup.pack->getTextureAtlas(viewClassName()))
        return Log::warn("map", viewClassName(), "no location texture");
    if (!_setup.pack->getObject(animations + "_skeleton"))
        return Log::warn("map", animations, "no locationAnimations texture");
    load();
}

void LocationMap::load() {
    constexpr int TRIES = 3;
    if (_setup.pack->getTextureAtlas(viewClassName())) {
        setAssetManager(_setup.pack);
        return build();
    }
    _spinner = spinnerManager()->show(viewClassName());
    requestPack(TRIES);
}

// A pack that comes without its pictures is asked for again. After the last try the placeholder stays.
void LocationMap::requestPack(int triesLeft) {
    setAssetManager(nullptr);
    // Requests go out at 3, 2 and 1 tries left; 0 gives up. Dropping the spinner makes isLoading()
    // false again, so a later load() can start afresh.
    if (triesLeft == 0) {
        _spinner.reset();
        return Log::error("map", viewClassName(), "can't be loaded");
    }
    Log::log("map", "requesting the pack", viewClassName());
    setAssetManager(resourceManager()->getAssetManagerByPackName(viewClassName()));
    assetManager()->load(_alive.guard([this, triesLeft] {
        // The callback alone doesn't mean success: without the atlas the try counts as failed.
        if (assetManager()->getTextureAtlas(viewClassName()))
            return build();
        // The pack is still calling back, so it is given back a moment later.
        clock().call(0, _alive.guard([this, triesLeft] { requestPack(triesLeft - 1); }));
    }));
}

void LocationMap::build() {
    _spinner.reset();
    if (checkCreateView())
        dispatch(BUILT);
}

void LocationMap::release() {
    // The view goes before the pack it was built from. The placeholder has kept its y, so it
    // returns to the same place.
    disposeView();
    setAssetManager(nullptr);
    viewContainer()->add(_fakeQuad);
}

void LocationMap::update() {
    if (_points)
        _points->update();
}

void LocationMap::assignView() {
    viewObject()->setY(_fakeQuad->y());
    _fakeQuad->removeFromParent();
    attach(makeComponent<LocationAnimation>(assetManager(), viewClassName(), idLocation))
        .setViewObject(viewObject());
    const auto points = getViewChildByPath("Points_" + std::to_string(idLocation));
    if (!points)
        return;
    _pointsLayer->add(points);
    // The points no longer inherit the view's offset, so it is added here: points at 40 in a view
    // at 1592 come to lie at 1632.
    points->setY(points->y() + viewObject()->y());
    _points = makeComponent<MapPoints>(_setup);
    _points->setViewObject(points);
    keep(points->on(DisplayObject::TOUCH, [this](const Touch& touch) { touched(touch); }));
    addPlayer();
    addFriends();
}

void LocationMap::unassignView() {
    // _hovered and the avatar point into _points, so they are let go before it. The hold goes too,
    // or a walk cut short would leave touches locked.
    _hovered = nullptr;
    _touchHold.reset();
    _avatar.reset();
    // The container hangs in the shared layer, not in the view, so it has to be removed by hand.
    // It is fetched first because resetting _points loses the way to it.
    if (const auto points = _points ? _points->viewObject() : nullptr) {
        _points.reset();
        points->removeFromParent(true);
    }
}

void LocationMap::addPlayer() {
    const LocationModel& model = _setup.controller.modelLocations();
    const int level = _setup.controller.playerLevel();
    MapPoint* target = point(std::min(level, model.maxlevel()));
    if (!target)
        return;
    _avatar = makeComponent<MapAvatarController>(_setup);
    _avatar->setViewObject(_points->viewObject());
    // Both listeners must be in place before moveToMapPoint(), which can dispatch the first event
    // before it returns.
    keep(_avatar->on(MapAvatarController::MAP_AVATAR_IS_MOVED,
                     [this] { _touchHold = systemManager()->touchLock().hold("the avatar's walk"); }));
    keep(_avatar->on(MapAvatarController::MAP_AVATAR_IS_STOPED, [this] {
        _touchHold.reset();
        audioManager()->playSound(AudioName::OPEN_POINT);
    }));

    // At level 12 the avatar starts on 11 and walks to 12. At level 61 of 60 both points are 60,
    // so it stays in place and only the stars play.
    if (MapPoint* previous = point(level - 1)) {
        previous->hideStars();
        _avatar->startOnMapPoint(*previous, true);
        _avatar->moveToMapPoint(*target, level > model.maxlevel());
        return;
    }
    // The previous level lies in another land, so there is no walk from it.
    _avatar->startOnMapPoint(*target, false);
    if (model.beginsLocation(level))
        _avatar->stayToMapPoint(*target);
}

void LocationMap::addFriends() {
    for (const std::string& id : getController<FriendListPanelController>()->friends()) {
        const PlayerModel* player = getController<PlayerController>()->getFriendModelBySocialID(id);
        if (MapPoint* place = player && player->isInGame ? point(player->level()) : nullptr)
            place->addFriend(*player);
    }
}

void LocationMap::touched(const Touch& touch) {
    if (touch.phase == TouchPhase::HOVER || touch.phase == TouchPhase::BEGAN) { // a finger never hovers
        MapPoint* hovered = _points->pointUnder(touch);
        if (_hovered && _hovered != hovered)
            _hovered->highlightHoveredLevel(false);
        if ((_hovered = hovered))
            _hovered->highlightHoveredLevel(true);
    }
    // The level is the one found at the last HOVER or BEGAN, not the one under the finger as it
    // lifts.
    if (touch.phase != TouchPhase::ENDED || touch.cancelled || !_hovered || !_hovered->enabled() ||
        _setup.controller.mapIsMoved())
        return;
    Log::log("map", "LevelMap click idLevel", _hovered->idLevel());
    audioManager()->playSound(AudioName::BUTTON_CLICK);
    _hovered->highlightHoveredLevel(false);
    _setup.controller.mapPointSelected(_hovered->idLevel());
}

}
