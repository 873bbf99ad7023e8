/*
 * Runs the ruler as a small state machine over one shared fill. showScore() turns the score into
 * stars, setFillingPercentage() sends the fill there, and its arrival calls checkChampion(), which
 * crowns the player or starts the fall; when the fall lands, beginRace() opens the way to the
 * champion. While _boss is set, the score stays off the ruler. showBoard() must come before
 * showPeople(), as the stars are worked out from the board's targets.
 */
#include "game/ruler/GameFieldProgressBar.h"

#include "core/utils/ObjectUtil.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/turn/GameScoreController.h"
#include "player/PlayerController.h"

#include <nlohmann/json.hpp>

GameFieldProgressBar::GameFieldProgressBar(GameScoreController& score, Pack pictures)
    : _score(score),
      _pictures(std::move(pictures)) {}

void GameFieldProgressBar::assignView() {
    for (const char* name : {"CrownChampion", "AvaChampion", "AvaPlayer", "ProgressOverBoss"})
        part(name).setVisible(false);
    _fill = makeComponent<RulerFill>([this] { edgeMoved(); });
    _fill->setViewObject(viewObject());
    _fill->showLife(false);
    keep(_score.on(ScoreEvent::CHANGE, [this] { showScore(); }));
}

void GameFieldProgressBar::unassignView() {
    _avatars.reset();
    _boss.reset();
    // Last, since BossLife still calls the fill while it is taken down.
    _fill.reset();
}

void GameFieldProgressBar::showBoard(std::shared_ptr<GameFieldModel> board) {
    _board = std::move(board);
    _boss.reset();
    const BossLevelModel* boss = _board->bossLevelModel();
    boss && !boss->isKilled() ? changeViewToBoss() : changeViewToScore();
}

void GameFieldProgressBar::changeViewToBoss() {
    _boss = makeComponent<BossLife>(_board, *_fill, [this] { changeViewToScore(); });
    _boss->setViewObject(viewObject());
    showParts();
}

void GameFieldProgressBar::changeViewToScore() {
    // First of all, because showParts() and showScore() both go by _boss, and showScore() does
    // nothing while it is set.
    _boss.reset();
    if (hasPart("CounterBoss")) // it would hide the third star
        part("CounterBoss").setVisible(false);
    showParts();
    showScore();
}

void GameFieldProgressBar::showParts() {
    part("StarsWin").setVisible(!_boss);
    for (const char* name : {"StarPlaces", "ProgressStar_1", "ProgressStar_2"})
        part(name).setVisible(!_boss && _stage == Stage::STARS);
    if (_avatars)
        _avatars->setHiddenByBoss(_boss != nullptr);
}

// The score

double GameFieldProgressBar::starsOf(int score) const {
    int stars = 0, from = 0;
    for (int target : _board->scoreTargets()) {
        // With targets 100, 200 and 400 a score of 150 gives 1 + 50/100 = 1.5 stars. The third
        // span goes on beyond its end, so 800 gives 2 + 600/200 = 5. Two equal targets count as
        // one whole star instead of a division by zero.
        if (score < target || stars == MAX_STARS - 1)
            return stars + (target > from ? double(score - from) / (target - from) : 1);
        from = target;
        ++stars;
    }
    return stars;
}

// On the way to a champion the ruler begins at three stars.
float GameFieldProgressBar::lengthOf(double stars) {
    if (_stage == Stage::STARS)
        return _fill->lengthOf(stars);
    const double range = starsOf(_champion->score) - MAX_STARS;
    // With a champion at 5 stars, 4 stars fill half the ruler and 3 none of it. A champion at just
    // three leaves no range, and the ruler counts as full.
    const double share = range > 0 ? std::clamp((stars - MAX_STARS) / range, 0.0, 1.0) : 1;
    return _fill->length() * static_cast<float>(share);
}

void GameFieldProgressBar::showScore() {
    if (_boss || !_board)
        return;
    const int score = _score.currentScore();
    const double stars = std::min<double>(starsOf(score), MAX_STARS);
    const bool isChasing = _stage != Stage::STARS && stars >= MAX_STARS;
    // On the chase the fill follows the plain ratio of the scores: 600 of a champion's 800 points
    // at 5 stars gives 5 * 0.75 = 3.75. The stage leaves STARS only when there is a champion, so
    // the optional is set here.
    setFillingPercentage(isChasing ? starsOf(_champion->score) * (double(score) / _champion->score) : stars);
    for (int star = 0; star < MAX_STARS; ++star)
        part(RulerFill::MARKERS[star]).setAlpha(stars >= star + 1 ? 1 : 0.5f);
}

