// What happens to gems on the board besides matches: chains, shots, growth, blasts.
#include "match3/board/gems/BaseGunGemModel.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/effects/BoardSound.h"
#include "match3/effects/ColorSplash.h"
#include "match3/mechanics/moves/SwapRules.h"
#include "match3/view/TQGameFieldView.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

#include <algorithm>
#include <numbers>

void TQGameFieldView::gemAdded(const GemPtr& gem) {
    addEntity(gem)->unfold();
}

// Shrinks back from 1.4 times its size, to draw the eye to the change. A gem without a view is
// passed over.
void TQGameFieldView::gemChanged(const GemPtr& gem) {
    const auto view = getEntityViewByModel(*gem);
    if (!view)
        return;
    view->update();
    view->unfold(1.4f);
}

// The reed's resting place is read before the view is moved. It starts halfway between the two
// cells, for neighbours on their common edge, and slides home as it unfolds.
void TQGameFieldView::reedGrown(const FeaturePtr& reed, CellModel& from) {
    const auto view = addCellFeatureView(reed);
    const Point place = view->position();
    BoardSound::play(AudioName::SAND_APPEAR);
    view->setPosition((getCellCenterPoint(from.position()) + place) * 0.5f);
    view->unfold();
    tween(clock(), view, 0.3, Ease::OUT).to(X, place.x).to(Y, place.y);
}

// Shots

// A star flies this far from the gun.
Tween& TQGameFieldView::throwStar(const BaseGemModel& gun, Point way, float speed) {
    // `way` is a stretch in board units, not a target, and `speed` is units per second: 1500 units
    // at 3000 take half a second. Spin and flight are two tweens of equal length; the star's
    // removal hangs on the spin, which leaves onComplete of the returned flight to the caller.
    const Point from = getCellCenterPoint({gun.row(), gun.column()});
    const auto star = _art->image("entity_43", from);
    star->setScale(0.6f);
    layerFlight().add(star);
    if (const auto view = getEntityViewByModel(gun))
        view->unfold(1.3f);
    BoardSound::play(AudioName::CANNON_FIRE);
    const double seconds = way.length() / speed;
    tween(clock(), star, seconds).to(ROTATION, 2 * std::numbers::pi_v<float>).onComplete([star] {
        star->removeFromParent(true);
    });
    return tween(clock(), star, seconds).to(X, from.x + way.x).to(Y, from.y + way.y);
}

// To the edge of the board.
void TQGameFieldView::showShot(const BaseGunGemModel& gun) {
    static constexpr float SPEED = 3000;
    // The gun must stand on a cell, as the result of the search is used unchecked. The star flies
    // one cell further than the number counted: 4 cells give a way of 5.
    const CellPosition step = DirectionType::relativePosition(gun.aimDirection());
    const CellModel& start = *_board->fieldUtils().getCellByEntity(gun);
    const auto cells = _board->fieldUtils().getCellsFromStartToDirection(gun.aimDirection(), start).size();
    throwStar(gun,
              Point{static_cast<float>(step.column), static_cast<float>(step.row)} *
                  (BoardArt::CELL * static_cast<float>(cells + 1)),
              SPEED);
}

void TQGameFieldView::showBullet(const GemPtr& gun, const std::vector<CellModel*>& cells,
                                 std::function<void()> complete) {
    static constexpr float SPEED = 1500;
    const Point from = getCellCenterPoint({gun->row(), gun->column()});
    for (CellModel* cell : cells)
        clock().call((getCellCenterPoint(cell->position()) - from).length() / SPEED,
                     [this, cell] { showChange(*cell); });
    throwStar(*gun, getCellCenterPoint(cells.back()->position()) - from, SPEED)
        .onComplete(std::move(complete));
}

// What a cell holds now, where the player has not seen it yet.
void TQGameFieldView::showChange(CellModel& cell) {
    // The gems are gathered first and removed afterwards, so that _gems isn't altered while it is
    // being walked through. The list holds them by shared pointer until then.
    std::vector<GemPtr> gone;
    for (const auto& [gem, view] : _gems)
        if (gem->isDestroyed() && gem->row() == cell.row() && gem->column() == cell.column())
            gone.push_back(view->gem());
    for (const GemPtr& gem : gone)
        removeEntity(*gem);
    // Having no view marks a gem as new to the player; the features below are judged in the same
    // way.
    if (cell.gem() && !getEntityViewByModel(*cell.gem()))
        gemAdded(cell.gemPtr());
    else if (cell.gem())
        cell.gem()->updateChangeCount();
    for (const FeaturePtr& feature : cell.getFeatures()) {
        if (getCellFeatureByModel(*feature))
            feature->updateCountChange();
        else if (feature->type() == CellFeatureTypes::REED_FEATURE_ELEMENT)
            reedGrown(feature, cell);
        else
            addCellFeatureView(feature)->unfold();
    }
}

