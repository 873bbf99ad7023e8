#include "game/skills/HeroSkillParticleLauncher.h"

#include "framework/motion/MotionPaths.h"
#include "heroes/HeroesController.h"
#include "match3/match/GemCombinationModel.h"
#include "match3/view/TQGameFieldView.h"

HeroSkillParticleLauncher::HeroSkillParticleLauncher(TQGameFieldView& field, Pack pictures,
                                                     std::vector<std::shared_ptr<HeroItemSpell>> buttons)
    : _field(field),
      _pictures(std::move(pictures)),
      _buttons(std::move(buttons)) {
    _listener = SystemManager::getInstance()->getController<HeroesController>()->on(
        HeroSkillEvent::INCREMENT_ACTIVE_SKILL,
        [this](const HeroSkillIncrement& increment) { launch(increment); });
}

// As many as there were charges, from the first gems of each colour.
void HeroSkillParticleLauncher::launch(const HeroSkillIncrement& increment) {
    auto charges = increment.incrementData;
    for (const GemPtr& gem : increment.combination.gems())
        for (const auto& button : _buttons)
            if (int& left = charges[button->skill()][gem->type()]; left > 0) {
                --left;
                fly(*gem, button);
                break;
            }
}

void HeroSkillParticleLauncher::fly(const BaseGemModel& gem, const std::shared_ptr<HeroItemSpell>& button) {
    constexpr float SPEED = 1500;
    const auto spark = _pictures->getImage("skill_particle");
    if (!spark || !button->viewObject())
        return button->incrementProgress(1);
    Container& layer = _field.layerFlight();
    const DisplayObject& goal = *button->viewObject();
    const Point from = _field.getCellCenterPoint({gem.row(), gem.column()});
    const Point to = layer.toLocal(goal.toGlobal(goal.ownBounds().center()));
    // Away from the middle of the board.
    const float bulge = from.x < to.x ? 0.1f : -0.1f;
    const CannonBallPath path{.from = from, .to = to, .offsetCoefficient = bulge, .rotateAlongPath = false};
    spark->setPivot(spark->ownBounds().center());
    spark->setPosition(from);
    layer.add(spark);
    ::fly(_field.clock(), spark, path, path.distance() / SPEED)
        .onComplete([spark = spark.get(), button = std::weak_ptr(button)] {
            spark->removeFromParent(true);
            if (const auto arrived = button.lock())
                arrived->incrementProgress(1);
        });
}
