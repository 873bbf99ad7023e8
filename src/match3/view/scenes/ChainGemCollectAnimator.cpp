/*
 * Walks a finished chain once and starts a motion for the gems that take part. An interactive gem
 * becomes the collector, and the plain gems after it are drawn to it until the next interactive
 * one takes over. `play` keeps the longest time that `leave` gives and calls back on the board's
 * clock after it.
 */
#include "match3/view/scenes/ChainGemCollectAnimator.h"

#include "match3/effects/ParticleGenerator.h"
#include "platform/motion/Tween.h"

static constexpr double GATHER_TIME = 0.35;

void ChainGemCollectAnimator::play(std::function<void()> complete) {
    // Gems that the chain turns into bombs go off where they stand.
    const bool isTransformed = GemSubType::isSpecial(_chain[1]->subType()) != GemSubType::SIMPLE;
    std::shared_ptr<GemView> collector;
    double seconds = 0;
    // A plain gem needs an interactive one before it, because `drawIn` takes the collector by
    // reference, and an interactive gem needs a gem after it as its partner.
    for (size_t link = 0; link < _chain.size(); ++link) {
        const GemPtr& gem = _chain[link];
        if (gem->interactive()) {
            _field.gemsEffectsLayer().add(collector = _field.addEntity(gem));
            // With gathering and a goal this gives 0.35 + 0.5 = 0.85 s; a transformed chain
            // without a goal gives 0.3 s.
            seconds = std::max(seconds, leave(collector, *_chain[link + 1], isTransformed ? 0 : GATHER_TIME));
        } else if (!isTransformed && gem->subType() == GemSubType::SIMPLE && gem->count() <= 0 &&
                   !gem->affectedByCellFeature()) {
            drawIn(gem, *collector);
        }
    }
    _field.clock().call(seconds, std::move(complete));
}

void ChainGemCollectAnimator::drawIn(const GemPtr& gem, const GemView& collector) {
    gem->isShouldAnimateForCollect = false;
    const auto view = _field.addEntity(gem);
    _field.gemsEffectsLayer().add(view);
    // The collector's place is read once, here. That is enough, as it waits out GATHER_TIME before
    // it leaves.
    tween(_field.clock(), view, GATHER_TIME)
        .to(X, collector.x())
        .to(Y, collector.y())
        .to(SCALE, 0.3f)
        .to(ALPHA, 0);
}

// Gives the seconds until the chain gem is gone.
double ChainGemCollectAnimator::leave(const std::shared_ptr<GemView>& collector, const BaseGemModel& partner,
                                      double delay) {
    static constexpr double VANISH_TIME = 0.3, FLIGHT_TIME = 0.5;
    // The match that counts it comes only when the chain gem has gone.
    const LevelObjectiveVO* goal = _field.board().objectiveOf(partner);
    if (!goal) {
        tween(_field.clock(), collector, VANISH_TIME).delay(delay).to(SCALE, 2).to(ALPHA, 0);
        return delay + VANISH_TIME;
    }
    // The collector lies in the effects layer, so the goal's point must be turned into that
    // layer's coordinates.
    const Point target = _field.gemsEffectsLayer().toLocal(
        {static_cast<float>(goal->viewPointX), static_cast<float>(goal->viewPointY)});
    tween(_field.clock(), collector, FLIGHT_TIME).delay(delay).to(X, target.x).to(Y, target.y);
    ParticleGenerator::trailBehindGem(collector, partner.type(), delay, FLIGHT_TIME, *_field.art(),
                                      _field.clock());
    return delay + FLIGHT_TIME;
}
