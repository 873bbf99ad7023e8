// How gems, cell features and single layers of them leave the board: they fly to a goal, fall off, or fade.
#include "match3/animators/AnimatorFactory.h"
#include "match3/animators/CellActionAnimator.h"
#include "match3/art/BoardSound.h"
#include "match3/board/level/LevelObjectiveVO.h"
#include "match3/effects/CollectItemAnimation.h"

using namespace FieldActionType;

// Picks the take method that supplies _item. The two layer kinds start without waiting for the
// view to come to rest.
enum class Leaving { GEM, LAYER_OF_GEM, FEATURE, LAYER_OF_FEATURE };
// What leave() does with _item: COLLECT flies it to the view point of the requirement, DROP and
// HIDE hand it to an effect of their own.
enum class Way { COLLECT, DROP, HIDE };

// One row of the table below. The release time is in seconds, counted from the start of play,
// after which the animator asks to release.
struct LeavingKind {
    int actionType;
    Leaving what;
    Way way;
    double releaseTime = 0.1;
};

// Registration and kind() both read this table, so a new row is enough to have another action type
// handled here. A dropped layer of a gem is hidden rather than dropped, and a downgraded feature
// holds the board for 0.2 seconds instead of 0.1.
static constexpr LeavingKind KINDS[] = {
    {COLLECT_FIELD_ELEMENT, Leaving::GEM, Way::COLLECT},
    {DROP_FIELD_ELEMENT, Leaving::GEM, Way::DROP},
    {HIDE_FIELD_ELEMENT, Leaving::GEM, Way::HIDE},
    {COLLECT_FIELD_ELEMENT_GRADATION, Leaving::LAYER_OF_GEM, Way::COLLECT},
    {DROP_FIELD_ELEMENT_GRADATION, Leaving::LAYER_OF_GEM, Way::HIDE},
    {COLLECT_CELL_FEATURE, Leaving::FEATURE, Way::COLLECT},
    {DROP_CELL_FEATURE, Leaving::FEATURE, Way::DROP},
    {DOWNGRADE_CELL_FEATURE, Leaving::LAYER_OF_FEATURE, Way::DROP, 0.2},
};

// Takes a view, or a piece of one, off the board in createAnimations(), keeps it in _item while an
// effect moves it, and removes it in finish(). Whichever way leave() chooses, the path ends in
// finish(), which also brings the visible count of a requirement up to date.
class LeavingElementAnimator : public CellActionAnimator {
public:
    void empty() override;

protected:
    FieldEntityView* waitsFor() override;
    void createAnimations() override;
    void playStartSound() override;
    double releaseTime() const override { return _releaseTime; }

private:
    const LeavingKind& kind() const;
    std::shared_ptr<DisplayObject> takeGem();
    std::shared_ptr<DisplayObject> takeLayerOfGem();
    std::shared_ptr<DisplayObject> takeFeature();
    void showGemUnderFeature(const CellFeatureModel& feature);
    void logMissingView() const;
    void leave();
    void collect();
    template <class Effect> void moveTo(Container& layer);
    void finish();

    // Null when nothing was taken, and again once finish() or empty() has removed it.
    std::shared_ptr<DisplayObject> _item; // it belongs to this animator
    double _releaseTime = 0;
    // Turns false only when the view of a dropped feature says so; leave() then removes the piece
    // without an effect.
    bool _isAnimateDrop = true;
};

// The result is dereferenced as it is, so the action type must be one of the table. Registering
// from the same table keeps to that.
const LeavingKind& LeavingElementAnimator::kind() const {
    return *std::ranges::find(KINDS, action().actionType, &LeavingKind::actionType);
}

// A whole gem or feature must have come to rest before it is taken. For single layers null is
// returned, which means start at once.
FieldEntityView* LeavingElementAnimator::waitsFor() {
    if (kind().what == Leaving::GEM)
        return gemView().get();
    if (kind().what == Leaving::FEATURE)
        return view().getCellFeatureByModel(*action().cell.cellFeature).get();
    return nullptr;
}

void LeavingElementAnimator::createAnimations() {
    // Set before anything is taken, because takeFeature() may clear the flag and leave() may cut
    // the release time to 0.
    _releaseTime = kind().releaseTime;
    _isAnimateDrop = true;
    // Both pointers are fetched before leave(), which can reach the listeners in finish(). If one
    // of them empties this animator, its action is gone and gem() can no longer be asked.
    const GemPtr gone = gem();
    const FeaturePtr feature = action().cell.cellFeature;
    if (gone) {
        _item = kind().what == Leaving::GEM ? takeGem() : takeLayerOfGem();
        CellActionAnimator::createAnimations();
    } else {
        _item = takeFeature();
    }
    // Noted now, because leave() may run finish() at once, and that clears _item.
    const bool isTaken = _item != nullptr;
    leave();
    // The new count is announced last, because a listener may end the level.
    if (gone)
        gone->updateChangeCount();
    else if (isTaken)
        feature->updateCountChange();
}

