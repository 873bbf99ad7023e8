/*
 * Draws one bar that measures either the score or a boss's remaining life on a scale from 0 to 3
 * stars. showBoard picks the mode; from then on, score or boss events become a number of stars,
 * lengthOf turns that into a length, and a tween carries setProgress there. The view must be
 * assigned before showBoard, because the bar's bounds and the markers are read from it.
 */
#include "game/GameFieldProgressBar.h"

#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/layouts/ResizeManager.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/turn/GameScoreController.h"
#include "platform/motion/Tween.h"
#include "platform/text/Text.h"

#include <numbers>

static constexpr const char* MARKERS[] = {"ProgressStar_1", "ProgressStar_2", "StarsWin"};

void GameFieldProgressBar::assignView() {
    for (const char* name : {"CrownChampion", "AvaChampion", "AvaPlayer"})
        part(name).setVisible(false);
    _bar = part("Progress").bounds(viewObject().get());
    keep(_score.on(ScoreEvent::CHANGE, [this] { showScore(); }));
    keep(resizeManager()->on(ResizeManager::RESIZE, [this] { setProgress(_progress); }));
}

void GameFieldProgressBar::unassignView() {
    // Stops a tween that still runs for this view, which would otherwise go on calling
    // setProgress.
    clock().removeWithTarget(viewObject().get());
}

void GameFieldProgressBar::showBoard(std::shared_ptr<GameFieldModel> board) {
    _board = std::move(board);
    const BossLevelModel* boss = _board->bossLevelModel();
    if (boss && !boss->isKilled())
        changeViewToBoss();
    else
        changeViewToScore();
}

// The score

double GameFieldProgressBar::starsOf(int score) const {
    // With targets 100, 300 and 600, a score of 200 gives 1 + 100 / 200 = 1.5. A score equal to a
    // target has reached it, so two equal targets are both passed without dividing by 0.
    int stars = 0, from = 0;
    for (int target : _board->scoreTargets()) {
        if (score < target)
            return stars + double(score - from) / (target - from);
        from = target;
        ++stars;
    }
    return stars;
}

void GameFieldProgressBar::showScore() {
    // Points made while the boss lives must not move the bar that shows its life.
    if (_isBoss || !_board)
        return;
    const double stars = starsOf(_score.currentScore());
    setFillingPercentage(stars);
    for (int star = 0; star < MAX_STARS; ++star)
        part(MARKERS[star]).setAlpha(stars >= star + 1 ? 1 : 0.5f);
}

void GameFieldProgressBar::changeViewToScore() {
    // Otherwise a later boss event would write its life over the score.
    _bossListeners.clear();
    showBar(false);
    showScore();
}

// The boss

void GameFieldProgressBar::changeViewToBoss() {
    BossLevelModel& boss = *_board->bossLevelModel();
    // Showing a board again must not leave two listeners for each hit.
    _bossListeners.clear();
    _bossListeners.push_back(boss.on(BossEvent::DAMAGE_CHANGE, [this] { bossHit(); }));
    _bossListeners.push_back(boss.on(BossEvent::HEALTH_ADDED, [this] { showLife(); }));
    showBar(true);
    showLife();
}

void GameFieldProgressBar::showLife() {
    const BossLevelModel& boss = *_board->bossLevelModel();
    // A life of 50 out of 200 fills 0.75 stars.
    setFillingPercentage(boss.lifeMax() > 0 ? double(MAX_STARS) * boss.life() / boss.lifeMax() : 0);
    text("ProgressOverBoss.tfLifes").setVisible(!boss.isKilled());
    text("ProgressOverBoss.tfLifes").setText(std::to_string(boss.life()));
}

void GameFieldProgressBar::bossHit() {
    constexpr double DEFEAT_SECONDS = 0.5;
    audioManager()->playSound(AudioName::HIT_BOSS);
    showLife();
    // The delay equals the filling tween's time, so the bar empties before the score takes over.
    // If another board was shown meanwhile, the comparison leaves its bar alone.
    if (_board->bossLevelModel()->isKilled())
        clock().call(DEFEAT_SECONDS, forView([this, board = _board] {
                         if (board == _board)
                             changeViewToScore();
                     }));
}

// The bar

void GameFieldProgressBar::showBar(bool isBoss) {
    _isBoss = isBoss;
    part("Progress").setVisible(!isBoss);
    part("ProgressBoss").setVisible(isBoss);
    part("ProgressOverBoss").setVisible(isBoss);
    for (const char* marker : MARKERS)
        part(marker).setVisible(!isBoss);
}

void GameFieldProgressBar::setFillingPercentage(double stars) {
    constexpr double SECONDS = 0.5;
    // This holds the goal at once and unclamped, while _progress follows the tween and is where
    // the next one starts.
    _fillingPercentage = stars;
    tween(clock(), viewObject(), SECONDS, Ease::OUT)
        .to([this] { return _progress; }, [this](float length) { setProgress(length); },
            lengthOf(std::clamp(stars, 0.0, double(MAX_STARS))));
}

// A bar that stands fills from below, one that lies from the left. Each star is reached at its marker.
float GameFieldProgressBar::lengthOf(double stars) {
    const bool isLying = _bar.width > _bar.height;
    const float length = isLying ? _bar.width : _bar.height;
    // Index 3 is the full bar, and index 4 repeats it so that exactly 3 stars can still read the
    // next point. In a bar 300 long with markers at 100 and 180, 1.5 stars give 100 + 80 * 0.5 =
    // 140.
    float points[] = {0, 0, 0, length, length};
    for (int star = 1; star < MAX_STARS; ++star) {
        const Point marker = part(MARKERS[star - 1]).bounds(viewObject().get()).center();
        points[star] = isLying ? marker.x - _bar.x : _bar.bottom() - marker.y;
    }
    const int reached = static_cast<int>(stars);
    return points[reached] + (points[reached + 1] - points[reached]) * static_cast<float>(stars - reached);
}

// Foam rides on the edge.
void GameFieldProgressBar::setProgress(float length) {
    _progress = length;
    const bool isLying = _bar.width > _bar.height;
    const Rect filled =
        isLying ? Rect{0, 0, length, _bar.height} : Rect{0, _bar.height - length, _bar.width, length};
    container(_isBoss ? "ProgressBoss" : "Progress").setClip(filled);
    DisplayObject& foam = part("ImageBubbles");
    const Rect room = foam.ownBounds();
    const float rest = (isLying ? _bar.width : _bar.height) - length;
    // Hidden where half of the foam would stick out beyond either end.
    foam.setVisible(std::min(length, rest) > room.width / 2);
    foam.setPivot(room.center());
    foam.setRotation(isLying ? 0 : std::numbers::pi_v<float> / 2);
    foam.setPosition(isLying ? Point{_bar.x + length, _bar.center().y}
                             : Point{_bar.center().x, _bar.bottom() - length});
}
