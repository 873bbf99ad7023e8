#include "game/ruler/GameFieldProgressBar.h"

#include "core/utils/ObjectUtil.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/turn/GameScoreController.h"
#include "platform/motion/Tween.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "player/TopListService.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

#include <numbers>

static constexpr const char* MARKERS[] = {"ProgressStar_1", "ProgressStar_2", "StarsWin"};

GameFieldProgressBar::GameFieldProgressBar(GameScoreController& score, Pack pictures,
                                           std::shared_ptr<const Json>& levelTop)
    : _score(score),
      _pictures(std::move(pictures)),
      _levelTop(levelTop) {}

void GameFieldProgressBar::assignView() {
    for (const char* name : {"CrownChampion", "AvaChampion", "AvaPlayer"})
        part(name).setVisible(false);
    _bar = part("Progress").bounds(viewObject().get());
    keep(_score.on(ScoreEvent::CHANGE, [this] { showScore(); }));
    setProgress(0);
}

void GameFieldProgressBar::unassignView() {
    clock().removeWithTarget(viewObject().get());
    _avatars.reset();
    _loginListener.stop();
    _bossListeners.clear();
}

void GameFieldProgressBar::showBoard(std::shared_ptr<GameFieldModel> board) {
    if (!std::exchange(_board, std::move(board)))
        meetPeople();
    const BossLevelModel* boss = _board->bossLevelModel();
    if (boss && !boss->isKilled())
        changeViewToBoss();
    else
        changeViewToScore();
}

// The score

double GameFieldProgressBar::starsOf(int score) const {
    int stars = 0, from = 0;
    for (int target : _board->scoreTargets()) {
        if (score < target || stars == MAX_STARS - 1)
            return stars + (target > from ? double(score - from) / (target - from) : 1);
        from = target;
        ++stars;
    }
    return stars;
}

void GameFieldProgressBar::showScore() {
    if (_isBoss || !_board)
        return;
    const int score = _score.currentScore();
    const double stars = std::min<double>(starsOf(score), MAX_STARS);
    const bool isChasing = _mode != Mode::STARS && stars >= MAX_STARS;
    setFillingPercentage(isChasing ? starsOf(_champion->score) * (double(score) / _champion->score) : stars);
    for (int star = 0; star < MAX_STARS; ++star)
        part(MARKERS[star]).setAlpha(stars >= star + 1 ? 1 : 0.5f);
}

void GameFieldProgressBar::changeViewToScore() {
    _bossListeners.clear();
    _isBoss = false;
    if (hasPart("CounterBoss")) // it would hide the third star
        part("CounterBoss").setVisible(false);
    showParts();
    showScore();
}

// The boss

void GameFieldProgressBar::changeViewToBoss() {
    BossLevelModel& boss = *_board->bossLevelModel();
    _bossListeners.clear();
    _bossListeners.push_back(boss.on(BossEvent::DAMAGE_CHANGE, [this] { bossHit(); }));
    _bossListeners.push_back(boss.on(BossEvent::HEALTH_ADDED, [this] { showLife(); }));
    _isBoss = true;
    showParts();
    showLife();
}

void GameFieldProgressBar::showLife() {
    const BossLevelModel& boss = *_board->bossLevelModel();
    setFillingPercentage(boss.lifeMax() > 0 ? double(MAX_STARS) * boss.life() / boss.lifeMax() : 0);
    text("ProgressOverBoss.tfLifes").setVisible(!boss.isKilled());
    text("ProgressOverBoss.tfLifes").setText(std::to_string(boss.life()));
}

void GameFieldProgressBar::bossHit() {
    constexpr double DEFEAT_SECONDS = 0.5;
    audioManager()->playSound(AudioName::HIT_BOSS);
    showLife();
    if (_board->bossLevelModel()->isKilled())
        clock().call(DEFEAT_SECONDS, forView([this, board = _board] {
                         if (board == _board)
                             changeViewToScore();
                     }));
}

// The people

static bool playsAsGuest() {
    return SystemManager::getInstance()
        ->getController<MobileController>()
        ->mobile()
        .socialManager()
        .isNoSocialNetwork();
}

// A guest has nobody to be compared with. After a login the scores can be asked for once the friends are
// known.
void GameFieldProgressBar::meetPeople() {
    if (!playsAsGuest())
        return showPeople();
    _loginListener =
        getController<PlayerController>()->on(PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE, [this] {
            if (!playsAsGuest())
                downloadLevelTop();
        });
}

void GameFieldProgressBar::downloadLevelTop() {
    _loginListener.stop();
    auto show = forView([this](std::shared_ptr<const Json> levelTop) {
        _levelTop = std::move(levelTop);
        showPeople();
        showParts();
        showScore();
    });
    TopListService::downloadLevelTop(_board->id(), std::move(show));
}

void GameFieldProgressBar::showPeople() {
    PlayerController& players = *getController<PlayerController>();
    const PlayerModel* me = &players.mePlayerModel();
    if (_levelTop)
        for (const Json& entry : *_levelTop)
            if (const PlayerModel* user = players.getUserByID(ObjectUtil::text(entry, "user_id")))
                _entries.push_back({user, ObjectUtil::integer(entry, "score")});
    // Of equal scores the player's counts as the better one.
    std::ranges::stable_sort(_entries, std::greater(),
                             [me](const Entry& entry) { return std::pair(entry.score, entry.user == me); });
    if (!_entries.empty() && _entries.front().score > 0 && starsOf(_entries.front().score) >= MAX_STARS)
        _champion = _entries.front();
    _isMeChampion = _champion && _champion->user == me;

    _avatars = makeComponent<RulerAvatars>(_pictures, pointAt(0));
    _avatars->setViewObject(viewObject());
    _avatars->showChampion(_champion ? _champion->user : nullptr);
    showFriends();
}

