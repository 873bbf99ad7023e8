/*
 * Gives the three boosters their patterns, puppets and timing. Each useAnimation() starts the show
 * and puts the work on _juggler; when the delay is over, the pattern changes the board and
 * finalize() ends the command. Where there is no view, the puppets are missing and the board still
 * changes. Bow and mirror work on the target the player aims at, while the lamp takes the cells
 * its pattern has picked.
 */
#include "game/boosters/BoosterCommands.h"

#include "core/Log.h"
#include "game/boosters/BoosterModel.h"
#include "match3/art/BoardSound.h"
#include "match3/mechanics/patterns/ColorCollectorPattern.h"
#include "match3/mechanics/patterns/EraseCellContentPattern.h"
#include "match3/mechanics/patterns/GemsTransformPattern.h"
#include "match3/turn/TQSwapGamePlayController.h"

// The finder is copied into each factory and asked only when a command is made, so a command gets
// the stage of that moment.
void addBoosterCommands(TQSwapGamePlayController& play, const PlayStage::Finder& stage) {
    play.addBoosterType(BoosterTypes::BOOSTER_MAGIC_BOW,
                        [stage] { return std::make_shared<MagicBowBoosterCommand>(stage()); });
    play.addBoosterType(BoosterTypes::BOOSTER_MAGIC_LAMP,
                        [stage] { return std::make_shared<MagicLampBoosterCommand>(stage()); });
    play.addBoosterType(BoosterTypes::BOOSTER_MAGIC_MIRROR,
                        [stage] { return std::make_shared<MirrorBoosterCommand>(stage()); });
}

// The bow

MagicBowBoosterCommand::MagicBowBoosterCommand(PlayStage& stage)
    : AbstractBoosterCommand(BoosterTypes::BOOSTER_MAGIC_BOW, stage) {}

std::unique_ptr<BaseBoosterBehaviorPattern> MagicBowBoosterCommand::createPattern() {
    return std::make_unique<EraseCellContentPattern>(session());
}

void MagicBowBoosterCommand::beginAnimation() {
    _cursor = std::make_shared<BoosterBowView>(stage().pictures());
    _cursor->showAt(middleOfBoard());
}

void MagicBowBoosterCommand::hoverOnAnimation() {
    // Clears the glow of the former target, which would otherwise stay lit beside the new one.
    hoverOffAnimation();
    _glow.addRocking(fieldView(), *target(), 0.5);
}

void MagicBowBoosterCommand::hoverOffAnimation() {
    _glow.clear();
    if (bow())
        bow()->idle();
}

// A bow that has shot goes by itself, so the command lets go of it.
void MagicBowBoosterCommand::useAnimation() {
    Log::log(LOG, this, "onBoosterApply => cellModel:", target()->row(), target()->column());
    BoardSound::play(SoundType::APPLY_BOOSTER_1);
    if (bow())
        bow()->action();
    _cursor.reset();
    aimArrow();
}

void MagicBowBoosterCommand::aimArrow() {
    constexpr double ARROW_SECONDS = 0.7;
    _juggler->call(ARROW_SECONDS, [this] { destroyGem(); });
}

// The gem is read only after applyToCell(), since the hit may have changed it. If the pattern
// returns false and a BUTTERFLY_3 is there now, aimArrow() waits another 0.7 seconds and this
// method runs again; the early return keeps finalize() for the last arrow.
void MagicBowBoosterCommand::destroyGem() {
    Log::log(LOG, this, "destroyGem");
    if (!behaviorPattern().applyToCell(target())) {
        // A butterfly that has left its cocoon is collected by a second arrow.
        const BaseGemModel* gem = target()->gem();
        const bool isOut = gem && gem->type() == GemTypes::BUTTERFLY_3;
        BoardSound::play(isOut ? SoundType::COLLECT_BUTTERFLY : SoundType::TRANSFORM_BUTTERFLY);
        if (isOut)
            return aimArrow();
    }
    finalize();
}

// The mirror

MirrorBoosterCommand::MirrorBoosterCommand(PlayStage& stage)
    : AbstractBoosterCommand(BoosterTypes::BOOSTER_MAGIC_MIRROR, stage) {}

std::unique_ptr<BaseBoosterBehaviorPattern> MirrorBoosterCommand::createPattern() {
    return std::make_unique<ColorCollectorPattern>(session());
}

void MirrorBoosterCommand::beginAnimation() {
    _cursor = std::make_shared<BoosterMirrorView>(stage().pictures());
    _cursor->showAt(middleOfBoard(), 1.5f);
}

