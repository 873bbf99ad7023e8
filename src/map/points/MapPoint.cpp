/*
 * Draws one level from its progress and passes a touch on to the map. checkAvailability() derives
 * visibility, transparency and background from the branches and the stars, and showStars() shows
 * the stars that were won, up to the limit _mostStars. That limit lets a win be replayed:
 * hideStars() sets it to 0, each dropStar() raises it, and createStars() lifts it at the end. The
 * glow is separate and lives on the clock until it is removed.
 */
#include "map/points/MapPoint.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/LevelTitle.h"
#include "game/LevelsModel.h"
#include "map/MapBranchesModel.h"
#include "map/MapController.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"
#include "platform/text/Text.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"

static constexpr const char* STARS[] = {"Star_1", "Star_2", "Star_3"};

MapPoint::MapPoint(int level, Rect slot) : _level(level), _slot(slot) {
    setViewClassName("CommonElements.Point");
    viewOptions.isScale = false;
}

bool MapPoint::isBonus() const {
    return _level > LevelsModel::MIN_LEVEL;
}

bool MapPoint::isOfEvent() const {
    return _level > LevelsModel::MIN_BONUS_LOCATION_LEVEL;
}

void MapPoint::assignView() {
    // A locked point is half transparent. Its socket keeps the road from showing through.
    if ((_socket = assetManager()->getImage("PointSocket"))) {
        _socket->setTouchable(false);
        viewContainer()->insert(_socket, 0);
    }
    const bool isSecret = isBonus() && !isOfEvent();
    part("PointBg").setVisible(!isSecret);
    part("PointSecretBg").setVisible(isSecret);
    text("tfPointLevel.txt").setText(std::to_string(shownLevelNumber(_level)));
    viewObject()->setPressable(true);
    keep(viewObject()->on(DisplayObject::TOUCH, [this](const Touch& touch) { touched(touch); }));
    checkAvailability();
    showStars();
}

void MapPoint::unassignView() {
    removeLevelPulseContainer();
    // The member is emptied along with the removal, so a later check does not touch a socket that
    // is gone.
    if (_socket)
        std::exchange(_socket, nullptr)->removeFromParent(true);
}

void MapPoint::checkAvailability() {
    const auto& branches = *getModel<MapBranchesModel>();
    // Points of the main path and of events are there in any case; a secret one appears only once
    // its branch is available.
    const bool isThere =
        !isBonus() || isOfEvent() || branches.isAvailableMapBranch(MapBranchesModel::branchOf(_level));
    _enabled = branches.isLevelOpen(_level);
    viewObject()->setVisible(isThere && !_isHidden);
    viewObject()->setAlpha(_enabled ? 1 : 0.5f);
    // An open level without stars gets the background of the next one, an open level with stars
    // gets their places, and a locked level gets neither.
    part("PointNextBg").setVisible(_enabled && stars() == 0);
    part("StarPlaces").setVisible(_enabled && stars() > 0);
    if (_socket)
        _socket->setVisible(viewObject()->visible() && !_enabled);
}

void MapPoint::update() {
    checkAvailability();
    showStars();
}

void MapPoint::setVisibility(bool isVisible) {
    _isHidden = !isVisible;
    checkAvailability();
}

void MapPoint::touched(const Touch& touch) {
    auto& map = *getController<MapController>();
    // The end of a drag over the map also ends a touch, so nothing is selected while the map is
    // moved.
    if (touch.phase != TouchPhase::ENDED || touch.cancelled || !_enabled || map.mapIsMoved())
        return;
    Log::log(LOG, this, _level);
    // A touch counts only while the lobby or an event's location is shown. It has been logged by
    // then in either case.
    if (!screenManager()->shows<Lobby, EventLocation>())
        return;
    audioManager()->playSound(AudioName::BUTTON_CLICK);
    map.mapPointSelected(_level);
}

// Stars

int MapPoint::stars() const {
    const auto progress = getModel<LevelsModel>()->getLevelProgressByLevel(_level);
    // No progress counts as 0 stars, and the limit keeps the number within STARS.
    return progress ? std::min<int>(progress->stars, std::size(STARS)) : 0;
}

void MapPoint::showStars() {
    // With 3 stars won and _mostStars at 1, only the first shows, so an update() during the drop
    // does not reveal the others early.
    const int count = std::min(stars(), _mostStars);
    for (int number = 0; number < std::ssize(STARS); ++number)
        part(STARS[number]).setVisible(number < count);
}

void MapPoint::hideStars() {
    _mostStars = 0;
    showStars();
}

void MapPoint::createStars(std::function<void()> onComplete) {
    hideStars();
    // Three stars start at 0, 0.5 and 1 second, and onComplete is due at 1 second, when the last
    // star starts to fall. With one star or none it is due without delay.
    const int count = stars();
    for (int number = 0; number < count; ++number)
        clock().call(number * STAR_SECONDS, forView([this, number] { dropStar(number); }));
    clock().call(std::max(0, count - 1) * STAR_SECONDS, forView([this, onComplete = std::move(onComplete)] {
                     _mostStars = std::size(STARS);
                     if (onComplete)
                         onComplete();
                 }));
}

void MapPoint::dropStar(int number) {
    _mostStars = number + 1;
    DisplayObject& star = part(STARS[number]);
    // The scale is read before it is doubled, because the star must shrink back to the size in its
    // drawing.
    const float scale = star.scaleX();
    star.setVisible(true);
    star.setScale(2 * scale);
    tween(clock(), star.shared_from_this(), STAR_SECONDS / 2, Ease::OUT_BOUNCE).to(SCALE, scale);
}

// Marks

void MapPoint::initLevelPulseContainer(bool force) {
    constexpr float FRAMES_PER_SECOND = 20;
    constexpr double FADE_SECONDS = 0.5;
    if (!force && _level != getController<PlayerController>()->mePlayerModel().level())
        return;
    // An earlier glow goes first, so repeated calls leave only one. If the animation is not found,
    // the point is left without a glow.
    removeLevelPulseContainer();
    if (!(_pulse = assetManager()->getFrameAnimation("anim_point", FRAMES_PER_SECOND)))
        return;
    _pulse->setBlend(Blend::ADD);
    _pulse->setPosition(Point{-16, -66} * Device::qualityCoeff());
    _pulse->setTouchable(false);
    _pulse->setAlpha(0);
    displayContainer()->insert(_pulse, 0);
    // The clock has to drive the clip for its frames to advance, so removeLevelPulseContainer()
    // must take it off there as well as from the display.
    clock().add(_pulse);
    tween(clock(), _pulse, FADE_SECONDS).to(ALPHA, 1);
}

void MapPoint::removeLevelPulseContainer() {
    if (!_pulse)
        return;
    clock().remove(_pulse.get());
    std::exchange(_pulse, nullptr)->removeFromParent(true);
}
