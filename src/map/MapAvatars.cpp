/*
 * Places faces at the points of a land and scales them to the slot of the point. The player's
 * avatar stands at one point and can walk to another once the stars of the first have fallen.
 * MapFriends groups the friends by level, shows one for a level and puts up to two more above it
 * on a touch. The touch listeners of the avatars and of the stage share _isTouched, which tells a
 * touch on a face from one elsewhere.
 */
#include "map/MapAvatars.h"

#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/widgets/ImageLoader.h"
#include "platform/display/Stage.h"
#include "platform/motion/Tween.h"
#include "player/PlayerController.h"

// The player

MapPlayerAvatar::MapPlayerAvatar() {
    setViewClassName("CommonElements.AvatarMap");
    viewOptions.isScale = false;
}

void MapPlayerAvatar::assignView() {
    const MePlayerModel& player = getController<PlayerController>()->mePlayerModel();
    attach<ImageLoader>("ContainerAvatar").setUrl(player.photoBigURL());
    part("WebAvatarMap").setVisible(false);
    part("VipAvatarMap").setVisible(player.isVIP());
}

// Gives the top left corner, centred over the slot. Raised, the avatar ends at the slot's top
// edge; otherwise it reaches 0.4 of its height into it. With a height of 100 and a slot at y 200,
// that is y 100 or 140.
Point MapPlayerAvatar::placeAt(const MapPoint& point, bool isRaised) const {
    const Rect slot = point.slot();
    return {slot.center().x - viewObject()->width() / 2,
            slot.y - viewObject()->height() * (isRaised ? 1 : 0.6f)};
}

void MapPlayerAvatar::stand(const MapPoint& point, bool isRaised) {
    const Rect slot = point.slot();
    // The scale must be set before the position, because placeAt reckons with the size of the
    // view.
    viewObject()->setScale(0.75f * slot.width / viewObject()->ownBounds().width);
    viewObject()->setPosition(placeAt(point, isRaised));
}

void MapPlayerAvatar::walk(MapPoint& from, const MapPoint& to, std::function<void()> arrived) {
    // The goal is worked out now, with the avatar's present size, so stand must have scaled it
    // before. The tween starts only when createStars reports its end, which it also does for a
    // level without stars.
    from.createStars(forView([this, goal = placeAt(to, false), arrived = std::move(arrived)] {
        constexpr double WALK_SECONDS = 1;
        tween(clock(), viewObject(), WALK_SECONDS, Ease::OUT)
            .to(X, goal.x)
            .to(Y, goal.y)
            .onComplete(forView(arrived));
    }));
}

// Friends

MapFriendAvatar::MapFriendAvatar(const PlayerModel& player) : _player(player) {
    setViewClassName("CommonElements.AvatarFriendMap");
    viewOptions.isScale = false;
}

void MapFriendAvatar::assignView() {
    attach<ImageLoader>("ContainerAvatar").setUrl(_player.photoBigURL());
    part("VipAvatar").setVisible(_player.isVIP());
}

void MapFriendAvatar::stand(const MapPoint& point, bool isPassed, int above) {
    const Rect slot = point.slot();
    viewObject()->setScale(slot.width / 2 / viewObject()->ownBounds().width);
    // The lowest friend ends at base, and one further up stands a whole height higher. For a level
    // not passed, a slot at y 300 that is 60 high and a height of 40, base is 320, so above 0
    // gives y 280 and above 1 gives 240.
    const float height = viewObject()->height(), base = isPassed ? slot.y : slot.y + slot.height / 3;
    viewObject()->setPosition(
        {slot.center().x - viewObject()->width() / 2, base - height * static_cast<float>(above + 1)});
}

static int levelOfPlayer() {
    return SystemManager::getInstance()->getController<PlayerController>()->mePlayerModel().level();
}

// Keeps a reference to the points and bare pointers to the friends' models, so both must outlive
// this object.
MapFriends::MapFriends(Pack pictures, const MapPoints& points, const MapPlayerAvatar* me)
    : _pictures(std::move(pictures)),
      _points(points),
      _playerLevel(levelOfPlayer()) {
    const SystemManager& systemManager = *SystemManager::getInstance();
    // Friends whose level has no point in this land are left out here, which is why show may use
    // the point without asking whether it exists.
    for (const auto& player : systemManager.getController<PlayerController>()->friendPlayerModelVec())
        if (player->isInGame && _points.getPointByLevelId(player->level()))
            _atLevel[player->level()].push_back(player.get());
    // Friends at the player's own level get no face of their own at first; they appear on a touch
    // of the player's avatar.
    for (const auto& [level, friends] : _atLevel)
        if (level != _playerLevel) {
            _shown.push_back(show(*friends.front(), 0));
            listen(*_shown.back()->viewObject(), level);
        }
    if (me)
        listen(*me->viewObject(), _playerLevel);
    // This relies on the avatar's listener running before that of the stage: the avatar sets the
    // flag, and the stage clears it and leaves the faces alone. Level 0 has no point, so
    // showOthers(0) only removes.
    if (systemManager.stage())
        _listeners.push_back(systemManager.stage()->on(DisplayObject::TOUCH, [this](const Touch& touch) {
            if (touch.phase == TouchPhase::BEGAN && !std::exchange(_isTouched, false))
                showOthers(0);
        }));
}

std::shared_ptr<MapFriendAvatar> MapFriends::show(const PlayerModel& player, int above) {
    auto avatar = makeComponent<MapFriendAvatar>(player);
    avatar->initialize(_pictures, _points.displayContainer());
    avatar->stand(*_points.getPointByLevelId(player.level()), player.level() < _playerLevel, above);
    return avatar;
}

void MapFriends::listen(DisplayObject& avatar, int level) {
    _listeners.push_back(avatar.on(DisplayObject::TOUCH, [this, level](const Touch& touch) {
        if (touch.phase != TouchPhase::BEGAN)
            return;
        _isTouched = true;
        showOthers(level);
    }));
}

// Two more at most. A touch anywhere else sends them away again.
void MapFriends::showOthers(int level) {
    constexpr size_t MAX_OTHERS = 2;
    // The old faces go first, so those of one level at most are opened at a time.
    for (const auto& avatar : std::exchange(_others, {}))
        avatar->dispose();
    const auto found = _atLevel.find(level);
    if (found == _atLevel.end())
        return;
    // Elsewhere the friend at index 0 is shown already, so the others begin at 1. At the player's
    // level none is shown yet, so they begin at 0. Either way the first one added stands at above
    // 1, over the face that was touched.
    const size_t first = level == _playerLevel ? 0 : 1;
    for (size_t index = first; index < std::min(found->second.size(), first + MAX_OTHERS); ++index)
        _others.push_back(show(*found->second[index], static_cast<int>(index - first + 1)));
}