void MirrorBoosterCommand::updateHoverState(CellModel* cell) {
    // Null is ignored, so the mirror keeps its target when the finger is over no cell. A cell that
    // can't be hit still goes to the base class, which drops the target.
    if (cell)
        AbstractBoosterCommand::updateHoverState(cell);
}

void MirrorBoosterCommand::onTargetIsLost() {
    // moveCursor() reports a loss without State::HOVER_OFF, so the glow has to be cleared here as
    // well.
    _glow.clear();
    AbstractBoosterCommand::onTargetIsLost();
}

void MirrorBoosterCommand::hoverOnAnimation() {
    const int type = target()->gem()->type();
    if (mirror())
        mirror()->hover(type);
    _glow.clear();
    if (!GemTypes::isDoorButtonType(type))
        for (const CellModel* cell : behaviorPattern().getTargetCells())
            _glow.add(fieldView(), *cell);
}

void MirrorBoosterCommand::hoverOffAnimation() {
    if (mirror())
        mirror()->out();
    _glow.clear();
}

void MirrorBoosterCommand::useAnimation() {
    constexpr double SHAKE_SECONDS = 0.5;
    constexpr int SHAKES = 5;
    BoardSound::play(SoundType::APPLY_BOOSTER_2);
    behaviorPattern().select(target(), true);
    if (mirror()) {
        mirror()->click();
        fieldView()->shake(3);
    }
    // One shake lasts 1.5 times .seconds: 0.5 / 5 / 1.5 is about 0.067, which makes 0.1 seconds.
    // The first shake and its 4 repeats fill the 0.5 seconds before collect().
    for (const CellModel* cell : behaviorPattern().getTargetCells())
        if (const auto gem = viewOf(*cell))
            gem->animate(GemShiver{.seconds = SHAKE_SECONDS / SHAKES / 1.5, // half of it out, all of it back
                                   .repeatCount = SHAKES - 1,
                                   .amplitude = BoardArt::CELL / 24});
    _juggler->call(SHAKE_SECONDS, [this] { collect(); });
}

// The gems fly into the mirror, unless the level asks for them and they fly to their goal.
void MirrorBoosterCommand::collect() {
    const int type = target()->gem()->type();
    // A cell feature goal is passed over even when its type number equals that of the gem.
    const bool isGoal = std::ranges::any_of(board().objectives(), [type](const ObjectivePtr& goal) {
        return goal->objectiveType() != LevelObjectiveTypes::CELL_FEATURE_TYPE && goal->type() == type;
    });
    for (const CellModel* cell : behaviorPattern().getTargetCells()) {
        const auto gem = viewOf(*cell);
        if (!gem)
            continue;
        // The shiver is stopped and the copy taken before apply() below, while the gem can still
        // be found in its view.
        gem->stopAnimation();
        if (!isGoal && !GemTypes::isDoorButtonType(type) && mirror()->parent())
            drawIn(*gem);
    }
    behaviorPattern().apply();
    finalize();
}

void MirrorBoosterCommand::drawIn(const GemView& gem) {
    constexpr double SECONDS = 0.5;
    Container& layer = fieldView()->layerFlight();
    const std::shared_ptr<Container> picture = gem.copy();
    picture->setPosition(gem.position());
    layer.add(picture);
    // The goal is the mirror's own origin in the layer's coordinates, worked out once for the
    // whole flight.
    const Point goal = layer.toLocal(mirror()->toGlobal({}));
    tween(fieldView()->clock(), picture, SECONDS)
        .to(X, goal.x)
        .to(Y, goal.y)
        .to(SCALE, 0.5f)
        .onComplete([picture = picture.get()] { picture->removeFromParent(true); });
}

void MirrorBoosterCommand::endAnimation() {
    // A paid mirror fades by itself. Dropping _cursor first keeps the base class from releasing it
    // at once; an unpaid one is left to the base class.
    if (isPaid() && mirror()) {
        mirror()->fadeOut(Ease::IN_BACK);
        _cursor.reset();
    }
    AbstractBoosterCommand::endAnimation();
}

// The lamp

MagicLampBoosterCommand::MagicLampBoosterCommand(PlayStage& stage)
    : AbstractBoosterCommand(BoosterTypes::BOOSTER_MAGIC_LAMP, stage) {}