// The ruler shows the friends below three stars at first, and the others on the way to the champion.
void GameFieldProgressBar::showFriends() {
    const PlayerModel* me = &getController<PlayerController>()->mePlayerModel();
    std::vector<RulerAvatars::Friend> friends;
    size_t counted = 0;
    for (const Entry& entry : _entries) {
        const double stars = starsOf(entry.score);
        if (entry.user == me || (stars < MAX_STARS) != (_mode == Mode::STARS) ||
            ++counted > MAX_FRIENDS_ON_LEVEL || (_champion && entry.user == _champion->user))
            continue;
        const float way = _mode == Mode::STARS
                              ? lengthOf(stars)
                              : length() * static_cast<float>(stars / starsOf(_champion->score));
        friends.push_back({entry.user, stars, pointAt(way)});
    }
    _avatars->showFriends(friends);
}

void GameFieldProgressBar::checkChampion() {
    const double goal = _mode == Mode::STARS ? MAX_STARS : starsOf(_champion->score);
    if (!_avatars || _isMeChampion || _isBoss || _fillingPercentage < goal)
        return;
    const PlayerModel* me = &getController<PlayerController>()->mePlayerModel();
    if (_entries.empty() || _entries.front().user == me || _score.currentScore() >= _entries.front().score) {
        _isMeChampion = true;
        _avatars->showChampion(me, true);
    } else if (_champion && _mode == Mode::STARS) {
        _mode = Mode::FALLING;
        showParts();
        setFillingPercentage(MAX_STARS);
    }
}

void GameFieldProgressBar::endFall() {
    _mode = Mode::CHAMPION;
    DisplayObject& star = part("StarsWin");
    star.setPosition(star.position() + pointAt(0) - star.bounds(viewObject().get()).center());
    showFriends();
    showScore();
}

// The bar

void GameFieldProgressBar::showParts() {
    part("Progress").setVisible(!_isBoss);
    part("ProgressBoss").setVisible(_isBoss);
    part("ProgressOverBoss").setVisible(_isBoss);
    part("StarsWin").setVisible(!_isBoss);
    for (const char* name : {"StarPlaces", "ProgressStar_1", "ProgressStar_2"})
        part(name).setVisible(!_isBoss && _mode == Mode::STARS);
    if (_avatars)
        _avatars->setHiddenByBoss(_isBoss);
}

void GameFieldProgressBar::setFillingPercentage(double stars) {
    constexpr double SECONDS = 0.5;
    _fillingPercentage = stars;
    tween(clock(), viewObject(), SECONDS, Ease::OUT)
        .to([this] { return _progress; }, [this](float length) { setProgress(length); }, lengthOf(stars))
        .onComplete([this, isFall = _mode == Mode::FALLING] {
            if (isFall && _mode == Mode::FALLING)
                endFall();
            else
                checkChampion();
        });
}

// Each star is reached at its marker. On the way to a champion the ruler begins at three stars.
float GameFieldProgressBar::lengthOf(double stars) {
    if (_mode != Mode::STARS) {
        const double range = starsOf(_champion->score) - MAX_STARS;
        return range > 0 ? length() * static_cast<float>(std::clamp((stars - MAX_STARS) / range, 0.0, 1.0))
                         : length();
    }
    float points[] = {0, 0, 0, length(), length()};
    for (int star = 1; star < MAX_STARS; ++star) {
        const Point marker = part(MARKERS[star - 1]).bounds(viewObject().get()).center();
        points[star] = isHorizontal() ? marker.x - _bar.x : _bar.bottom() - marker.y;
    }
    stars = std::clamp<double>(stars, 0, MAX_STARS);
    const int reached = static_cast<int>(stars);
    return points[reached] + (points[reached + 1] - points[reached]) * static_cast<float>(stars - reached);
}

// An upright bar fills from below, a horizontal one from the left.
Point GameFieldProgressBar::pointAt(float length) const {
    return isHorizontal() ? Point{_bar.x + length, _bar.center().y}
                          : Point{_bar.center().x, _bar.bottom() - length};
}

// Foam and the player ride on the edge, and during the fall the third star, too.
void GameFieldProgressBar::setProgress(float filled) {
    _progress = filled;
    container(_isBoss ? "ProgressBoss" : "Progress")
        .setClip(isHorizontal() ? Rect{0, 0, filled, _bar.height}
                                : Rect{0, _bar.height - filled, _bar.width, filled});
    DisplayObject& foam = part("ImageBubbles");
    const Rect room = foam.ownBounds();
    foam.setVisible(std::min(filled, length() - filled) > room.width / 2);
    foam.setPivot(room.center());
    foam.setRotation(isHorizontal() ? 0 : std::numbers::pi_v<float> / 2);
    foam.setPosition(pointAt(filled));
    if (DisplayObject& star = part("StarsWin"); _mode == Mode::FALLING)
        star.setPosition(star.position() + pointAt(filled) - star.bounds(viewObject().get()).center());
    if (!_avatars)
        return;
    _avatars->movePlayer(pointAt(filled));
    _avatars->dropFriendsUpTo(_fillingPercentage);
}
