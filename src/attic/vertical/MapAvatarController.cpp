/*
 * Stands the player's face on a point and walks it to the next one. A walk waits until no dialog
 * is open or queued, runs the optional reveal, plays the stars of the previous point and then
 * moves; arrival fires the salute and selects the level. The points are held as plain pointers and
 * must outlive this controller's view.
 */
#include "attic/vertical/MapAvatarController.h"

#include "framework/dialogs/DialogManager.h"
#include "platform/motion/Tween.h"

namespace vertical {

void MapAvatarController::assignView() {
    _playerAvatar = makeComponent<MapPlayerAvatar>(
        MapPlayerAvatar::Drawing{"VerticalMap.AvaPlayerPointCat", "ContainerAvatarCat", "VipAvatarCat"});
    _playerAvatar->initialize(_setup.pack, displayContainer());
}

void MapAvatarController::unassignView() {
    _dialogsListener = {};
    _tapListener = {};
    clock().removeWithTarget(_playerAvatar->viewObject().get());
    _playerAvatar.reset();
}

// Centred above the point, in this view's coordinates. A box at x 100, y 300 and 60 wide with a
// face of 50 by 70 gives 107, 230.
Point MapAvatarController::placeOn(MapPoint& point) const {
    const Rect box = point.getBounds(*viewObject());
    const DisplayObject& face = *_playerAvatar->viewObject();
    return {box.center().x - face.width() / 2 + 2, box.y - face.height()};
}

void MapAvatarController::startOnMapPoint(MapPoint& point, bool isPrevious) {
    _previous = &point;
    _playerAvatar->viewObject()->setPosition(placeOn(point));
    if (!isPrevious)
        _tapListener = point.fanFriendsOnTap(*_playerAvatar->viewObject());
}

void MapAvatarController::moveToMapPoint(MapPoint& point, bool isMaxLevel, Reveal revealBonusPoints) {
    _target = &point;
    _isMaxLevel = isMaxLevel;
    _reveal = std::move(revealBonusPoints);
    tryToMoveAvatar();
}

void MapAvatarController::stayToMapPoint(MapPoint& point) {
    _target = &point;
    clock().call(0.5, forView([this] { arrive(); }));
}

void MapAvatarController::tryToMoveAvatar() {
    if (dialogManager()->currentDialog() || !dialogManager()->showedDialogTypeArray().empty()) {
        _dialogsListener =
            dialogManager()->on(DialogManager::DIALOG_QUEUE_IS_EMPTY, [this] { tryToMoveAvatar(); });
        return;
    }
    _dialogsListener = {};
    dispatch(MAP_AVATAR_IS_MOVED);
    // The reveal is taken out before it runs, so its callback enters this method again and goes on
    // to the stars.
    if (const Reveal reveal = std::exchange(_reveal, nullptr))
        reveal(forView([this] { tryToMoveAvatar(); }));
    else if (_previous)
        _previous->createStars(true, forView([this] { walk(); }));
}

void MapAvatarController::walk() {
    const Point goal = placeOn(*_target);
    tween(clock(), _playerAvatar->viewObject(), 1, Ease::OUT)
        .to(X, goal.x)
        .to(Y, goal.y)
        .onComplete(forView([this] {
            // Beyond the last level there is nothing to select, so only the stop is reported.
            if (_isMaxLevel)
                dispatch(MAP_AVATAR_IS_STOPED);
            else
                arrive();
        }));
}

void MapAvatarController::arrive() {
    _target->addSalute();
    clock().call(0.7, forView([this] { _setup.controller.mapPointSelected(_target->idLevel()); }));
    _tapListener = _target->fanFriendsOnTap(*_playerAvatar->viewObject());
    dispatch(MAP_AVATAR_IS_STOPED);
}

}
