/*
 * Moves the player's face across the map in steps that each wait for the one before: open dialogs,
 * an optional reveal, the stars, the walk, the arrival. The steps share _walk, the order being
 * carried out, and _point, where the player stands. startOnMapPoint() has to come first, because
 * the stars are created at _point. Staying skips from the dialogs to the arrival, after a short
 * pause.
 */
#include "map/avatars/MapAvatarController.h"

#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "map/MapController.h"
#include "platform/motion/Tween.h"
#include "player/DialogRequests.h"

MapAvatarController::MapAvatarController(Pack pictures, std::function<bool()> mayWalk)
    : _pictures(std::move(pictures)),
      _mayWalk(std::move(mayWalk)) {}

void MapAvatarController::assignView() {
    _avatar = makeComponent<MapPlayerAvatar>();
    _avatar->initialize(_pictures, displayContainer());
    attach(_avatar);
    // The face hides a part of its level, and means it.
    keep(_avatar->viewObject()->on(DisplayObject::TOUCH, [this](const Touch& touch) {
        // There is no point before startOnMapPoint(), though the face can be touched already.
        if (_point)
            _point->touched(touch);
    }));
}

// Gives the avatar its size for this point, and says where it stands there.
Point MapAvatarController::fitTo(const MapPoint& point, bool isRaised) {
    const Rect& slot = point.slot();
    // Sized before it is measured. For a slot 80 wide at 100, 200 and a face of 60 by 60, the
    // place is 112, 140 when raised and 112, 164 otherwise.
    _avatar->setSizeAvatar(0.75f * slot.width);
    const DisplayObject& face = *_avatar->viewObject();
    return {slot.center().x - face.width() / 2 + 2, slot.y - face.height() * (isRaised ? 1 : 0.6f)};
}

void MapAvatarController::startOnMapPoint(std::shared_ptr<MapPoint> point, bool isRaised) {
    _point = std::move(point);
    _avatar->viewObject()->setPosition(fitTo(*_point, isRaised));
}

void MapAvatarController::moveToMapPoint(Walk walk) {
    _walk = std::move(walk);
    // Called for the size alone: the face takes that of its goal now, and walk() works out the
    // place again.
    fitTo(*_walk.to, false);
    dialogManager()->whenNothingIsOpen(forView([this] { start(); }));
}

void MapAvatarController::stayToMapPoint() {
    constexpr double SECONDS = 0.5;
    // The goal is the current point and there is no callback, so arrive() treats it as an ordinary
    // arrival there.
    _walk = {.to = _point};
    dialogManager()->whenNothingIsOpen(
        forView([this] { clock().call(SECONDS, forView([this] { arrive(); })); }));
}

void MapAvatarController::dropStars() {
    dialogManager()->whenNothingIsOpen(forView([this] { _point->createStars(nullptr); }));
}

void MapAvatarController::start() {
    // Asked after the wait for dialogs, as the answer may have changed by then. On a no, neither
    // event is sent.
    if (!_mayWalk())
        return;
    dispatch(MAP_AVATAR_IS_MOVED);
    // The stars belong to the point that is being left, since _point changes only in arrive().
    const auto starsThenWalk = [this] { _point->createStars(forView([this] { walk(); })); };
    if (_walk.reveal)
        _walk.reveal(forView(starsThenWalk));
    else
        starsThenWalk();
}

void MapAvatarController::walk() {
    constexpr double SECONDS = 1;
    const Point goal = fitTo(*_walk.to, false);
    tween(clock(), _avatar->viewObject(), SECONDS, Ease::OUT)
        .to(X, goal.x)
        .to(Y, goal.y)
        .onComplete(forView([this] { arrive(); }));
}

void MapAvatarController::arrive() {
    // Emptied before the callback runs, so that a new walk begun inside it is not wiped out.
    const Walk walk = std::exchange(_walk, {});
    _point = walk.to;
    // A callback replaces the usual selection of the point. The event below is sent in either
    // case, after them.
    if (walk.onAvatarMoveComplete)
        walk.onAvatarMoveComplete();
    else if (screenManager()->shows<Lobby, EventLocation>())
        getController<MapController>()->mapPointSelected(_point->idLevel());
    dispatch(MAP_AVATAR_IS_STOPED);
}
