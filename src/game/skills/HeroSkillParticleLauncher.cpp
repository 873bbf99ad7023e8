/*
 * When the SkillsController reports new charge, sparks fly from the matched gems to the skill
 * buttons, and each arrival adds one unit to its button. The launcher keeps the flights on a clock
 * of its own, which runs under the main clock, so that they can all be ended together. If a spark
 * can't be shown, its unit is added at once.
 */
#include "game/skills/HeroSkillParticleLauncher.h"

#include "framework/motion/MotionPaths.h"
#include "game/boosters/Flights.h"
#include "heroes/SkillsController.h"
#include "match3/match/GemCombinationModel.h"
#include "match3/view/TQGameFieldView.h"

HeroSkillParticleLauncher::HeroSkillParticleLauncher(TQGameFieldView& field, Pack pictures,
                                                     std::vector<std::shared_ptr<HeroItemSpell>> buttons)
    : _field(field),
      _pictures(std::move(pictures)),
      _buttons(std::move(buttons)),
      _mainClock(SystemManager::getInstance()->clock()) {
    _mainClock.add(_flights);
    _listener = SystemManager::getInstance()->getController<SkillsController>()->on(
        HeroSkillEvent::INCREMENT_ACTIVE_SKILL,
        [this](const HeroSkillIncrement& increment) { launch(increment); });
}

// The flights' callbacks point to the buttons and the board's layer, so they are purged before the
// members go.
HeroSkillParticleLauncher::~HeroSkillParticleLauncher() {
    _flights->purge();
    _mainClock.remove(_flights.get());
}

// One spark flies for each unit of charge, from the first gems of the skill's colour.
void HeroSkillParticleLauncher::launch(const HeroSkillIncrement& increment) {
    // A copy, as it is counted down below. If a colour brings 2 units and 3 of its gems match, the
    // first two gems send sparks and the third none.
    auto charges = increment.incrementData;
    // A gem feeds only one button. If two buttons share its colour with 1 and 2 units left, the
    // first gem goes to the first button and the next two to the second.
    for (const GemPtr& gem : increment.combination.gems())
        for (const auto& button : _buttons)
            if (int& left = charges[button->skill()][gem->type()]; left > 0) {
                --left;
                fly(*gem, *button);
                break;
            }
}

void HeroSkillParticleLauncher::fly(const BaseGemModel& gem, HeroItemSpell& button) {
    constexpr float SPEED = 1500, BULGE = 0.1f, FADING_PART = 0.1f;
    const auto spark = _pictures->getImage("skill_particle");
    if (!spark || !button.viewObject())
        return button.incrementProgress(1);
    Container& layer = _field.layerFlight();
    const DisplayObject& goal = *button.viewObject();
    const Point from = _field.getCellCenterPoint({gem.row(), gem.column()});
    // The goal is at x 0 of the button and half its height, taken through global coordinates into
    // the layer where the spark lives.
    const Point to = layer.toLocal(goal.toGlobal({0, goal.ownBounds().center().y}));
    const Point middle = _field.entitisLayer().ownBounds().center();
    const auto angleOf = [](Point way) { return std::atan2(way.y, way.x); };
    // The path bends to one side or the other by the directions from the gem to the board's middle
    // and from there to the goal. With y downwards, a gem left of the middle (angle 0) and a goal
    // straight below it (about 1.57) give a positive sum and so 0.1.
    const float bulge = angleOf(to - middle) + angleOf(middle - from) > 0 ? BULGE : -BULGE;
    spark->setPivot(spark->ownBounds().center());
    spark->setPosition(from);
    layer.add(spark);

    const CannonBallPath path{.from = from, .to = to, .offsetCoefficient = bulge, .rotateAlongPath = false};
    Tween& flight = ::fly(*_flights, spark, path, flightSeconds(distanceOnStage(layer, from, to), SPEED));
    flight.onUpdate([&flight, spark = spark.get()] {
        // The value stays at 1 or more until nine tenths of the way, then falls: at progress 0.95
        // it is 0.5, at the end 0.
        spark->setAlpha(static_cast<float>(1 - flight.progress()) / FADING_PART);
    });
    flight.onComplete([spark = spark.get(), &button] {
        spark->removeFromParent(true);
        button.incrementProgress(1);
    });
}
