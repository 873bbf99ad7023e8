/*
 * Two skills get their pictures here. The chain's animation lights all gems of the hovered colour
 * and keeps one view for each chosen cell, in the order of choice, so that the tail can be cut
 * off. The freeze's animation hangs a layer on the moves counter and works in the coordinates of
 * that layer. An arrow flies to its origin, land() then builds the ice and the countdown, and
 * update() brings the seconds from outside, before or after the landing.
 */
#include "game/skills/PigSkillAnimations.h"

#include "core/SystemManager.h"
#include "core/config/Device.h"
#include "match3/art/BoardSound.h"
#include "match3/board/gems/SorvanithGemTypes.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"
#include "platform/text/Text.h"
#include "resource/ConstantsAsset.h"

#include <numbers>

// The chain

static const char* raysOf(int color) {
    static constexpr const char* RAYS[] = {"AnimRedRays",   "AnimOrangeRays", "AnimYellowRays",
                                           "AnimGreenRays", "AnimBlueRays",   "AnimPurpleRays"};
    // The colour is used as an index, so a type that isn't a true colour takes the rays of
    // ENTITY_BLUE instead of reading outside the table.
    return RAYS[GemTypes::isTrueColorType(color) ? color : SorvanithGemTypes::ENTITY_BLUE];
}

PigDestroySkillAnimation::PigDestroySkillAnimation(const Pack& pictures, TQGameFieldView& field)
    : _source{pictures, "AnimSkillPigsOne",
              ConstantsAsset::HEROES_AND_SKILLS_ANIMATIONS[ConstantsAsset::PIGS]},
      _field(field) {}

PigDestroySkillAnimation::~PigDestroySkillAnimation() {
    for (const Link& link : _chain)
        link.view->removeFromParent(true);
}

// Only a change of colour matters: moving between two gems of one type keeps the glow. No cell and
// a cell without a gem count as the same empty type, which clears it.
void PigDestroySkillAnimation::touchHover(const CellModel* cell) {
    const int type = cell && cell->gem() ? cell->gem()->type() : GemTypes::HAS_NO_GEM_TYPE;
    if (std::exchange(_hoveredType, type) == type)
        return;
    _glow.clear();
    if (type == GemTypes::HAS_NO_GEM_TYPE)
        return;
    if (const auto gem = _field.getEntityViewByModel(*cell->gem()); gem && gem->disabled)
        return;
    for (const CellModel* other : _field.board().fieldUtils().getCellsByTypeSubtype(type))
        _glow.add(&_field, *other, {.startScale = 0.8f, .endScale = 1.3f});
}

// The cell must hold a gem, as its type chooses the rays. A cell that is already in the chain is
// left alone.
void PigDestroySkillAnimation::applySelectEffect(const CellModel& cell) {
    if (std::ranges::count(_chain, &cell, &Link::cell) > 0)
        return;
    const auto view = std::make_shared<Container>();
    const Point place = _field.getCellCenterPoint(cell.position());
    _source.addTo(*view, raysOf(cell.gem()->type()), place)->play();
    if (const auto connector = _chain.empty() ? nullptr : _source.pictures->getImage("Connector")) {
        const Point from = _field.getCellCenterPoint(_chain.back().cell->position());
        // Turned about its own middle and set halfway, the connector joins both cells: from (100,
        // 100) to (100, 200) it lies at (100, 150) with a quarter turn.
        connector->setPivot(connector->ownBounds().center());
        connector->setPosition((from + place) * 0.5f);
        connector->setRotation(std::atan2(place.y - from.y, place.x - from.x));
        view->add(connector);
    }
    _field.middleCellsEntitiesLayer().add(view);
    // Rays and connector share one container, so removing the link's view takes both.
    _chain.push_back({&cell, view});
}

// Links after the cell go too, since each connector starts at the cell before it. A cell that
// isn't in the chain gives the end, and nothing is removed.
void PigDestroySkillAnimation::applyDeselectEffect(const CellModel& cell) {
    const auto first = std::ranges::find(_chain, &cell, &Link::cell);
    for (auto link = first; link != _chain.end(); ++link)
        link->view->removeFromParent(true);
    _chain.erase(first, _chain.end());
}

// The freeze

// The number of moves is seen through the cosy's window. Lengths are those of the large art.
static constexpr float WINDOW_WIDTH = 200;
// The ice is placed at minus this point, which brings the middle of the window to the layer's
// origin.
static constexpr Point WINDOW_MIDDLE{42, 34};