void LeavingElementAnimator::leave() {
    if (!_item) {
        // Nothing is seen of a gem that just goes, so nobody waits for it.
        if (kind().what == Leaving::GEM && kind().way != Way::COLLECT)
            _releaseTime = 0;
        return finish();
    }
    // The gems that made a special gem have flown into it, and a finished tracery vanishes where it lies.
    if ((isUnder(MATCH_TRANSFORM) || !_isAnimateDrop) && kind().way != Way::COLLECT) {
        // With 0 the base asks to release as soon as play has started, without a timer.
        _releaseTime = 0;
        return finish();
    }
    switch (kind().way) {
    case Way::COLLECT:
        return collect();
    case Way::DROP:
        return moveTo<DropItemAnimation>(view().layerFlight());
    case Way::HIDE:
        return moveTo<HideItemAnimation>(kind().what == Leaving::GEM ? view().entitisLayer()
                                                                     : view().gemsEffectsLayer());
    }
}

// Null means that the view is already gone. leave() then goes straight to finish(), so a
// requirement still gets its visible count.
std::shared_ptr<DisplayObject> LeavingElementAnimator::takeGem() {
    // A label has an action of its own, and shows itself again when that is played.
    if (GemTypes::isLabelType(gem()->type()))
        view().addEntity(gem());
    const std::shared_ptr<GemView> gone = view().pullOutEntity(*gem());
    // Several blasts may hit one super bomb, and the first of them has taken its view.
    if (gone)
        gone->showLast();
    else if (!gem()->isSuperBomb())
        logMissingView();
    return gone;
}

// Only a piece is taken here, and the gem's own view is not pulled out. A gem without a view gives
// null and no log entry.
std::shared_ptr<DisplayObject> LeavingElementAnimator::takeLayerOfGem() {
    return gemView() ? gemView()->takePiece() : nullptr;
}

// The count is the one after the hit. With no sub-actions, a count of 0 yields a piece and removes
// the view; a count of 2 that has just changed yields a piece and leaves the view; a count of 2
// that has not changed yields null.
std::shared_ptr<DisplayObject> LeavingElementAnimator::takeFeature() {
    const CellFeatureModel& feature = *action().cell.cellFeature;
    const auto from = view().getCellFeatureByModel(feature);
    // This comes before the early return, so the covered gem appears even when an earlier blast
    // has taken the feature's view.
    if (kind().what == Leaving::FEATURE)
        showGemUnderFeature(feature);
    // Where two blasts have cleared one feature, the first has taken its view.
    if (!from && feature.count() > 0)
        logMissingView();
    // A layer that counts toward a goal is taken by the action that brings it there. A part of a tracery may
    // keep its last layer.
    if (!from || !action().subActions.empty() || (feature.count() > 0 && !feature.countChanged()))
        return nullptr;
    const auto piece = from->takePiece();
    // Only a feature that drops as a whole plays its destruction, and only here can the view veto
    // the drop effect.
    if (kind().what == Leaving::FEATURE && kind().way == Way::DROP) {
        _isAnimateDrop = from->isAnimateDrop();
        from->animate(CellFeatureView::Animation::DESTROY);
    }
    if (feature.count() == 0)
        view().removeCellFeatureView(feature);
    return piece;
}

// Does nothing unless the feature can replace a gem, the cell holds one, and that gem has a view.
void LeavingElementAnimator::showGemUnderFeature(const CellFeatureModel& feature) {
    const BaseGemModel* covered = feature.isCanReplaceGem() ? action().cell.cell->gem() : nullptr;
    if (const auto shown = covered ? view().getEntityViewByModel(*covered) : nullptr)
        shown->setVisible(true);
}

// The wording for a drop is the default and therefore serves HIDE as well.
void LeavingElementAnimator::logMissingView() const {
    const char* line = "::createAnimations() - fail to drop element. View is null :";
    if (kind().what == Leaving::LAYER_OF_FEATURE)
        line = "::startPlay() - fail to downgrade element. View is null :";
    else if (kind().way == Way::COLLECT)
        line = "::createAnimations() - fail to collect element. View is null :";
    Log::error(LOG, line, action().cell.toString());
    if (action().actionType == COLLECT_FIELD_ELEMENT)
        Log::warn(LOG, "::startPlay() - _itemView is null :", action().toString());
}

