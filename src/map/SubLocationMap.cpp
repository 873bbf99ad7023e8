/*
 * Loads a location's pack, sets its drawing behind the rest of the layer and fills it with level
 * points, the player's avatar and friends. LevelsModel::unlockLevel ties the steps together: while
 * it is not 0, a win still has to be played. addPlayer turns it into a Way for the avatar, and
 * walkEnded sets it back to 0, so the same win is not played twice.
 */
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
    // Loading may end after this object is gone, so the callback is guarded. The spinner is
    // released before READY, so listeners don't find it still held.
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
    // The player comes before the friends, because showFriends passes the player's avatar on to
    // their controller.
    addPlayer();
    showFriends();
    keep(getController<FriendListPanelController>()->on(FriendListPanelController::CENTER_DATA_CHANGED,
                                                        [this] { showFriends(); }));
}

// A walk that is cut short counts as done, so that it is not repeated on the next visit.
void SubLocationMap::unassignView() {
    _friends.reset();
    // Only a location that has the player ends the walk; another one leaves unlockLevel alone and
    // so doesn't use up the win.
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

std::shared_ptr<MapPoint> SubLocationMap::home() const {
    // A player who has finished everything stays on the last point: at level 61 with a final level
    // of 60, the avatar stands on 60.
    return pointOf(std::min(playerLevel(), finalLevel()));
}

// After a win of this device's the avatar walks by itself.
bool SubLocationMap::isAvatarBehind() const {
    return viewObject() && getModel<LevelsModel>()->unlockLevel == 0 && home() != _lastHome;
}

std::optional<float> SubLocationMap::playerX() const {
    const auto point = _player ? home() : nullptr;
    if (!point || !point->viewObject())
        return std::nullopt;
    return point->viewObject()->bounds(viewObject().get()).center().x;
}

// Take unlocked level 12 with the player at 12. If points 11 and 12 are both here, the avatar
// walks from 11 to 12. If only 12 is here, a new land opens; if only 11 is, its stars fall and
// there is no walk. An unlocked main-path level other than the player's own is old news, so the
// avatar stands.
SubLocationMap::Way SubLocationMap::wayAfterWin(int unlockedLevel) {
    const auto home = this->home();
    const bool isOfMainPath = unlockedLevel < LevelsModel::MIN_LEVEL;
    if (unlockedLevel == 0 || (isOfMainPath && unlockedLevel != playerLevel()))
        return {Way::STAND, home};
    const auto won = _points->getPointByLevelId(unlockedLevel - 1);
    const auto next = _points->getPointByLevelId(unlockedLevel);
    if (!won)
        return {next && isOfMainPath ? Way::OPEN : Way::STAND, home};
    // After the last level of a bonus path there is no next point, so the avatar walks back to the
    // player's home if that is here.
    const auto goal = next ? next : home;
    if (!goal || goal == won)
        return {Way::STARS, won};
    return {Way::WALK, won, {.to = goal}};
}

void SubLocationMap::addPlayer() {
    // Recorded even when no avatar is added, since isAvatarBehind compares against it.
    _lastHome = home();
    Way way = wayAfterWin(getModel<LevelsModel>()->unlockLevel);
    if (!way.from)
        return;
    _player = makeComponent<MapAvatarController>(assetManager(), [this] { return mayWalk(); });
    attach(_player).setViewObject(_points->viewObject());
    // Both subscriptions come before the avatar is set going, so a start that is reported at once
    // isn't missed.
    keep(_player->on(MapAvatarController::MAP_AVATAR_IS_MOVED, [this] { walkStarted(); }));
    keep(_player->on(MapAvatarController::MAP_AVATAR_IS_STOPED, [this] {
        walkEnded();
        _lastHome = home();
        audioManager()->playSound(AudioName::OPEN_POINT);
    }));

    // The point where the avatar will end up pulses, unless its level has already been completed.
    MapPoint& goal = way.walk.to ? *way.walk.to : *way.from;
    if (!getModel<LevelsModel>()->isLevelCompleted(goal.idLevel()))
        goal.initLevelPulseContainer(true);
    const bool isNews = way.deed == Way::STARS || way.deed == Way::WALK;
    if (isNews)
        way.from->hideStars();
    _player->startOnMapPoint(way.from, isNews ? !way.from->isBonus() : playerLevel() > finalLevel());
    if (way.deed == Way::STARS)
        _player->dropStars();
    else if (way.deed == Way::OPEN)
        _player->stayToMapPoint();
    else if (way.deed == Way::WALK)
        _player->moveToMapPoint(std::move(way.walk));
}

// Touches and the back key stay locked until walkEnded, which also runs when the view goes in the
// middle of a walk.
void SubLocationMap::walkStarted() {
    _touchHold = systemManager()->touchLock().hold("the avatar's walk");
    _backHold = getController<BackKey>()->hold("the avatar's walk");
}

void SubLocationMap::walkEnded() {
    getModel<LevelsModel>()->unlockLevel = 0;
    _touchHold = _backHold = nullptr;
}

// After a login the map is there before the friends are, and later they come further.
void SubLocationMap::showFriends() {
    std::vector<const PlayerModel*> here;
    std::vector<std::pair<std::string, int>> places;
    for (const std::string& id : getController<FriendListPanelController>()->friends()) {
        const PlayerModel* player = getController<PlayerController>()->getFriendModelBySocialID(id);
        if (!player || !player->isInGame || !_points->getPointByLevelId(player->level()))
            continue;
        here.push_back(player);
        places.emplace_back(id, player->level());
    }
    // Unchanged friends keep their avatars. If one moves from level 14 to 15, the pairs differ and
    // all avatars are made anew.
    if (_friends && places == _friendsPlaces)
        return;
    _friendsPlaces = std::move(places);
    _friends = makeComponent<AvatarsMouseOverController>(assetManager(),
                                                         [this](int level) { return pointOf(level); });
    _friends->setViewObject(_points->viewObject());
    // Past the final level the player's own avatar is not handed over.
    if (_player && playerLevel() <= finalLevel())
        _friends->initializePlayerAvatar(_player->playerAvatar());
    for (const PlayerModel* player : here)
        _friends->addFriend(*player);
}
