#include "game/boosters/AbstractBoosterCommand.h"

#include "game/boosters/BoosterPuppet.h"

AbstractBoosterCommand::AbstractBoosterCommand(std::string id, const PlayStage& stage, const Look& look)
    : _id(std::move(id)),
      _stage(stage),
      _look(look) {}

AbstractBoosterCommand::~AbstractBoosterCommand() = default;

void AbstractBoosterCommand::executeExt() {
    BaseBoosterCommand::executeExt();
    behaviorPattern().boosterId = _id;
    changeStateAnimation(State::BEGAN);
}

void AbstractBoosterCommand::destroyExt() {
    _glow.clear();
    changeStateAnimation(State::END);
    BaseBoosterCommand::destroyExt();
    dispatch(isCanceled() ? BoosterEvent::DESTROYED : BoosterEvent::FINISH);
}

void AbstractBoosterCommand::confirmMobileBoosterUse() {
    _glow.clear();
    changeStateAnimation(State::USE);
    use();
}

TQGameFieldView* AbstractBoosterCommand::fieldView() const {
    return dynamic_cast<TQGameFieldView*>(view());
}

std::shared_ptr<GemView> AbstractBoosterCommand::viewOf(const CellModel& cell) const {
    return fieldView() && cell.gem() ? fieldView()->getEntityViewByModel(*cell.gem()) : nullptr;
}

// Aiming

bool AbstractBoosterCommand::isTouchOnBooster(Point global) const {
    return _isLocked || (_stage.isOnButtons && _stage.isOnButtons(global));
}

void AbstractBoosterCommand::touchEnd(CellModel* cell, Point global) {
    if (isTouchOnBooster(global))
        return;
    behaviorPattern().select(cell);
    aim(cell);
    if (_target)
        dispatch(BoosterEvent::TARGET);
}

// What can't be hit is no target, and the player sees at once that there is none.
void AbstractBoosterCommand::aim(CellModel* cell) {
    if (!behaviorPattern().canHoverEntity(cell))
        cell = nullptr;
    if (cell == _target)
        return;
    _target = cell;
    _glow.clear();
    changeStateAnimation(cell ? State::HOVER_ON : State::HOVER_OFF);
    if (cell)
        _glow.show(fieldView(), behaviorPattern().getTargetCells());
    else
        targetLost();
}

// The puppet

void AbstractBoosterCommand::beginAnimation() {
    if (!fieldView())
        return;
    _puppet = std::make_unique<BoosterPuppet>(_stage, _look.puppet, _look.scale);
    _puppet->play(_look.emerging);
    const Container& ground = fieldView()->cellsGroundLayer();
    _puppet->moveTo(ground.toGlobal(ground.ownBounds().center()));
}

// It stays over the board.
void AbstractBoosterCommand::moveCursor(CellModel*, Point global) {
    const Container* ground = fieldView() ? &fieldView()->cellsGroundLayer() : nullptr;
    if (_puppet && ground && ground->ownBounds().contains(ground->toLocal(global)))
        _puppet->moveTo(global);
}

void AbstractBoosterCommand::hoverOnAnimation() {
    if (_puppet)
        _puppet->play(_look.hover);
}

void AbstractBoosterCommand::hoverOffAnimation() {
    if (_puppet)
        _puppet->play(_look.out);
}

void AbstractBoosterCommand::useAnimation() {
    if (_puppet)
        _puppet->play(_look.use);
}

void AbstractBoosterCommand::endAnimation() {
    if (_puppet)
        _puppet->fadeOut();
    _puppet.reset();
}