// _item stays set while the effect plays, so empty() can still remove it; at the end of the effect
// finish() does.
template <class Effect> void LeavingElementAnimator::moveTo(Container& layer) {
    const auto effect = effects().receiveAnimation<Effect>();
    effect->init(_item, &layer);
    registerAnimation(effect, [this] { finish(); });
}

void LeavingElementAnimator::collect() {
    using Flight = CollectItemAnimation;
    // The item's origin is made global so that it can be measured against the goal's view point.
    // The flight time is that distance over the speed: 600 units at a speed of 1200 take 0.5
    // seconds.
    const Point from = _item->toGlobal({});
    // An action that collects must carry a requirement, since it is dereferenced here without a
    // test.
    const LevelObjectiveVO& goal = *action().requirement;
    const Point to{static_cast<float>(goal.viewPointX), static_cast<float>(goal.viewPointY)};
    const float speed = factory().getFlightSpeed(view().layerFlight().stage());

    // A label flies as bubbles, and a gem of a true colour that is no bomb flies as a token in its
    // colour. A BUG subtype keeps the colour but flies as itself, as does everything else, with
    // colour -1.
    Flight::Way way = Flight::Way::ITSELF;
    int color = -1;
    if (kind().what == Leaving::GEM && GemTypes::isLabelType(gem()->type())) {
        way = Flight::Way::BUBBLES;
        // The cast holds because for a whole gem _item came from takeGem(), which returns a
        // GemView.
        static_cast<GemView&>(*_item).animateDestruction();
    } else if (kind().what == Leaving::GEM && GemTypes::isTrueColorType(gem()->type()) && !gem()->isBomb()) {
        color = gem()->type();
        if (gem()->subType() != GemSubType::BUG)
            way = Flight::Way::TOKEN;
    }
    const auto effect = effects().receiveAnimation<Flight>();
    // With no flight to play the item goes at once, and the goal still gets its count.
    if (!effect)
        return finish();
    effect->init(_item, view().layerFlight(), {to, (to - from).length() / speed, way, color},
                 [this] { board().context().callbacks.call(AnimatorCallbackManager::REQUIREMENT_FLY_END); });
    registerAnimation(effect, [this] { finish(); });
    board().context().callbacks.call(AnimatorCallbackManager::REQUIREMENT_FLY_START);
}

void LeavingElementAnimator::finish() {
    // _item is cleared before anything is called, so an empty() that comes from a listener finds
    // nothing to remove a second time. The lambda holds the item from here on.
    if (const auto item = std::exchange(_item, nullptr)) {
        const auto remove = [item] { item->removeFromParent(true); };
        // A view collected for a requirement gets the removal as a callback. A piece that is no
        // FieldEntityView, or an item without a requirement, is removed right away.
        auto* collected = action().requirement ? dynamic_cast<FieldEntityView*>(item.get()) : nullptr;
        collected ? collected->activateCollectState(remove) : remove();
    }
    if (!action().requirement)
        return;
    // Whoever sees the counter change may end the level, so the counter comes last.
    LevelObjectiveVO& goal = *action().requirement;
    // The goal was fetched beforehand, because a listener of this call may empty the animator, and
    // action() cannot be used after that.
    if (gem())
        board().context().callbacks.call(AnimatorCallbackManager::REQUIREMENT_FLY_END);
    goal.updateVisualCount();
}

// Some things are heard breaking.
void LeavingElementAnimator::playStartSound() {
    // The first case that fits wins, so a bomb sounds as a bomb whatever its type. Features are
    // looked at only without a gem, because entity() prefers the gem.
    if (kind().what == Leaving::GEM && gem()->isBomb())
        BoardSound::play(AudioName::DEST_BOMB);
    else if (kind().what == Leaving::GEM && gem()->type() == GemTypes::STONE)
        BoardSound::play(AudioName::STONE_DESTROY);
    else if (!gem() && entity().type() == CellFeatureTypes::GRID_FEATURE_ELEMENT)
        BoardSound::play(AudioName::THORN_DESTROY);
    else if (!gem() && entity().type() == CellFeatureTypes::REED_FEATURE_ELEMENT)
        BoardSound::play(AudioName::SAND_DESTROY);
}

// An item is left here only if finish() has not run. It is taken off the display before the base
// empties the effects that were moving it.
void LeavingElementAnimator::empty() {
    if (_item)
        std::exchange(_item, nullptr)->removeFromParent(true);
    CellActionAnimator::empty();
}

void registerElementAnimators(AnimatorFactory& factory) {
    for (const LeavingKind& kind : KINDS)
        factory.registerProductConstructor<LeavingElementAnimator>(kind.actionType);
}
