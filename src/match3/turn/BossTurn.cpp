// A boss level: the boss uses its skill every few moves, and what the player clears hurts it.
#include "match3/turn/LevelTurns.h"

#include "match3/board/gems/PizzaGemModel.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/mechanics/boss/AddBlockElementsCommand.h"
#include "match3/mechanics/boss/ColorizeCellsCommand.h"
#include "match3/mechanics/boss/DestroyCellsCommand.h"

#include <algorithm>
#include <cmath>

using namespace BossConstants;

// Without a boss, or with cooldown left, the turn simply goes on. From 3 the counter goes to 2, 1
// and 0, and at 0 the skill is used; completeBossSkill then puts the cooldown back on.
void LevelTurns::checkBossSkills() {
    BossLevelModel* boss = board().bossLevelModel();
    if (!boss) {
        next();
        return;
    }
    boss->changeBossCooldown(-1);
    if (boss->cooldownCounter() > 0) {
        next();
        return;
    }
    const auto complete = [this](bool) { completeBossSkill(); };
    switch (boss->skillId()) {
    case REGENERATION_SKILL:
        // A negative hit gives life back. No command has to play, so the step completes right
        // here.
        boss->hitBoss(-boss->skill.count);
        completeBossSkill();
        break;
    case DESTROY_SKILL:
        useCommand(std::make_shared<DestroyCellsCommand>(boss->skill), complete);
        break;
    case COLORIZE_SKILL:
        useCommand(std::make_shared<ColorizeCellsCommand>(boss->skill), complete);
        break;
    default:
        useCommand(std::make_shared<AddBlockElementsCommand>(boss->skill), complete);
    }
}

// Needs a boss. After regeneration and the bomb blocker the next step follows at once; after the
// other skills gems fall and are searched first, and the remaining steps come when that cascade
// has ended.
void LevelTurns::completeBossSkill() {
    BossLevelModel& boss = *board().bossLevelModel();
    boss.changeBossCooldown(boss.cooldown());
    if (boss.skillId() == REGENERATION_SKILL || boss.skillId() == BOMB_BLOCKER_SKILL)
        next();
    else
        startFalling();
}

// Some things take a share of the life that is left.
static int shareOf(int life, double share) {
    // A fraction counts as a whole point: 250 and 0.03 give 7.5, so 8.
    return static_cast<int>(std::ceil(life * share));
}

void LevelTurns::hitBoss(const GemCombinationModel& combination) {
    BossLevelModel* boss = board().bossLevelModel();
    if (!boss)
        return;
    const auto& gems = combination.gems();
    // Read before the hit, so that the shares within one combination are taken of the same life.
    const int life = boss->life();
    const bool isMarked = combination.externalParameters().has_value();
    const auto hurts = [&](const GemPtr& gem) {
        return std::ranges::find(boss->fullHits(), gem->type()) != boss->fullHits().end();
    };
    int score = _helpers.score->getCombinationScore(combination);
    int damage = 0;
    bool showsAtOnce = false;

    if (isMarked || GemCombinationType::isTypeOfCombinationActivatedByBomb(combination.type())) {
        for (const GemPtr& gem : gems) {
            if (!hurts(gem))
                continue;
            if (gem->type() == GemTypes::COCOON) {
                damage += shareOf(life, 0.03);
                continue;
            }
            // Each gem that a booster takes hurts less than the one before.
            if (isMarked)
                score = shareOf(score, 0.05);
            damage += score;
        }
    } else if (!gems.empty() && hurts(gems.front())) {
        // Only the first gem is asked, and the damage counts once however long the match is. A
        // later part of a pizza keeps `score`, which getCombinationScore makes 0 for pizzas.
        const BaseGemModel& gem = *gems.front();
        const auto* pizza = dynamic_cast<const PizzaGemModel*>(&gem);
        damage = score;
        if (pizza && pizza->part() == 0)
            damage = shareOf(life, 0.3);
        else if (gem.type() == GemTypes::BASKET)
            damage = shareOf(life, 0.05);
        else if (gem.type() == GemTypes::COCOON && gem.count() <= 0)
            damage = shareOf(life, 0.03);
        showsAtOnce = (pizza && pizza->part() == 0) || gem.type() == GemTypes::BASKET;
    }

    const auto traceries = std::ranges::count_if(combination.cellFeatures, [](const FeaturePtr& feature) {
        return feature->type() == CellFeatureTypes::TRACERY;
    });
    if (traceries > 0) {
        damage += shareOf(life, static_cast<double>(traceries) / 100);
        showsAtOnce = true;
    }
    // For a kind without points the score is -1, and a hit below 0 would heal the boss.
    if (damage > 0)
        boss->hitBoss(damage);
    // Comes after the hit, so that listeners find the new life. In the other cases the event waits
    // for the REQUIREMENT_FLY_END callback that the LevelTurns constructor adds.
    if (showsAtOnce)
        boss->dispatch(BossEvent::DAMAGE_CHANGE);
}
