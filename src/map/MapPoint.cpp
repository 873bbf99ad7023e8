/*
 * Turns the named places in a land's drawing into level points and keeps their look in step with
 * the player's progress. MapPoints builds a point for each place whose name holds a known level,
 * and passes updates on to them. A point works out whether it can be chosen, shows its stars and
 * hands a touch to MapController. The stars of a fresh win are held back by update and brought in
 * by createStars, which also tells the caller when it is done.
 */
#include "map/MapPoint.h"

#include "core/Log.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/LevelTitle.h"
#include "game/LevelsModel.h"
#include "map/MapBranchesModel.h"
#include "map/MapController.h"
#include "platform/text/Text.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"

#include <charconv>

static constexpr const char* STARS[] = {"Star_1", "Star_2", "Star_3"};

MapPoint::MapPoint(int level) : _level(level) {
    setViewClassName("CommonElements.Point");
    viewOptions.isScale = false;
}

bool MapPoint::isBonus() const {
    return _level > MapBranchesModel::MIN_LEVEL;
}

bool MapPoint::isOfEvent() const {
    return _level > LevelsModel::MIN_BONUS_LOCATION_LEVEL;
}

void MapPoint::assignView() {
    text("tfPointLevel.txt").setText(std::to_string(shownLevelNumber(_level)));
    keep(viewObject()->on(DisplayObject::TOUCH, [this](const Touch& touch) { touched(touch); }));
    checkAvailability();
    // showStars only switches stars on, so those in the drawing must be switched off first.
    hideStars();
    showStars();
}

void MapPoint::checkAvailability() {
    if (!isBonus()) {
        _enabled = _level <= getController<PlayerController>()->mePlayerModel().level();
    } else {
        const auto& branches = *getModel<MapBranchesModel>();
        const int branch = MapBranchesModel::branchOf(_level);
        // An event's points are visible at once, while those of a secret path stay hidden until
        // the player's level opens it.
        const bool isOpen = isOfEvent() || branches.isAvailableMapBranch(branch);
        // With 10002 as the last one won in a row, 10003 can be chosen, and 10004 is visible but
        // half transparent.
        _enabled = isOpen && _level <= branches.getBranchLastCompletedLevel(branch) + 1;
        setVisibility(isOpen);
    }
    viewObject()->setAlpha(_enabled ? 1 : 0.5f);
}

void MapPoint::update() {
    // The player's level has risen already: after winning level 12 it is 13, so levels up to 11
    // show their stars here and 12 waits for createStars.
    checkAvailability();
    // The stars of the level that was just won fall when the player's avatar leaves it.
    if (isBonus() || _level < getController<PlayerController>()->mePlayerModel().level() - 1)
        showStars();
}

int MapPoint::stars() const {
    const auto progress = getModel<LevelsModel>()->getLevelProgressByLevel(_level);
    // The cap keeps the number within STARS, which the loops use as an index. A level without
    // progress has none.
    return progress ? std::min<int>(progress->stars, std::size(STARS)) : 0;
}

void MapPoint::hideStars() {
    for (const char* star : STARS)
        part(star).setVisible(false);
}

void MapPoint::showStars() {
    for (int number = 0; number < stars(); ++number)
        part(STARS[number]).setVisible(true);
}

// The stars fall one after the other: three of them start at 0, 1 and 2 times STAR_SECONDS, and
// onComplete follows at 3 times. Without stars it is called with no delay, so a caller that waits
// for it goes on in either case.
void MapPoint::createStars(std::function<void()> onComplete) {
    for (int number = 0; number < stars(); ++number)
        clock().call(
            number * STAR_SECONDS, forView([this, number] {
                DisplayObject& star = part(STARS[number]);
                star.setVisible(true);
                // The scale at rest is read before it is doubled, as the tween has to lead back to
                // it. The tween takes half of STAR_SECONDS, so a star has settled before the next
                // one falls.
                const float scale = star.scaleX();
                star.setScale(2 * scale);
                tween(clock(), star.shared_from_this(), STAR_SECONDS / 2, Ease::OUT_BOUNCE).to(SCALE, scale);
            }));
    clock().call(stars() * STAR_SECONDS, forView(std::move(onComplete)));
}

void MapPoint::createShineForOpenLevel() {
    constexpr int BURSTS = 5;
    constexpr double INTERVAL = 0.1;
    // The bursts come at 0, 0.1, 0.2, 0.3 and 0.4 seconds. The slot is read again for each, so a
    // burst appears where the point is at that moment.
    for (int burst = 0; burst < BURSTS; ++burst)
        clock().call(burst * INTERVAL, forView([this] {
                         const Rect place = slot();
                         getController<MapController>()->particles.createParticles(
                             *viewContainer()->parent(), *assetManager(), "ConvertMovesToScore",
                             {std::trunc(place.center().x), place.y});
                     }));
}

void MapPoint::touched(const Touch& touch) {
    auto& map = *getController<MapController>();
    if (touch.phase != TouchPhase::ENDED || !_enabled || map.mapIsMoved ||
        !screenManager()->shows<Lobby, EventLocation>())
        return;
    Log::log(MapController::LOG, "LevelMap click idLevel", _level);
    audioManager()->playSound(AudioName::BUTTON_CLICK);
    map.mapPointSelected(_level);
}

// All of them

// "Point_12", or "Point_S_10003" on the secret path.
static int levelOf(std::string_view name) {
    int level = 0;
    // The longer prefix must come first: "Point_S_10003" begins with "Point_" too, and the rest,
    // "S_10003", would hold no number at its start. Then from_chars leaves level at 0, which the
    // caller takes for a place without a level.
    for (const std::string_view prefix : {"Point_S_", "Point_"})
        if (name.starts_with(prefix)) {
            name.remove_prefix(prefix.size());
            std::from_chars(name.data(), name.data() + name.size(), level);
            break;
        }
    return level;
}

void MapPoints::assignView() {
    for (int index = 0; index < displayContainer()->count(); ++index) {
        const auto place = std::dynamic_pointer_cast<Container>(displayContainer()->at(index));
        // A child that is no container, has another name or names an unknown level stays a plain
        // part of the drawing.
        const int level = place ? levelOf(place->name()) : 0;
        if (level == 0 || getModel<LevelsModel>()->getLevelTypeById(level) == -1)
            continue;
        _points.push_back(makeComponent<MapPoint>(level));
        _points.back()->initialize(_pictures, place);
        attach(_points.back());
    }
}

// Null where this land has no point for the level, so callers must check unless they know the
// point is there.
std::shared_ptr<MapPoint> MapPoints::getPointByLevelId(int level) const {
    const auto found = std::ranges::find(_points, level, [](const auto& point) { return point->idLevel(); });
    return found == _points.end() ? nullptr : *found;
}

void MapPoints::update() {
    for (const auto& point : _points)
        point->update();
}

// This lasts only until revealBonusPoints or the next update, as checkAvailability sets the
// visibility of bonus points again.
void MapPoints::hideBonusPoints() {
    for (const auto& point : _points)
        if (point->isBonus())
            point->setVisibility(false);
}

void MapPoints::revealBonusPoints(std::function<void()> onComplete) {
    constexpr double SECONDS = 0.3;
    double delay = 0;
    for (const auto& point : _points)
        if (point->isBonus()) {
            // The copied pointer keeps the point alive until its turn comes.
            clock().call(delay, forView([point] { point->setVisibility(true); }));
            delay += SECONDS;
        }
    clock().call(delay, forView(std::move(onComplete)));
}
