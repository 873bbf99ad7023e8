#include "map/SubLocationMap.h"

#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "game/LevelsModel.h"
#include "hud/dialogs/Curtain.h"
#include "map/FriendListPanelController.h"
#include "map/MapController.h"
#include "map/avatars/AvatarsMouseOverController.h"
#include "player/PlayerController.h"
#include "resource/ConstantsAsset.h"
#include "resource/ResourceManager.h"
#include "services/BackKey.h"

SubLocationMap::SubLocationMap(const std::string& name) {
    setViewClassName(name);
    viewOptions.isScale = false;
}

int SubLocationMap::playerLevel() {
    return getController<PlayerController>()->mePlayerModel().level();
}

int SubLocationMap::finalLevel() {
    return getController<MapController>()->modelLocations().finalLevel();
}

Hold SubLocationMap::spinnerUnlessCurtain(std::string who) {
    return dialogManager()->checkShowing<Curtain>() ? nullptr : spinnerManager()->show(std::move(who));
}

void SubLocationMap::build(std::shared_ptr<Container> layer) {
    setAssetManager(
        resourceManager()->getAssetManagerByPackName(viewClassName(), {ConstantsAsset::COMMON_ELEMENTS}));
    if (!assetManager()->isLoaded())
        _spinner = spinnerUnlessCurtain(viewClassName());
    assetManager()->load(_alive.guard([this, layer = std::move(layer)] {
        initialize(assetManager(), layer);
        _spinner.reset();
        dispatch(READY);
    }));
}

void SubLocationMap::assignView() {
    viewContainer()->insert(viewObject(), 0);
    _points = makeComponent<MapPoints>(assetManager());
    attach(_points).setViewObject(getViewChildByPath("Points"));
    if (!_points->viewObject())
        return;
    addPlayer();
    addFriends();
}

// A walk that is cut short counts as done, so that it is not repeated on the next visit.
void SubLocationMap::unassignView() {
    if (std::exchange(_player, nullptr))
        walkEnded();
}

Rect SubLocationMap::size() {
    if (!viewObject())
        return {};
    const std::string land = viewClassName() + "Bg";
    return (hasPart(land) ? part(land) : *viewObject()).ownBounds();
}

void SubLocationMap::update() {
    if (viewObject())
        _points->update();
}

// The player

std::optional<float> SubLocationMap::playerX() const {
    const auto point = _player ? pointOf(std::min(playerLevel(), finalLevel())) : nullptr;
    if (!point || !point->viewObject())
        return std::nullopt;
    return point->viewObject()->bounds(viewObject().get()).center().x;
}

void SubLocationMap::addPlayer() {
    const auto target = pointOf(std::min(playerLevel(), finalLevel()));
    if (!target)
        return;
    _player = makeComponent<MapAvatarController>(assetManager(), [this] { return mayWalk(); });
    attach(_player).setViewObject(_points->viewObject());
    keep(_player->on(MapAvatarController::MAP_AVATAR_IS_MOVED, [this] { walkStarted(); }));
    keep(_player->on(MapAvatarController::MAP_AVATAR_IS_STOPED, [this] {
        walkEnded();
        audioManager()->playSound(AudioName::OPEN_POINT);
    }));

    const bool hasWon = getModel<LevelsModel>()->unlockLevel > 0 && playerLevel() > 1;
    Way way = hasWon ? findWay(target) : Way{.walk = {.to = target}};
    if (!getModel<LevelsModel>()->isLevelCompleted(way.walk.to->idLevel()))
        way.walk.to->initLevelPulseContainer(true);
    if (!way.from) {
        _player->startOnMapPoint(way.walk.to, playerLevel() > finalLevel());
        if (hasWon && getController<MapController>()->modelLocations().beginsLocation(playerLevel()))
            _player->stayToMapPoint();
        return;
    }
    way.from->hideStars();
    _player->startOnMapPoint(way.from, !way.from->isBonus());
    if (way.from == way.walk.to)
        _player->dropStars();
    else
        _player->moveToMapPoint(std::move(way.walk));
}

SubLocationMap::Way SubLocationMap::findWay(std::shared_ptr<MapPoint> target) {
    Way way{.walk = {.to = std::move(target)}};
    if (!getController<MapController>()->modelLocations().beginsLocation(playerLevel()))
        way.from = pointOf(playerLevel() - 1);
    planWay(way, getModel<LevelsModel>()->unlockLevel);
    return way;
}

void SubLocationMap::planWay(Way& way, int unlockedLevel) {
    if (unlockedLevel <= LevelsModel::MIN_LEVEL)
        return;
    if (const auto won = _points->getPointByLevelId(unlockedLevel - 1))
        way.from = won;
    if (const auto next = _points->getPointByLevelId(unlockedLevel))
        way.walk.to = next;
}

void SubLocationMap::walkStarted() {
    _touchHold = systemManager()->touchLock().hold("the avatar's walk");
    _backHold = getController<BackKey>()->hold("the avatar's walk");
}

void SubLocationMap::walkEnded() {
    getModel<LevelsModel>()->unlockLevel = 0;
    _touchHold = _backHold = nullptr;
}

void SubLocationMap::addFriends() {
    const auto avatars = makeComponent<AvatarsMouseOverController>(
        assetManager(), [this](int level) { return pointOf(level); });
    attach(avatars).setViewObject(_points->viewObject());
    if (_player && playerLevel() <= finalLevel())
        avatars->initializePlayerAvatar(_player->playerAvatar());
    _hasFaces = false;
    showFaces(*avatars);
    // After a login the map is there before the friends are.
    keep(getController<FriendListPanelController>()->on(
        FriendListPanelController::CENTER_DATA_CHANGED,
        [this, avatars = avatars.get()] { showFaces(*avatars); }));
}

void SubLocationMap::showFaces(AvatarsMouseOverController& avatars) {
    const auto& friends = getController<FriendListPanelController>()->friends();
    if (friends.empty() || std::exchange(_hasFaces, true))
        return;
    for (const std::string& id : friends) {
        const PlayerModel* player = getController<PlayerController>()->getFriendModelBySocialID(id);
        if (player && player->isInGame && _points->getPointByLevelId(player->level()))
            avatars.addFriend(*player);
    }
}
