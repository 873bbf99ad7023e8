#include "game/skills/CatSkills.h"

#include "match3/effects/BoardSound.h"
#include "match3/mechanics/patterns/ExplosionPattern.h"
#include "match3/mechanics/patterns/GemsSwapPattern.h"

// The cross

std::unique_ptr<BaseBoosterBehaviorPattern> CatDestroySkillCommand::createPattern() {
    return std::make_unique<ExplosionPattern>(session(), ExplosionPattern::CROSS_EXPLOSION);
}

void CatDestroySkillCommand::touched(CellModel* cell) {
    if (behaviorPattern().canApplyToCell(cell)) {
        behaviorPattern().getTargetCells();
        act();
        behaviorPattern().apply();
        finish();
    } else if (!cell || cell->gem()) {
        cancel();
    }
}

// The exchange

std::unique_ptr<BaseBoosterBehaviorPattern> CatUsefulSkillCommand::createPattern() {
    return std::make_unique<GemsSwapPattern>(session());
}

void CatUsefulSkillCommand::touched(CellModel* cell) {
    const std::vector<CellModel*> chosen = behaviorPattern().getTargetCells();
    // The first one, or the second; anything else was no choice.
    const size_t picks = _paws.size() / 2;
    if (cell == nullptr || picks > 1 || chosen[picks] != cell)
        return cancel();
    mark(*cell);
    if (!chosen[1])
        return;
    act();
    constexpr double PAW_SECONDS = 0.4;
    _juggler->call(PAW_SECONDS, [this] { swap(); });
}

void CatUsefulSkillCommand::mark(const CellModel& cell) {
    BoardSound::play(AudioName::SKILL_CAT2);
    for (const char* puppet : {"AnimSplashA", "AnimElementPawA"}) {
        const auto paw = addEffect(cell, "AnimSkillCatTwo", "AnimPersAndSkill_1");
        if (paw)
            paw->play(puppet, puppet == std::string_view("AnimSplashA") ? "show" : "action");
        _paws.push_back(paw);
    }
}

void CatUsefulSkillCommand::swap() {
    const std::vector<CellModel*> chosen = behaviorPattern().getTargetCells();
    CellModel::swapGems(*chosen[0], *chosen[1]);
    const std::function<void()> search = _alive.guard([this] {
        behaviorPattern().apply();
        finish();
    });
    if (view())
        view()->showSwap(*chosen[0], *chosen[1], true, search);
    else
        search();
}

void CatUsefulSkillCommand::destroyExt() {
    for (size_t index = 0; index < _paws.size(); ++index)
        if (_paws[index])
            _paws[index]->playLast(index % 2 == 0 ? "AnimSplashA" : "AnimElementPawA", "hide");
    _paws.clear();
    AbstractHeroSkillCommand::destroyExt();
}
