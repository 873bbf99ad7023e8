#include "game/skills/PigSkills.h"

#include "core/SystemManager.h"
#include "framework/texts/FontProvider.h"
#include "match3/effects/BoardSound.h"
#include "match3/mechanics/patterns/ChainGemMechanicPattern.h"
#include "match3/mechanics/patterns/FreezeTimeOrStepsPattern.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"
#include "platform/text/Text.h"

#include <algorithm>
#include <cmath>
#include <numbers>

static constexpr const char* PIG_ATLAS = "AnimPersAndSkill_3";

// The chain

std::unique_ptr<BaseBoosterBehaviorPattern> PigsDestroySkillCommand::createPattern() {
    return std::make_unique<ChainGemMechanicPattern>(session());
}

// Before the first gem is chosen, all of its colour.
std::vector<CellModel*> PigsDestroySkillCommand::reachedFrom(CellModel&) {
    return _chain.empty() ? behaviorPattern().getTargetCells() : std::vector<CellModel*>();
}

void PigsDestroySkillCommand::touched(CellModel* cell) {
    if (!behaviorPattern().canApplyToCell(cell))
        return cancel();
    _isDrawing = true;
    // A chain that was let go of with one gem can be drawn on.
    if (!_chain.empty() && _chain.back() != cell)
        return moveCursor(cell, {});
    _chain = {cell};
    showChain();
}

// Onto a neighbour of the same colour, or back.
void PigsDestroySkillCommand::moveCursor(CellModel* cell, Point) {
    if (!_isDrawing || _chain.empty() || !behaviorPattern().canApplyToCell(cell) || cell == _chain.back() ||
        cell->gem()->type() != _chain.back()->gem()->type())
        return;
    if (_chain.size() > 1 && cell == _chain[_chain.size() - 2])
        _chain.pop_back();
    else if (std::ranges::find(_chain, cell) == _chain.end() && cell->isNeighborCell(*_chain.back()))
        _chain.push_back(cell);
    else
        return;
    showChain();
}

void PigsDestroySkillCommand::released(CellModel*) {
    _isDrawing = false;
    if (_chain.size() < 2)
        return;
    act();
    for (CellModel* cell : _chain)
        behaviorPattern().applyToCell(cell);
    finish();
}

void PigsDestroySkillCommand::destroyExt() {
    _chain.clear();
    showChain();
    AbstractHeroSkillCommand::destroyExt();
}

static const char* raysOf(int color) {
    switch (color) {
    case SorvanithGemTypes::ENTITY_RED:
        return "AnimRedRays";
    case SorvanithGemTypes::ENTITY_ORANGE:
        return "AnimOrangeRays";
    case SorvanithGemTypes::ENTITY_YELLOW:
        return "AnimYellowRays";
    case SorvanithGemTypes::ENTITY_GREEN:
        return "AnimGreenRays";
    case SorvanithGemTypes::ENTITY_VIOLET:
        return "AnimPurpleRays";
    default:
        return "AnimBlueRays";
    }
}

void PigsDestroySkillCommand::showChain() {
    for (const auto& link : std::exchange(_links, {}))
        link->removeFromParent(true);
    TQGameFieldView* field = fieldView();
    if (!field)
        return;
    dimOthers(!_chain.empty());
    if (_chain.size() > 1)
        BoardSound::play(SoundType::ACTIVATE_CHAIN_STEP);
    Container& below = field->middleCellsEntitiesLayer();
    const CellModel* before = nullptr;
    for (const CellModel* cell : _chain) {
        const Point place = field->getCellCenterPoint(cell->position());
        const auto rays = addEffect(*cell, "AnimSkillPigsOne", PIG_ATLAS);
        const char* puppet = raysOf(cell->gem()->type());
        rays->play(puppet, puppet);
        below.add(rays);
        _links.push_back(rays);
        if (const CellModel* last = std::exchange(before, cell))
            if (const auto link = stage().pack->getImage("Connector")) {
                const Point from = field->getCellCenterPoint(last->position());
                link->setPivot({link->width() / 2, link->height() / 2});
                link->setPosition((from + place) * 0.5f);
                link->setRotation(std::atan2(place.y - from.y, place.x - from.x));
                below.add(link);
                _links.push_back(link);
            }
    }
}

