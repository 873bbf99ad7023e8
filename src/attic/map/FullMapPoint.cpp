/*
 * Adds to a map point a preview card, bursts of sparks and up to two avatars of friends. The card
 * goes into the layer that holds the point, not into the point itself, so it has to be taken down
 * separately: when its hiding ends, before a new card is shown, and when the view is unassigned.
 * hidePreview starts the animation, and the HIDE_COMPLETE event that follows leads to
 * removePreview.
 */
#include "attic/map/FullMapPoint.h"

#include "attic/map/LevelPreview.h"
#include "game/LevelsModel.h"
#include "map/avatars/MapAvatars.h"
#include "match3/board/GameFieldModel.h"

void FullMapPoint::unassignView() {
    removePreview();
    _friends.clear();
    MapPoint::unassignView();
}

void FullMapPoint::showPreview() {
    constexpr float SIDE = LevelPreview::SIDE, OVERLAP = 50;
    const auto level = getModel<LevelsModel>()->getLevelById(idLevel());
    if (!level)
        return;
    removePreview();
    Container& layer = *viewContainer()->parent();
    const auto card = std::make_shared<Container>();
    card->setName("LevelPreview");
    card->setPivot({SIDE / 2, SIDE / 2});
    // The pivot is the middle of the card, so this places that middle at (50, -50) of the point's
    // view, converted by way of global coordinates because the card lives in the parent layer.
    card->setPosition(layer.toLocal(viewObject()->toGlobal({SIDE / 2, OVERLAP - SIDE})));
    layer.add(card);
    _preview = makeComponent<LevelPreview>();
    _preview->setViewObject(card);
    keep(_preview->on(LevelPreview::HIDE_COMPLETE, [this] { removePreview(); }));
    // A local board is enough, because show draws its picture at once and keeps no pointer to it.
    const GameFieldModel board(level);
    _preview->show(&board);
}

void FullMapPoint::hidePreview() {
    if (_preview && !_preview->isHiding())
        _preview->hide();
}

void FullMapPoint::removePreview() {
    if (!_preview)
        return;
    // Held here because the card is reached through _preview, which is reset before the card
    // leaves the layer.
    const auto card = _preview->viewObject();
    _preview.reset();
    card->removeFromParent(true);
}

void FullMapPoint::createShineForOpenLevel() {
    constexpr int BURSTS = 5;
    constexpr double INTERVAL = 0.1;
    // Measured once, so all five bursts, at 0 to 0.4 seconds, rise from the same place even if the
    // preview goes away in between.
    const Rect source = _preview ? _preview->viewObject()->bounds(viewContainer()->parent()) : slot();
    for (int burst = 0; burst < BURSTS; ++burst)
        clock().call(burst * INTERVAL, forView([this, source] {
                         _sparks.createParticles(*viewContainer()->parent(), *assetManager(),
                                                 "ConvertMovesToScore",
                                                 {std::trunc(source.center().x), source.y});
                     }));
}

void FullMapPoint::addFriend(const PlayerModel& player) {
    constexpr size_t MOST_FRIENDS = 2;
    if (_friends.size() == MOST_FRIENDS)
        return;
    // The number of avatars before this one, 0 or 1, which shifts the second aside from the first.
    const auto before = static_cast<float>(_friends.size());
    const auto avatar = _friends.emplace_back(makeComponent<MapFriendAvatar>(player));
    avatar->initialize(assetManager(), viewContainer());
    DisplayObject& face = *avatar->viewObject();
    if (isOfEvent()) {
        const Point corner = viewObject()->toGlobal({-100, 70});
        const bool isCutOff = corner.x < 0 || corner.y < 0;
        avatar->setSizeAvatar(slot().width / 3);
        // With the corner beyond the left or top edge, the avatars go to (25, -60) and (0, -35),
        // otherwise to (-50, 20) and (-75, 45).
        face.setPosition((isCutOff ? Point{25, -60} : Point{-50, 20}) + Point{-25, 25} * before);
    } else {
        face.setScale(0.8f);
        face.setPosition(before == 0 ? Point{-face.width() / 2, 0}
                                     : Point{face.width(), face.height()} * -0.7f);
    }
}
