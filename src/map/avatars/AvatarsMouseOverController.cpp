/*
 * Gives each level one face and keeps the ids of the other friends there until somebody touches
 * it. A key in _notShown means that the level has its face already, and the list under it holds
 * those who are hidden. Touching a face fills _extras and marks it as selected; a touch that
 * begins elsewhere on the stage empties them again. Faces are placed differently on lands and in
 * events, but in both they stack upwards by their number.
 */
#include "map/avatars/AvatarsMouseOverController.h"

#include "platform/display/Stage.h"
#include "player/PlayerController.h"

// The player's own level has its key from the start, since the player is the face there. Friends
// on that level are therefore hidden until a touch.
AvatarsMouseOverController::AvatarsMouseOverController(Pack pictures, PointOf pointOf)
    : _pictures(std::move(pictures)),
      _pointOf(std::move(pointOf)),
      _playerLevel(getController<PlayerController>()->mePlayerModel().level()),
      _notShown{{_playerLevel, {}}} {}

void AvatarsMouseOverController::assignView() {
    keep(systemManager()->stage()->on(DisplayObject::TOUCH, [this](const Touch& touch) {
        if (touch.phase != TouchPhase::BEGAN || !_selected || touch.on(*_selected))
            return;
        _selected = nullptr;
        _extras.clear();
    }));
}

void AvatarsMouseOverController::unassignView() {
    _extras.clear();
    _playerAvatar = _selected = nullptr;
}

void AvatarsMouseOverController::initializePlayerAvatar(const MapPlayerAvatar& avatar) {
    _playerAvatar = avatar.viewObject();
    listen(_playerAvatar, _playerLevel);
}

void AvatarsMouseOverController::addFriend(const PlayerModel& player) {
    // Of friends A, B, C and D on level 12, added in this order, A gets the face and the others go
    // into the list. A touch on A then shows B and C.
    const auto [others, isFirst] = _notShown.try_emplace(player.level());
    if (!isFirst)
        return others->second.push_back(player.socialID());
    const auto& face = attach(createFriendAvatar(player, 0)).viewObject();
    listen(face, player.level());
    if (_playerAvatar)
        displayContainer()->add(_playerAvatar); // the player is never covered
}

std::shared_ptr<MapFriendAvatar> AvatarsMouseOverController::createFriendAvatar(const PlayerModel& player,
                                                                                int above) {
    const auto avatar = makeComponent<MapFriendAvatar>(player);
    avatar->initialize(_pictures, displayContainer());
    const auto point = _pointOf(player.level());
    if (point->isOfEvent())
        placeInEvent(*avatar, point->slot(), player.level(), above);
    else
        placeInLand(*avatar, point->slot(), player.level(), above);
    return avatar;
}

void AvatarsMouseOverController::placeInLand(MapFriendAvatar& avatar, const Rect& slot, int level,
                                             int above) const {
    // The size comes first, since the width and height read below depend on it.
    avatar.setSizeAvatar(std::trunc(slot.width / 2));
    DisplayObject& face = *avatar.viewObject();
    // On levels below the player's, faces stand on the slot's top edge, and on the others a third
    // of its height lower.
    const float base = level < _playerLevel ? slot.y : slot.y + slot.height / 3;
    // On the player's level the stack rests on the player's avatar, so its height counts. With a
    // slot at 300 that is 90 high, an avatar of 60 and friends of 40, the first friend is at 330 -
    // 60 - 40 = 230.
    const DisplayObject& lowest = level == _playerLevel && _playerAvatar ? *_playerAvatar : face;
    face.setPosition({slot.center().x - face.width() / 2,
                      base - lowest.height() - face.height() * static_cast<float>(above)});
}

// Friends come here only where an event's drawing also has a level of the lands, and none has yet.
void AvatarsMouseOverController::placeInEvent(MapFriendAvatar& avatar, const Rect& slot, int level,
                                              int above) const {
    constexpr float INDENT = 19, AVATAR_HEIGHT = 40;
    // Here the lifts are fixed. For a slot at 300 on a level below the player's, the face is at
    // 275 and the first extra at 235.
    const float lift = level < _playerLevel ? 25 : level == _playerLevel ? 45 : 0;
    avatar.viewObject()->setPosition(
        {slot.x + INDENT, slot.y - lift - AVATAR_HEIGHT * static_cast<float>(above)});
}

void AvatarsMouseOverController::listen(const std::shared_ptr<DisplayObject>& avatar, int level) {
    keep(avatar->on(DisplayObject::TOUCH, [this, avatar, level](const Touch& touch) {
        if (touch.phase != TouchPhase::BEGAN)
            return;
        // While extras are shown, another touch adds none, or they would pile up at the same
        // places.
        if (_extras.empty())
            showFriendsOnLevel(level);
        _selected = avatar;
    }));
}

void AvatarsMouseOverController::showFriendsOnLevel(int level) {
    constexpr size_t MOST_EXTRAS = 2;
    // The key exists for any face that can be touched: it was made in the constructor or when the
    // face was added.
    for (const std::string& id : _notShown[level]) {
        const PlayerModel* player = getController<PlayerController>()->getFriendModelBySocialID(id);
        // The friend is looked up afresh and skipped if unknown by now or no longer on this level.
        // The extras get the numbers 1 and 2, because 0 is the face itself.
        if (player && player->level() == level && _extras.size() < MOST_EXTRAS)
            _extras.push_back(createFriendAvatar(*player, static_cast<int>(_extras.size()) + 1));
    }
}
