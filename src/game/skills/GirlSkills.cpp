#include "game/skills/GirlSkills.h"

#include "framework/motion/MotionPaths.h"
#include "match3/effects/BoardSound.h"
#include "match3/mechanics/patterns/CreateCellPattern.h"
#include "match3/mechanics/patterns/SelectiveExplosionPattern.h"

#include <algorithm>
#include <numbers>

static constexpr const char* GIRL_ATLAS = "AnimPersAndSkill_2";

// Three treats

std::unique_ptr<BaseBoosterBehaviorPattern> GirlDestroySkillCommand::createPattern() {
    return std::make_unique<SelectiveExplosionPattern>(session(), MAX_TO_REMOVE);
}

void GirlDestroySkillCommand::touched(CellModel* cell) {
    if (std::ranges::find(_picked, cell) != _picked.end() && cell)
        return; // is picked already
    _picked = behaviorPattern().getTargetCells();
    if (!cell || std::ranges::find(_picked, cell) == _picked.end())
        return cancel();
    BoardSound::play(AudioName::SKILL_HAT1);
    if (const auto mark = addEffect(*cell, "AnimSkillRedHatOne", GIRL_ATLAS)) {
        mark->play("AnimTarget", "AnimTargetEmerging",
                   [mark = mark.get()] { mark->play("AnimTarget", "AnimTargetIdle"); });
        _marks.push_back(mark);
    }
    dispatch(ACTIVATION_STEP);
    if (_picked.size() == MAX_TO_REMOVE) {
        act();
        burst();
    }
}

void GirlDestroySkillCommand::burst() {
    constexpr double FIRST_SECONDS = 0.2, BETWEEN_SECONDS = 0.05, BURST_SECONDS = 0.35;
    double delay = FIRST_SECONDS;
    for (const CellModel* cell : _picked) {
        _juggler->call(delay, [this, cell] {
            if (const auto burst = addEffect(*cell, "AnimSkillRedHatOne", GIRL_ATLAS))
                burst->playLast("AnimRedEffect", "RedEffect");
        });
        delay += BETWEEN_SECONDS;
    }
    _juggler->call(delay + BURST_SECONDS, [this] {
        behaviorPattern().apply();
        finish();
    });
}

void GirlDestroySkillCommand::destroyExt() {
    for (const auto& mark : std::exchange(_marks, {}))
        mark->playLast("AnimTarget", "AnimTargetVanish");
    AbstractHeroSkillCommand::destroyExt();
}

// A new cell

std::unique_ptr<BaseBoosterBehaviorPattern> GirlUsefulSkillCommand::createPattern() {
    return std::make_unique<CreateCellPattern>(session());
}

void GirlUsefulSkillCommand::executeExt() {
    constexpr double FADE_SECONDS = 0.2;
    AbstractHeroSkillCommand::executeExt();
    if (!fieldView())
        return;
    _holes = std::make_shared<Container>();
    _holes->setAlpha(0);
    fieldView()->gemsEffectsLayer().add(_holes);
    for (const CellModel* cell : behaviorPattern().getTargetCells()) {
        const auto hole = addEffect(*cell, "AnimSkillRedHatTwo", GIRL_ATLAS);
        hole->play("AnimPlusCell", "AnimPlusCell");
        _holes->add(hole);
    }
    tween(fieldView()->clock(), _holes, FADE_SECONDS).to(ALPHA, 1);
}

void GirlUsefulSkillCommand::destroyExt() {
    if (_holes)
        _holes->removeFromParent(true);
    AbstractHeroSkillCommand::destroyExt();
}

void GirlUsefulSkillCommand::touched(CellModel* cell) {
    if (!behaviorPattern().canApplyToCell(cell))
        return cancel();
    act();
    if (_holes)
        std::exchange(_holes, nullptr)->removeFromParent(true);
    fly(*cell, _alive.guard([this, cell] {
        BoardSound::play(AudioName::SKILL_HAT2);
        behaviorPattern().applyToCell(cell);
        finish();
    }));
}

// From the skill's button into the hole, and grows there.
void GirlUsefulSkillCommand::fly(CellModel& cell, std::function<void()> landed) {
    constexpr float SPEED = 1200, PI = std::numbers::pi_v<float>;
    const auto button = stage().usefulSkillButton ? stage().usefulSkillButton() : std::nullopt;
    const auto bean = addEffect(cell, "AnimSkillRedHatTwo", GIRL_ATLAS);
    if (!bean || !button)
        return landed();
    const CannonBallPath path{.from = fieldView()->gemsEffectsLayer().toLocal(*button),
                              .to = bean->position(),
                              .offsetCoefficient = 0.1f,
                              .rotationOffset = PI / 2};
    bean->play("AnimBean", "BeanFly");
    bean->setPosition(path.from);
    ::fly(fieldView()->clock(), bean, path, path.distance() / SPEED)
        .onComplete([bean = bean.get(), landed = std::move(landed)] {
            bean->setRotation(0);
            bean->playLast("AnimBean", "BeanGrow", landed);
        });
}
