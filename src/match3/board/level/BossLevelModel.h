// The boss of a boss level: its life, what hurts it, and the skill it uses every few turns.
#pragma once

#include "match3/board/BoardEvents.h"
#include "match3/board/level/FieldEditorVO.h"

class Random;

// What a boss's skill works with, and the groups of cells it found for it.
struct BossSkillInfoVO {
    explicit BossSkillInfoVO(const BossRecord& record);

    const std::vector<CellPosition>* getRandomPosition(Random& random) const;

    int skillId;
    int count; // cells to change, or life to restore
    std::vector<CellPosition> cells;
    bool fixed;
    int time;
    int gradations;
    std::vector<std::vector<CellPosition>> positions;
};

class BossLevelModel : public EventDispatcher {
public:
    static constexpr int SPECIALS[] = {GemTypes::PIZZA, GemTypes::BASKET, GemTypes::TRACERY_FOR_BOSS};

    explicit BossLevelModel(const BossRecord& record);

    int life() const { return _life; }
    int lifeMax() const { return _lifeMax; }
    void setLife(int life);
    bool isKilled() const { return _life <= 0; }
    // Negative damage heals.
    void hitBoss(int damage);

    int cooldown() const { return _cooldown; }
    int cooldownCounter() const { return _cooldownCounter; }
    void changeBossCooldown(int delta = -1);
    void changeBossCooldownLimit(int delta = 1);

    int skillId() const { return skill.skillId; }
    int skin() const { return _skin; }
    // The gem types that hurt it when they go, with and without the special ones.
    const std::vector<int>& hits() const { return _hits; }
    const std::vector<int>& fullHits() const { return _fullHits; }

    BossSkillInfoVO skill;

protected:
    int _cooldown;
    int _cooldownCounter;

private:
    int _skin;
    int _life;
    int _lifeMax;
    std::vector<int> _hits;
    std::vector<int> _fullHits;
};