// Chains

// What the chain can't go on to steps back.
void TQGameFieldView::showChain(const std::vector<GemPtr>& chain) {
    // Compares the new chain with the one shown last, kept in _chain, and alters only the views
    // that differ. An empty chain lights up all gems and unselects those of the old chain.
    const auto isIn = [](const std::vector<GemPtr>& gems, const GemPtr& gem) {
        return std::ranges::find(gems, gem) != gems.end();
    };
    // Reads the last gem of the chain, so it may be asked only when the chain isn't empty; the
    // order of the tests for isDimmed sees to that. After a plain gem, every interactive gem and
    // every gem of the same type stays lit, near or far. After an interactive one, only neighbours
    // that the chain rules accept do.
    const auto isUsable = [&](const BaseGemModel& gem) {
        const BaseGemModel& last = *chain.back();
        const CellModel* cell = _board->fieldUtils().getCellByEntity(gem);
        if (!last.interactive())
            return gem.interactive() || gem.type() == last.type();
        return cell && ChainGemMechanics::canInteractWithCell(cell) &&
               _board->fieldUtils().getCellByEntity(last)->isNeighborCell(*cell);
    };
    for (const auto& [gem, view] : _gems) {
        const bool isDimmed = !chain.empty() && !isIn(chain, view->gem()) && !isUsable(*gem);
        // Fades only on a change, so a gem that stays dim or lit doesn't start a new tween with
        // each step of the finger.
        if (std::exchange(view->isDimmed, isDimmed) != isDimmed)
            tween(clock(), view, 0.2).to(ALPHA, isDimmed ? 0.4f : 1);
    }
    // A bomb at its start makes bombs of its kind of all that follow.
    const int subType = chain.size() > 1 ? GemSubType::isSpecial(chain[1]->subType()) : GemSubType::SIMPLE;
    // Walks through both chains, since a gem that dropped out is only in the old one. When A, B, C
    // becomes A, B, the first two are in both and are skipped, while C is unselected and drawn as
    // its model says.
    for (const std::vector<GemPtr>& gems : {_chain, chain})
        for (const GemPtr& gem : gems)
            if (const auto view = getEntityViewByModel(*gem); view && isIn(_chain, gem) != isIn(chain, gem)) {
                view->setSelected(isIn(chain, gem));
                // Shows a plain gem as the bomb it would become; the model itself isn't touched.
                if (isIn(chain, gem) && subType && !gem->interactive())
                    view->updateSubType(subType);
                else
                    view->update();
            }
    // Only a growing chain sounds, and only from its second gem on; stepping back is silent.
    if (chain.size() > _chain.size() && chain.size() > 1)
        BoardSound::play(SoundType::ACTIVATE_CHAIN_STEP);
    // Has to come last, because the loop above needs the old chain.
    _chain = chain;
}

void TQGameFieldView::showChainCollect(const std::vector<GemPtr>& chain, std::function<void()> complete) {
    // `complete` runs after 0.5 seconds, while the interactive gem is still fading until 0.65.
    static constexpr double GATHER_TIME = 0.35, VANISH_TIME = 0.3;
    // The chain needs at least two gems, as the second is read here.
    const bool isTransformed = GemSubType::isSpecial(chain[1]->subType()) != GemSubType::SIMPLE;
    // Clears selection and dimming while the views can still be found by their gems; below they
    // are pulled out.
    showChain({});
    std::shared_ptr<GemView> collector;
    for (const GemPtr& gem : chain) {
        // Besides interactive gems, only plain ones with no count and no cell feature acting on
        // them are gathered here, and none at all if the chain turns into bombs. The others keep
        // their views.
        if (!gem->interactive() && (isTransformed || gem->subType() != GemSubType::SIMPLE ||
                                    gem->count() > 0 || gem->affectedByCellFeature()))
            continue;
        const auto view = pullOutEntity(*gem);
        if (!view)
            continue;
        gem->isShouldAnimateForCollect = false;
        gemsEffectsLayer().add(view);
        const auto vanish = [view] { view->removeFromParent(true); };
        if (gem->interactive()) {
            // The interactive gem must come before those that fly to it, as they take their target
            // from here.
            collector = view;
            tween(clock(), view, VANISH_TIME, Ease::IN)
                .delay(GATHER_TIME)
                .to(SCALE, 2)
                .to(ALPHA, 0)
                .onComplete(vanish);
        } else if (collector) {
            tween(clock(), view, GATHER_TIME, Ease::IN)
                .to(X, collector->x())
                .to(Y, collector->y())
                .to(SCALE, 0.3f)
                .to(ALPHA, 0)
                .onComplete(vanish);
        }
    }
    // What follows starts while the last one fades.
    clock().call(GATHER_TIME + VANISH_TIME / 2, std::move(complete));
}