void GameFieldProgressBar::setFillingPercentage(double fillingPercentage) {
    _fillingPercentage = fillingPercentage;
    // The stage is noted when the fill sets out, so the end of a fall starts the race and the end
    // of another move does not.
    _fill->fillTo(lengthOf(fillingPercentage), [this, isFall = _stage == Stage::FALLING] {
        if (isFall && _stage == Stage::FALLING)
            beginRace();
        else
            checkChampion();
    });
}

// The player rides on the edge, and during the fall the third star, too.
void GameFieldProgressBar::edgeMoved() {
    // Moves the star by the distance from its middle to the edge, as its position need not be its
    // middle.
    if (DisplayObject& star = part("StarsWin"); _stage == Stage::FALLING)
        star.setPosition(star.position() + _fill->edge() - star.bounds(viewObject().get()).center());
    if (!_avatars)
        return;
    _avatars->movePlayer(_fill->edge());
    _avatars->dropFriendsUpTo(_boss ? MAX_STARS : _fillingPercentage); // a boss begins with a full bar
}

// The people

void GameFieldProgressBar::showPeople(const Json& levelTop) {
    readTop(levelTop);
    _avatars = makeComponent<RulerAvatars>(_pictures, _fill->pointAt(0));
    _avatars->setViewObject(viewObject());
    _avatars->showChampion(_champion ? _champion->user : nullptr);
    showFriends();
    showParts();
    showScore();
}

void GameFieldProgressBar::readTop(const Json& levelTop) {
    PlayerController& players = *getController<PlayerController>();
    const PlayerModel* me = &players.mePlayerModel();
    _entries.clear();
    for (const Json& entry : levelTop)
        if (const PlayerModel* user = players.getUserByID(ObjectUtil::text(entry, "user_id")))
            _entries.push_back({user, ObjectUtil::integer(entry, "score")});
    // Of equal scores the player's counts as the better one.
    std::ranges::stable_sort(_entries, std::greater(),
                             [me](const Entry& entry) { return std::pair(entry.score, entry.user == me); });
    // A score above zero is demanded because showScore() divides by the champion's.
    if (!_entries.empty() && _entries.front().score > 0 && starsOf(_entries.front().score) >= MAX_STARS)
        _champion = _entries.front();
    _isMeChampion = _champion && _champion->user == me;
}

// The ruler shows the friends below three stars at first, and the others on the way to the champion.
void GameFieldProgressBar::showFriends() {
    const PlayerModel* me = &getController<PlayerController>()->mePlayerModel();
    std::vector<RulerAvatars::Friend> friends;
    size_t counted = 0;
    for (const Entry& entry : _entries) {
        const double stars = starsOf(entry.score);
        // Those of the other stage are passed over before the count, but a friend who is champion
        // is counted: in the race, 20 friends with three stars or more leave 14 faces, the best
        // after the champion.
        if (entry.user == me || (stars < MAX_STARS) != (_stage == Stage::STARS) ||
            ++counted > MAX_FRIENDS_ON_LEVEL || (_champion && entry.user == _champion->user))
            continue;
        const float way = _stage == Stage::STARS
                              ? lengthOf(stars)
                              : _fill->length() * static_cast<float>(stars / starsOf(_champion->score));
        friends.push_back({entry.user, stars, _fill->pointAt(way)});
    }
    _avatars->showFriends(friends);
}

void GameFieldProgressBar::checkChampion() {
    const double goal = _stage == Stage::STARS ? MAX_STARS : starsOf(_champion->score);
    if (!_avatars || _isMeChampion || _boss || _fillingPercentage < goal)
        return;
    const PlayerModel* me = &getController<PlayerController>()->mePlayerModel();
    if (_entries.empty() || _entries.front().user == me || _score.currentScore() >= _entries.front().score) {
        _isMeChampion = true;
        _avatars->showChampion(me, true);
    } else if (_champion && _stage == Stage::STARS) {
        // Set before the fill is sent off: in this stage three stars mean the start of the ruler,
        // in STARS the place of the third star.
        _stage = Stage::FALLING;
        showParts();
        setFillingPercentage(MAX_STARS);
    }
}

void GameFieldProgressBar::beginRace() {
    // showFriends() and showScore() go by the stage, so it changes first.
    _stage = Stage::RACE;
    DisplayObject& star = part("StarsWin");
    star.setPosition(star.position() + _fill->pointAt(0) - star.bounds(viewObject().get()).center());
    showFriends();
    showScore();
}
