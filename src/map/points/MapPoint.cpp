#include "map/points/MapPoint.h"

#include "core/Log.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/LevelTitle.h"
#include "game/LevelsModel.h"
#include "map/MapBranchesModel.h"
#include "map/MapController.h"
#include "map/avatars/MapAvatars.h"
#include "map/points/LevelPreview.h"
#include "match3/board/GameFieldModel.h"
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
    removePreview();
    _friends.clear();
    if (_socket)
        std::exchange(_socket, nullptr)->removeFromParent(true);
}

void MapPoint::checkAvailability() {
    bool isThere = true;
    if (isBonus()) {
        const auto& branches = *getModel<MapBranchesModel>();
        const int branch = MapBranchesModel::branchOf(_level);
        isThere = isOfEvent() || branches.isAvailableMapBranch(branch);
        _enabled = isThere && _level <= branches.getBranchLastCompletedLevel(branch) + 1;
    } else {
        _enabled = _level <= getController<PlayerController>()->mePlayerModel().level();
    }
    viewObject()->setVisible(isThere && !_isHidden);
    viewObject()->setAlpha(_enabled ? 1 : 0.5f);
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
    if (touch.phase != TouchPhase::ENDED || touch.cancelled || !_enabled || map.mapIsMoved)
        return;
    Log::log(LOG, this, _level);
    if (!screenManager()->shows<Lobby, EventLocation>())
        return;
    audioManager()->playSound(AudioName::BUTTON_CLICK);
    map.mapPointSelected(_level);
}

// Stars

int MapPoint::stars() const {
    const auto progress = getModel<LevelsModel>()->getLevelProgressByLevel(_level);
    return progress ? std::min<int>(progress->stars, std::size(STARS)) : 0;
}

void MapPoint::showStars() {
    const int count = _areStarsHidden ? 0 : stars();
    for (int number = 0; number < std::ssize(STARS); ++number)
        part(STARS[number]).setVisible(number < count);
}

void MapPoint::hideStars() {
    _areStarsHidden = true;
    showStars();
}

void MapPoint::createStars(std::function<void()> onComplete) {
    hideStars();
    const int count = stars();
    for (int number = 0; number < count; ++number)
        clock().call(number * STAR_SECONDS, forView([this, number] { dropStar(number); }));
    clock().call(std::max(0, count - 1) * STAR_SECONDS, forView([this, onComplete = std::move(onComplete)] {
                     _areStarsHidden = false;
                     if (onComplete)
                         onComplete();
                 }));
}

void MapPoint::dropStar(int number) {
    DisplayObject& star = part(STARS[number]);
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
    removeLevelPulseContainer();
    if (!(_pulse = assetManager()->getFrameAnimation("anim_point", FRAMES_PER_SECOND)))
        return;
    _pulse->setBlend(Blend::ADD);
    _pulse->setPosition({-16, -66});
    _pulse->setTouchable(false);
    _pulse->setAlpha(0);
    displayContainer()->insert(_pulse, 0);
    clock().add(_pulse);
    tween(clock(), _pulse, FADE_SECONDS).to(ALPHA, 1);
}

void MapPoint::removeLevelPulseContainer() {
    if (!_pulse)
        return;
    clock().remove(_pulse.get());
    std::exchange(_pulse, nullptr)->removeFromParent(true);
}

void MapPoint::showPreview() {
    constexpr float SIDE = LevelPreview::SIDE, OVERLAP = 50;
    const auto level = getModel<LevelsModel>()->getLevelById(_level);
    if (!level)
        return;
    removePreview();
    Container& layer = *viewContainer()->parent();
    const auto card = std::make_shared<Container>();
    card->setName("LevelPreview");
    card->setPivot({SIDE / 2, SIDE / 2});
    card->setPosition(layer.toLocal(viewObject()->toGlobal({SIDE / 2, OVERLAP - SIDE})));
    layer.add(card);
    _preview = makeComponent<LevelPreview>();
    _preview->setViewObject(card);
    keep(_preview->on(LevelPreview::HIDE_COMPLETE, [this] { removePreview(); }));
    const GameFieldModel board(level);
    _preview->show(&board);
}

void MapPoint::hidePreview() {
    if (_preview && !_preview->isHiding())
        _preview->hide();
}

void MapPoint::removePreview() {
    if (!_preview)
        return;
    const auto card = _preview->viewObject();
    _preview.reset();
    card->removeFromParent(true);
}

void MapPoint::createShineForOpenLevel() {
    constexpr int BURSTS = 5;
    constexpr double INTERVAL = 0.1;
    const Rect source = _preview ? _preview->viewObject()->bounds(viewContainer()->parent()) : _slot;
    for (int burst = 0; burst < BURSTS; ++burst)
        clock().call(burst * INTERVAL, forView([this, source] {
                         getController<MapController>()->particles.createParticles(
                             *viewContainer()->parent(), *assetManager(), "ConvertMovesToScore",
                             {std::trunc(source.center().x), source.y});
                     }));
}

void MapPoint::addFriend(const PlayerModel& player) {
    constexpr size_t MOST_FRIENDS = 2;
    if (_friends.size() == MOST_FRIENDS)
        return;
    const auto before = static_cast<float>(_friends.size());
    const auto avatar = _friends.emplace_back(makeComponent<MapFriendAvatar>(player));
    avatar->initialize(assetManager(), viewContainer());
    DisplayObject& face = *avatar->viewObject();
    if (isOfEvent()) {
        const Point corner = viewObject()->toGlobal({-100, 70});
        const bool isCutOff = corner.x < 0 || corner.y < 0;
        avatar->setSizeAvatar(_slot.width / 3);
        face.setPosition((isCutOff ? Point{25, -60} : Point{-50, 20}) + Point{-25, 25} * before);
    } else {
        face.setScale(0.8f);
        face.setPosition(before == 0 ? Point{-face.width() / 2, 0}
                                     : Point{face.width(), face.height()} * -0.7f);
    }
}