// A timer bomb that nobody stopped

void TQGameFieldView::showBombBlast(const GemPtr& bomb, std::function<void()> complete) {
    // The blast spreads from the bomb in rings, by rows plus columns: a cell 2 rows and 1 column
    // away is hit after 3 / 30 = 0.1 seconds.
    static constexpr double CELLS_PER_SECOND = 30, SPLASH_TIME = 0.5;
    static constexpr float PUSH = BoardArt::CELL / 4;
    shake(4);
    double last = 0;
    for (const CellModel* cell : _board->cells()) {
        const GemPtr gem = cell->gemPtr();
        // The bomb itself, empty cells and gems without a view are left out, and the features of
        // those cells stay as well.
        const auto view = gem && gem != bomb ? getEntityViewByModel(*gem) : nullptr;
        if (!view)
            continue;
        const int rows = cell->row() - bomb->row(), columns = cell->column() - bomb->column();
        const double delay = (std::abs(rows) + std::abs(columns)) / CELLS_PER_SECOND;
        last = std::max(last, delay);
        // Each difference becomes -1, 0 or 1, so a gem is pushed straight or diagonally away from
        // the bomb.
        const Point push{static_cast<float>((columns > 0) - (columns < 0)),
                         static_cast<float>((rows > 0) - (rows < 0))};
        const Point end = view->position() + push * PUSH;
        // The push lasts just until the blast arrives; then the gem and its cell's features go and
        // the splash starts. The captured gem pointer keeps the model alive until then.
        tween(clock(), view, delay).to(X, end.x).to(Y, end.y).onComplete([this, cell, gem] {
            removeEntity(*gem);
            for (const FeaturePtr& feature : cell->getFeatures())
                removeCellFeatureView(*feature);
        });
        const auto splash = effects().receiveAnimation<ColorSplash>();
        splash->init(gem->type(), BoardArt::CELL, 2 * BoardArt::CELL, SPLASH_TIME);
        splash->setPosition(end);
        gemsEffectsLayer().add(splash);
        // Captures a plain pointer: a shared one, held in the splash's own callback, would keep
        // the splash alive for good.
        splash->onComplete = [splash = splash.get()] { splash->removeFromParent(); };
        splash->start(delay);
        clock().add(splash);
    }
    // Waits for the farthest splash to end; if no gem was hit, for SPLASH_TIME alone.
    clock().call(last + SPLASH_TIME, std::move(complete));
}

void TQGameFieldView::shake(int times, std::function<void()> onComplete) {
    static constexpr double MOVE_TIME = 1.0 / 16;
    const std::shared_ptr<DisplayObject> shaken = _screen.screenObject();
    const float reach = BoardArt::CELL / 15;
    // By the pivot, so that the screen may be laid out anew meanwhile.
    const auto move = [&, this](int number) {
        // Every third move leads back to zero. As there are 3 * times moves, the last is one of
        // these and the screen comes to rest where it was. Four times make 12 moves in 0.75
        // seconds.
        const bool isHome = number % 3 == 2;
        const auto away = [&] { return isHome ? 0 : reach * static_cast<float>(2 * _chance.unit() - 1); };
        tween(clock(), shaken, MOVE_TIME).delay(number * MOVE_TIME).to(PIVOT_X, away()).to(PIVOT_Y, away());
    };
    // All moves are set up at once and follow each other by their delays.
    for (int number = 0; number < 3 * times; ++number)
        move(number);
    if (onComplete)
        clock().call(3 * times * MOVE_TIME, std::move(onComplete));
}
