/*
 * Keeps a boss's life and cooldown within their limits and tells listeners of healing and cooldown
 * changes. Damage and healing both go through setLife, which holds life between 0 and its maximum.
 */
#include "match3/board/level/BossLevelModel.h"

#include "platform/basics/Random.h"

#include <algorithm>
#include <iterator>

// The thorn skill has two layers whatever its record says. No positions are set here, so
// getRandomPosition gives null until they are filled in.
BossSkillInfoVO::BossSkillInfoVO(const BossRecord& record)
    : skillId(record.skillId),
      count(record.value),
      cells(record.cells),
      fixed(record.fixed),
      time(record.timer),
      gradations(record.skillId == BossConstants::THORN_BLOCKER_SKILL ? 2 : record.gradation) {}

const std::vector<CellPosition>* BossSkillInfoVO::getRandomPosition(Random& random) const {
    return positions.empty() ? nullptr : &positions[random.below(static_cast<int>(positions.size()))];
}

BossLevelModel::BossLevelModel(const BossRecord& record)
    : skill(record),
      _cooldown(record.cooldown),
      _cooldownCounter(record.cooldown),
      _skin(record.skin),
      _life(record.health),
      _lifeMax(record.health),
      _hits(record.hits),
      _fullHits(record.hits) {
    // _hits stays as the record has it; only this copy also gets the special types.
    _fullHits.insert(_fullHits.end(), std::begin(SPECIALS), std::end(SPECIALS));
}

void BossLevelModel::setLife(int life) {
    _life = std::clamp(life, 0, _lifeMax);
}

// Healing is negative damage: -3 at life 5 of 6 gives 8, cut to 6. The event follows even if life
// was already full.
void BossLevelModel::hitBoss(int damage) {
    setLife(_life - damage);
    if (damage < 0)
        dispatch(BossEvent::HEALTH_ADDED);
}

void BossLevelModel::changeBossCooldown(int delta) {
    _cooldownCounter = std::max(_cooldownCounter + delta, 0);
    dispatch(BossEvent::COOLDOWN_CHANGED);
}

void BossLevelModel::changeBossCooldownLimit(int delta) {
    _cooldown += delta;
    // A new limit also restarts the countdown from its full length.
    _cooldownCounter = _cooldown;
    dispatch(BossEvent::COOLDOWN_LIMIT_CHANGED);
}