// BoosterView::use() asks this before the lamp starts. An empty cell doesn't count; 3 plain gems
// are enough, 2 are not.
bool MagicLampBoosterCommand::hasEnoughGems(const GameFieldModel& board) {
    const auto isPlain = [](const CellModel* cell) {
        const BaseGemModel* gem = cell->gem();
        return gem && gem->subType() == GemSubType::SIMPLE && !gem->hasLabel() &&
               !gem->isElementToCollect() && !GemTypes::isButterflyType(gem->type()) &&
               !gem->has(GemTypes::NEVER_MATCHES) && gem->type() != GemTypes::BASKET &&
               gem->type() != GemTypes::WITCH_GUN && !cell->hasBlockGemFeature();
    };
    return std::ranges::count_if(board.cells(), isPlain) >= COUNT_GEMS_FOR_TRANSFORM;
}

std::unique_ptr<BaseBoosterBehaviorPattern> MagicLampBoosterCommand::createPattern() {
    return std::make_unique<GemsTransformPattern>(session(), COUNT_GEMS_FOR_TRANSFORM);
}

void MagicLampBoosterCommand::readyToUse() {
    // Locked before TARGET goes out, so touches can neither move the target nor fire the lamp
    // while the player decides.
    lockMovingBooster();
    if (hasTarget())
        dispatch(BoosterEvent::TARGET);
}

// Goes by the pattern's cells and not by _target, since a lamp needs no touch. With fewer than 3
// cells there is no target, and readyToUse() stays silent.
bool MagicLampBoosterCommand::hasTarget() const {
    return behaviorPattern().getTargetCells().size() == COUNT_GEMS_FOR_TRANSFORM;
}

void MagicLampBoosterCommand::apply() {
    if (isLocked())
        return;
    Log::log(LOG, this, "applyBooster");
    changeStateAnimation(State::USE);
    finalize();
}

// A lamp that was never told `readyToUse` fires at a touch. In the game every lamp is told so at once.
void MagicLampBoosterCommand::touchBegan(CellModel*, Point) {
    if (!isLocked() && hasTarget())
        confirmMobileBoosterUse();
}

// It waits over its button, unseen, until it is paid for.
void MagicLampBoosterCommand::beginAnimation() {
    const auto button = stage().getBoosterButtonPositionByID(BoosterTypes::BOOSTER_MAGIC_LAMP);
    _cursor = std::make_shared<BoosterLampView>(stage().pictures());
    _cursor->showAt(button.value_or(middleOfBoard()));
    _cursor->setVisible(false);
}

void MagicLampBoosterCommand::useAnimation() {
    constexpr double SECONDS_BETWEEN = 0.5;
    Log::log(LOG, this, "useAnimation");
    if (_cursor)
        _cursor->setVisible(true);
    // The three shots start after 0, 0.5 and 1 second, last cell first.
    double delay = 0;
    std::vector<CellModel*> cells = behaviorPattern().getTargetCells();
    std::ranges::reverse(cells);
    for (CellModel* cell : cells) {
        _juggler->call(delay, [this, cell] { fire(*cell); });
        delay += SECONDS_BETWEEN;
    }
}

void MagicLampBoosterCommand::fire(CellModel& cell) {
    BoardSound::play(SoundType::APPLY_BOOSTER_3);
    // Without a view or a lamp there is no flight and the cell is changed right away, so the count
    // in arrived() still reaches 3. The flight keeps a reference to the cell, which must outlast
    // it.
    if (const auto gem = viewOf(cell); gem && lamp())
        lamp()->action(*_juggler, gem, [this, &cell] { arrived(cell); });
    else
        arrived(cell);
}

// The screen lays the board out in the same event, so the new places are known a moment later.
void MagicLampBoosterCommand::onResize() {
    // The lamp may be gone when this runs, so it is asked for inside the call.
    _juggler->call(0, [this] {
        if (lamp())
            lamp()->resize();
    });
}

void MagicLampBoosterCommand::arrived(CellModel& cell) {
    constexpr double REST_SECONDS = 0.5;
    if (!behaviorPattern().applyToCell(&cell))
        Log::warn(LOG, this, "WARNING: Cannot get entityView. currentGem:", cell.row(), cell.column(),
                  "gameFieldView:", fieldView() ? "shown" : "none");
    // Cells that failed count as well, otherwise the command would not end. The third arrival ends
    // it 0.5 seconds later.
    if (++_transformed == COUNT_GEMS_FOR_TRANSFORM)
        _juggler->call(REST_SECONDS, [this] {
            Log::log(LOG, this, "finalizeBooster");
            finalize();
        });
}

void MagicLampBoosterCommand::endAnimation() {
    Log::log(LOG, this, "endAnimation");
    // The reverse of the mirror: a cancelled lamp fades by itself, so _cursor is dropped, and one
    // that has done its work is released by the base class.
    if (isCanceled() && lamp()) {
        lamp()->stop();
        _cursor.reset();
    }
    AbstractBoosterCommand::endAnimation();
}