PigUsefulSkillAnimation::PigUsefulSkillAnimation(const PlayStage& stage)
    : _stage(stage),
      _source{stage.pictures(), "AnimSkillPigsTwo",
              ConstantsAsset::HEROES_AND_SKILLS_ANIMATIONS[ConstantsAsset::PIGS]},
      _clock(SystemManager::getInstance()->clock()) {
    constexpr double FLIGHT_SECONDS = 0.5;
    _layer->setTouchable(false);
    SystemManager::getInstance()->underDialogsLayer()->add(_layer);
    // The layer must have its place and scale before the button's position is turned into its
    // coordinates below.
    followCounter();
    // This tween changes nothing itself; its updates keep the layer on the counter. The guard is
    // there because the main clock can outlast this object.
    tween(_clock, _layer, 1).repeat(0).onUpdate(_alive.guard([this] { followCounter(); }));

    const auto button = stage.usefulButtonPosition();
    const Point start = button ? _layer->toLocal(*button) : Point{};
    const auto snow = _source.addTo(*_layer, "AnimIceSnow", start);
    snow->setScale(0.8f);
    snow->playLast();
    const auto arrow = _source.addTo(*_layer, "AnimIceArrow", start);
    // The arrow flies to the origin with the left side of its picture ahead. From straight right
    // of the counter the direction is -π, and the half turn makes it 0, so the picture isn't
    // turned.
    arrow->setRotation(std::atan2(-start.y, -start.x) + std::numbers::pi_v<float>);
    arrow->play();
    tween(_clock, arrow, FLIGHT_SECONDS)
        .to(X, 0)
        .to(Y, 0)
        .onComplete(_alive.guard([this, arrow = arrow.get()] {
            arrow->removeFromParent(true);
            land();
        }));
}

PigUsefulSkillAnimation::~PigUsefulSkillAnimation() {
    _layer->removeFromParent(true);
}

// With no counter to cover, the layer is hidden but keeps its last place until one is there again.
void PigUsefulSkillAnimation::followCounter() {
    const std::optional<Rect> counter = _stage.movesCounter();
    _layer->setVisible(counter.has_value());
    if (!counter || !_layer->parent())
        return;
    const Point left = _layer->parent()->toLocal({counter->x, counter->center().y});
    _layer->setPosition(_layer->parent()->toLocal(counter->center()));
    // The window is made as wide as the counter. The layer already stands at the counter's middle,
    // so its distance to the left edge is half the width: for a counter 100 wide and a coefficient
    // of 1, 2 * 50 / 200 = 0.5. The position must therefore be set first.
    _layer->setScale(2 * (_layer->x() - left.x) / (WINDOW_WIDTH * Device::qualityCoeff()));
}

void PigUsefulSkillAnimation::land() {
    constexpr float DIGIT = 150, COSY_RIM = 30, COSY_BOTTOM = 70;
    constexpr Color WHITE = 0xffffff;
    const float art = Device::qualityCoeff();
    BoardSound::play(SoundType::HERO_SKILL_FREEZE_TIME);
    _ice = _source.addTo(*_layer, "AnimIce", WINDOW_MIDDLE * -art);
    _ice->play("AnimIceEmerging");
    const auto snow = _source.addTo(*_layer, "AnimIceSnow");
    snow->setAlpha(0);
    tween(_clock, snow, 0.2).to(ALPHA, 1);
    snow->playLast();
    _source.addTo(*_layer, "AnimDrops", Point{-WINDOW_MIDDLE.x, COSY_BOTTOM} * art)->play();

    _countdown =
        std::make_shared<Text>(DIGIT * art, DIGIT * art, "",
                               TextStyle{.font = "derezaboldFigures", .size = 120 * art, .color = WHITE});
    // With the pivot in the middle, the digit grows about its centre and not from a corner.
    _countdown->setPivot(Point{DIGIT / 2, DIGIT / 2} * art);
    // That is 100 + 30 + 75 = 205 units of the art from the counter's middle.
    _countdown->setX((WINDOW_WIDTH / 2 + COSY_RIM + DIGIT / 2) * art); // right of the counter
    _layer->add(_countdown);
    // Seconds that came in during the flight found no text to change, so the last of them is shown
    // now.
    update(_secondsLeft);
}

// The number is kept even if it isn't shown, because land() and playIceActive() read it. Only 5 to
// 1 are drawn; at 0 the digit 1 stays until the animation is taken away.
void PigUsefulSkillAnimation::update(int secondsLeft) {
    constexpr int MIN_VALUE = 5;
    _secondsLeft = secondsLeft;
    if (!_countdown || secondsLeft < 1 || secondsLeft > MIN_VALUE)
        return;
    _countdown->setText(std::to_string(secondsLeft));
    _countdown->setScale(0.1f);
    const auto settle = std::make_shared<Tween>(_countdown, 1.0 / 15);
    settle->to(SCALE, 1);
    // The digit springs from 0.1 to 1.1 and settles at 1, in about 0.23 seconds altogether, so it
    // is at rest well before the next second.
    tween(_clock, _countdown, 1.0 / 6).to(SCALE, 1.1f).next(settle);
}

void PigUsefulSkillAnimation::playIceActive() {
    if (_ice)
        _ice->play("AnimIceActive", nullptr, _secondsLeft + 1);
}
