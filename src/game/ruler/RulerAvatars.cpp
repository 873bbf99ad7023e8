/*
 * Puts faces on the ruler: the champion at the top, the player on the moving edge and the friends
 * at their scores. UserAvatar builds one face from the drawing for the present orientation;
 * RulerAvatars places them and works out who is visible. Its showing methods need the top and
 * player faces, which assignView() makes, so the view must be set before they are called.
 */
#include "game/ruler/RulerAvatars.h"

#include "core/utils/DisplayTreeUtil.h"
#include "framework/layouts/GUIView.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/ImageLoader.h"
#include "hud/motion/BreatheEffect.h"
#include "platform/motion/Tween.h"
#include "player/PlayerController.h"

#include <numbers>

// One face

UserAvatar::UserAvatar(Type type, const Pack& pictures, Container& ruler) {
    const bool isPortrait = resizeManager()->isPortraitOrientation();
    const std::string name = std::string(isPortrait ? "ScreenGameV" : "ScreenGameH") +
                             ".Elements.ProgressBar." + (type == TOP ? "AvaChampion" : "AvaPlayer");
    _container = GUIView::create(pictures, name, {.isScale = false});
    if (!_container)
        _container = std::make_shared<Container>();
    _container->setName(type == TOP ? "topAvatar" : type == PLAYER ? "playerAvatar" : "friendAvatar");
    ruler.add(_container);
    setViewObject(_container);
    _picture = &attach<ImageLoader>("ContainerImage");
    part("VipAvatar").setVisible(false);
    if (!isPortrait || type == TOP)
        return;
    // The frame's tip points at the ruler, which now lies below it.
    DisplayObject& frame = part("Frame");
    const Point middle = part("ContainerImage").bounds(frame.parent()).center();
    // The pivot moves to the picture's middle and the position follows it, so the frame turns
    // about the picture: at (10, 10) with the middle at (40, 50) the pivot becomes (30, 40).
    frame.setPivot(middle - frame.position());
    frame.setPosition(middle);
    frame.setRotation(std::numbers::pi_v<float> / 2);
}

void UserAvatar::setModel(const PlayerModel* model) {
    _picture->setUrl(model ? model->photoBigURL() : "");
    part("VipAvatar").setVisible(model && model->isVIP());
}

void UserAvatar::breatheEffect() {
    static constexpr BreatheEffect BREATH{.delta = 0.1f};
    if (_picture->loaded())
        return BREATH.play(_container);
    _loadListener = _picture->on(ImageLoader::IMAGE_LOADED, [this] {
        // Stops after the first picture, so that a later setUrl() does not start the effect again.
        _loadListener.stop();
        BREATH.play(_container);
    });
}

// All of them

void RulerAvatars::assignView() {
    _top = makeComponent<UserAvatar>(UserAvatar::TOP, _pictures, *displayContainer());
    _top->viewObject()->setPosition(part("AvaChampion").position());
    displayContainer()->add(getViewChildByPath("CrownChampion"));
    _player = makeComponent<UserAvatar>(UserAvatar::PLAYER, _pictures, *displayContainer());
    _player->setModel(&getController<PlayerController>()->mePlayerModel());
    movePlayer(_start);
    updateVisibility();
}

void RulerAvatars::unassignView() {
    _friends.clear();
    _player = _top = nullptr;
}

// A face stands beside the ruler as far off as the drawing's own one, with its middle level with the place.
Point RulerAvatars::positionAt(Point place) {
    const DisplayObject& drawn = part("AvaPlayer");
    const Point middle = part("AvaPlayer.ContainerImage").bounds(&drawn).center();
    // Along the ruler the face is shifted back by its own middle: a place at x 200 and a middle at
    // 30 give 170. The other coordinate stays that of the drawing, y in portrait and x in
    // landscape.
    return resizeManager()->isPortraitOrientation() ? Point{place.x - middle.x, drawn.y()}
                                                    : Point{drawn.x(), place.y - middle.y};
}

void RulerAvatars::showFriends(std::span<const Friend> friends) {
    _friends.clear();
    for (const Friend& one : friends) {
        const auto avatar = makeComponent<UserAvatar>(UserAvatar::FRIEND, _pictures, *displayContainer());
        avatar->setModel(one.model);
        avatar->viewObject()->setPosition(positionAt(one.place));
        _friends.push_back({avatar, one.needScore});
    }
    // The player is added again after the friends, to lie above them.
    displayContainer()->add(_player->viewObject());
}

void RulerAvatars::dropFriendsUpTo(double stars) {
    constexpr double SECONDS = 0.7;
    // The edge calls this again and again as it moves; the flag lets a face fall once. The score
    // is tested first, so a face not yet reached keeps its flag.
    for (ProgressBarItem& item : _friends)
        if (item.needScore <= stars && std::exchange(item.needFallDown, false)) {
            const Point start = positionAt(_start);
            tween(clock(), item.avatar->viewObject(), SECONDS, Ease::IN)
                .to(X, start.x)
                .to(Y, start.y)
                .to(ALPHA, 0);
        }
}

void RulerAvatars::movePlayer(Point place) {
    _player->viewObject()->setPosition(positionAt(place));
}

void RulerAvatars::showChampion(const PlayerModel* champion, bool hasJustWon) {
    _hasChampion = champion != nullptr;
    // Once won, it stays won: a later call without the flag does not bring the player's own face
    // back.
    _hasPlayerWon |= hasJustWon;
    if (champion)
        _top->setModel(champion);
    if (hasJustWon)
        _top->breatheEffect();
    updateVisibility();
}

void RulerAvatars::setHiddenByBoss(bool isHidden) {
    _isHiddenByBoss = isHidden;
    updateVisibility();
}

// Works out all three from the flags afresh, so the calls that set these may come in either order.
void RulerAvatars::updateVisibility() {
    _top->viewObject()->setVisible(_hasChampion && !_isHiddenByBoss);
    part("CrownChampion").setVisible(_hasChampion && !_isHiddenByBoss);
    _player->viewObject()->setVisible(!_hasPlayerWon && !_isHiddenByBoss);
}
