#include "game/skills/AbstractHeroSkillCommand.h"

void AbstractHeroSkillCommand::destroyExt() {
    _glow.clear();
    BaseBoosterCommand::destroyExt();
}

void AbstractHeroSkillCommand::cancelInternal() {
    dispatch(ACTIVATION_CANCEL);
    commandComplete();
}

void AbstractHeroSkillCommand::act() {
    _isActing = true;
    _glow.clear();
    _heroes.onHeroSkillCommandApply();
    dispatch(ANIMATION_TRIGGER);
}

void AbstractHeroSkillCommand::finish() {
    dispatch(ACTIVATION_COMPLETE);
    commandComplete();
}

std::shared_ptr<SkillEffect> AbstractHeroSkillCommand::addEffect(const CellModel& cell, const char* skeleton,
                                                                 const char* atlas) const {
    if (!fieldView())
        return nullptr;
    auto effect = std::make_shared<SkillEffect>(_stage.pack, skeleton, atlas);
    effect->setPosition(fieldView()->getCellCenterPoint(cell.position()));
    fieldView()->gemsEffectsLayer().add(effect);
    return effect;
}

// Touches

bool AbstractHeroSkillCommand::isTouchOnBooster(Point global) const {
    return _isActing || (_stage.isOnButtons && _stage.isOnButtons(global));
}

void AbstractHeroSkillCommand::updateHoverState(CellModel* cell) {
    if (!behaviorPattern().canHoverEntity(cell) || !cell->gem())
        cell = nullptr;
    if (cell == _hovered)
        return;
    _hovered = cell;
    _glow.clear();
    if (cell)
        _glow.show(fieldView(), reachedFrom(*cell));
}

void AbstractHeroSkillCommand::touchBegan(CellModel* cell, Point global) {
    if (isTouchOnBooster(global))
        return;
    behaviorPattern().select(cell);
    touched(cell);
}

void AbstractHeroSkillCommand::touchEnd(CellModel* cell, Point global) {
    if (!isTouchOnBooster(global))
        released(cell);
}
