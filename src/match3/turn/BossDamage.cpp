/*
 * Turns one combination into the damage it does to a boss. `of` sends a blast to damageOfBlast,
 * which adds up gem by gem, and a plain match to damageOfMatch, which judges by the first gem
 * alone; a share for traceries comes on top. The boss is only read here, so the shares within one
 * combination are taken of the same life.
 */
#include "match3/turn/BossDamage.h"

#include "match3/board/gems/PizzaGemModel.h"

#include <algorithm>

// Rounded up, and in whole numbers, so that a share that comes out even is not one too high.
static int percentOf(int value, int percent) {
    // Widened first, because 100,000,000 times 30 no longer fits a 32-bit int. A value of 250 at 3
    // percent makes 750 hundredths, so 7 and one more for the rest: 8.
    const int64_t hundredths = int64_t{value} * percent;
    return static_cast<int>(hundredths / 100 + (hundredths % 100 > 0));
}

static bool hurts(const BaseGemModel& gem, const BossLevelModel& boss) {
    return std::ranges::find(boss.fullHits(), gem.type()) != boss.fullHits().end();
}

static BossDamage damageOfBlast(const GemCombinationModel& blast, int score, const BossLevelModel& boss) {
    BossDamage damage;
    // A gem that does not hurt, or a cocoon, leaves `score` as it was for the next gem. With a
    // mark, 150 becomes 8 and then 1, where rounding up holds it.
    for (const GemPtr& gem : blast.gems()) {
        if (!hurts(*gem, boss))
            continue;
        if (gem->type() == GemTypes::COCOON) {
            damage.amount += percentOf(boss.life(), 3);
            continue;
        }
        // Each gem that a booster or a skill takes hurts less than the one before.
        if (const auto& mark = blast.externalParameters(); mark && (mark->isBooster || mark->isSkill))
            score = percentOf(score, 5);
        damage.amount += score;
    }
    return damage;
}

static BossDamage damageOfMatch(const BaseGemModel& first, int score, const BossLevelModel& boss) {
    if (!hurts(first, boss))
        return {};
    if (const auto* pizza = dynamic_cast<const PizzaGemModel*>(&first); pizza && pizza->part() == 0)
        return {percentOf(boss.life(), 30), true};
    if (first.type() == GemTypes::BASKET)
        return {percentOf(boss.life(), 5), true};
    if (first.type() == GemTypes::COCOON && first.count() <= 0)
        return {percentOf(boss.life(), 3)};
    return {score};
}

BossDamage BossDamage::of(const GemCombinationModel& combination, int score, const BossLevelModel& boss) {
    BossDamage damage;
    if (combination.externalParameters() ||
        GemCombinationType::isTypeOfCombinationActivatedByBomb(combination.type()))
        damage = damageOfBlast(combination, score, boss);
    else if (!combination.gems().empty())
        damage = damageOfMatch(*combination.gems().front(), score, boss);

    const auto traceries = std::ranges::count(combination.cellFeatures, CellFeatureTypes::TRACERY,
                                              [](const FeaturePtr& feature) { return feature->type(); });
    // One percent for each tracery, rounded once for their sum: three of them take 8 from a life
    // of 250.
    if (traceries > 0)
        return {damage.amount + percentOf(boss.life(), static_cast<int>(traceries)), true};
    return damage;
}
