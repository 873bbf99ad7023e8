/*
 * Decides which figures a level needs and fills the game screen's places for them. packNames()
 * needs no instance and names the packs for a level; assignView() shows or hides the places and
 * attaches the hero, the villain and its counter.
 */
#include "game/figures/LevelFigures.h"

#include "game/figures/BossViews.h"
#include "game/figures/HeroLayer.h"
#include "heroes/HeroesController.h"
#include "match3/board/level/BossLevelModel.h"

std::vector<std::string> LevelFigures::packNames(const FieldEditorVO* level) {
    std::vector<std::string> names;
    if (const std::string& hero = getController<HeroesController>()->getActivatedHero(); !hero.empty())
        names.push_back(CharacterAnimation::heroAsset(hero));
    if (level && level->boss)
        names.push_back(CharacterAnimation::bossAsset(level->boss->skin));
    return names;
}

bool LevelFigures::hasHero() const {
    constexpr int FIRST_LEVEL_WITH_HERO = 3;
    const auto& heroes = *getController<HeroesController>();
    // Ids below 3 have no hero; from 3 on the activated hero must also be available.
    return _board.id() >= FIRST_LEVEL_WITH_HERO && heroes.getAvailabilityHero(heroes.getActivatedHero());
}

void LevelFigures::assignView() {
    BossLevelModel* boss = _board.bossLevelModel();
    part("PersPosition").setVisible(hasHero());
    // The flag lies inside this place, so the place stays visible without a boss as long as there
    // is a hero.
    part("BossPosition").setVisible(boss || hasHero());
    part("BossPosition.ImageFlag").setVisible(!boss);
    part("Elements.ProgressBar.CounterBoss").setVisible(boss != nullptr);
    if (hasHero())
        attach(makeComponent<ActivatedHeroLayer>(_pictures, _board))
            .setViewObject(getViewChildByPath("PersPosition"));
    if (!boss)
        return;
    attach(makeComponent<BossAnimatedView>(_pictures, _board))
        .setViewObject(getViewChildByPath("BossPosition.ContainerBoss"));
    attach(makeComponent<BossSkillCounter>(_pictures, *boss))
        .setViewObject(getViewChildByPath("Elements.ProgressBar.CounterBoss"));
}