// What can't join the chain steps back.
void PigsDestroySkillCommand::dimOthers(bool dim) {
    for (const CellModel* cell : board().cells())
        if (const auto gem = cell->gem() ? fieldView()->getEntityViewByModel(*cell->gem()) : nullptr) {
            const bool isOther = dim && cell->gem()->type() != _chain.front()->gem()->type();
            gem->setAlpha(isOther ? 0.6f : 1);
        }
}

// The tea break

PigsUsefulSkillCommand::~PigsUsefulSkillCommand() {
    if (_cosy)
        _cosy->removeFromParent(true);
}

void PigsUsefulSkillCommand::run() {
    FreezeTimeOrStepsPattern::Settings settings{.seconds = _seconds,
                                                .timerBombBonus = ADD_TO_BOMBS_TIMER,
                                                .onTick = [this](int left) { showCounter(left); },
                                                .onComplete = _break.guard([this] { end(); })};
    _freeze = std::make_unique<FreezeTimeOrStepsPattern>(session(), std::move(settings));
    _clock = &session().clock;
    showBreak();
    // The board waits for moves again while the pigs have their tea.
    commandComplete();
    _freeze->apply();
}

void PigsUsefulSkillCommand::end() {
    if (_cosy)
        std::exchange(_cosy, nullptr)->removeFromParent(true);
    dispatch(ANIMATION_TRIGGER);
    dispatch(ACTIVATION_COMPLETE);
}

// The number of moves is seen through the cosy's window.
static constexpr float WINDOW_WIDTH = 200;
static constexpr Point WINDOW_MIDDLE{42, 34};

// A tea bag flies to the counter of moves, and a cosy comes down over it.
void PigsUsefulSkillCommand::showBreak() {
    constexpr double FLIGHT_SECONDS = 0.5;
    const SystemManager* systemManager = SystemManager::getInstance();
    const auto counter = _stage.movesCounter ? _stage.movesCounter() : std::nullopt;
    const auto button = _stage.usefulSkillButton ? _stage.usefulSkillButton() : std::nullopt;
    if (!view() || !systemManager || !counter || !button)
        return;
    Container& layer = *systemManager->underDialogsLayer();
    _cosy = std::make_shared<Container>();
    _cosy->setTouchable(false);
    layer.add(_cosy);
    const Point goal = layer.toLocal(counter->center()), start = layer.toLocal(*button);
    const float scale = counter->width / WINDOW_WIDTH;

    const auto bag = std::make_shared<SkillEffect>(_stage.pack, "AnimSkillPigsTwo", PIG_ATLAS);
    bag->setPosition(start);
    bag->setScale(scale);
    bag->setRotation(std::atan2(goal.y - start.y, goal.x - start.x) + std::numbers::pi_v<float>);
    bag->play("AnimIceArrow", "AnimIceArrow");
    _cosy->add(bag);
    tween(*_clock, bag, FLIGHT_SECONDS)
        .to(X, goal.x)
        .to(Y, goal.y)
        .onComplete(_break.guard([this, bag = bag.get(), goal, scale] {
            bag->removeFromParent(true);
            BoardSound::play(SoundType::HERO_SKILL_FREEZE_TIME);
            const auto cosy = std::make_shared<SkillEffect>(_stage.pack, "AnimSkillPigsTwo", PIG_ATLAS);
            cosy->setPosition(goal - WINDOW_MIDDLE * scale);
            cosy->setScale(scale);
            cosy->play("AnimIce", "AnimIceEmerging");
            _cosy->add(cosy);
        }));
}

// The last seconds are counted aloud.
void PigsUsefulSkillCommand::showCounter(int secondsLeft) {
    constexpr int MIN_VALUE = 5;
    constexpr Color WHITE = 0xffffff;
    const auto counter = _stage.movesCounter ? _stage.movesCounter() : std::nullopt;
    if (!_cosy || !counter || secondsLeft < 1 || secondsLeft > MIN_VALUE)
        return;
    if (!_countdown) {
        const float size = counter->width;
        _countdown = std::make_shared<Text>(
            size, size, "", TextStyle{.font = "derezaboldFigures", .size = size * 0.75f, .color = WHITE});
        _countdown->setPivot({size / 2, size / 2});
        _countdown->setPosition(_cosy->toLocal({counter->right() + size * 0.75f, counter->center().y}));
        _cosy->add(_countdown);
    }
    _countdown->setText(std::to_string(secondsLeft));
    _countdown->setScale(0.1f);
    tween(*_clock, _countdown, 1.0 / 4, Ease::OUT_BACK).to(SCALE, 1);
}
