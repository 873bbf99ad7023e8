/*
 * Sends a wave out from the bomb: the further a gem is from it, the later its push ends, its cell
 * is cleared and its splash begins. All splashes share one `Blast`, which counts them down and
 * calls back once, whether the last splash or the waiting time on the clock comes first. `clear`
 * does without the wave and removes the views at once.
 */
#include "match3/view/scenes/GameFieldBlowUpAnimator.h"

#include "match3/effects/ColorSplash.h"
#include "platform/motion/Tween.h"

struct GameFieldBlowUpAnimator::Blast {
    std::function<void()> complete;
    int splashesLeft = 0;
    bool isOver = false;

    // Reached from the splashes and from the clock. The flag is set before the callback runs, so
    // whichever comes second does nothing.
    void end() {
        if (std::exchange(isOver, true))
            return;
        if (!complete)
            return Log::info(LOG, "GameFieldBlowUpAnimator.onCompleteHandler _callback == null");
        Log::info(LOG, "GameFieldBlowUpAnimator.onCompleteHandler apply callback");
        std::exchange(complete, nullptr)();
    }
};

void GameFieldBlowUpAnimator::blowByOrderFromTarget(std::function<void()> complete) {
    static constexpr double PATIENCE = 1; // seconds
    Log::info(LOG, "GameFieldBlowUpAnimator.blowByOrderFromTarget target", _bomb.toString());
    const auto blast = std::make_shared<Blast>(Blast{std::move(complete)});
    double longestDelay = 0;
    for (const CellModel* cell : _field.board().cells())
        if (cell->gem() && cell->gem() != &_bomb)
            longestDelay = std::max(longestDelay, blowAway(*cell, blast));
    // Ends the blast even if a splash never reports back. If the furthest gem is 15 cells away,
    // its delay is 0.5 s and this comes at 1.5 s.
    _field.clock().call(longestDelay + PATIENCE, [blast] {
        Log::info(LOG, "GameFieldBlowUpAnimator.onExtraCompleteHandler apply callback with params");
        blast->end();
    });
    // Without a single splash there is nothing to count down, so the blast ends here and the later
    // call finds it over.
    if (blast->splashesLeft == 0)
        blast->end();
}

void GameFieldBlowUpAnimator::clear() {
    for (const CellModel* cell : _field.board().cells())
        if (cell->gem() && cell->gem() != &_bomb)
            clearCell(_field, *cell);
}

void GameFieldBlowUpAnimator::clearCell(BaseGameFieldView& field, const CellModel& cell) {
    field.removeEntity(*cell.gem());
    for (const FeaturePtr& feature : cell.getFeatures())
        field.removeCellFeatureView(*feature);
}

double GameFieldBlowUpAnimator::blowAway(const CellModel& cell, const std::shared_ptr<Blast>& blast) {
    static constexpr double CELLS_PER_SECOND = 30, SPLASH_TIME = 0.5;
    static constexpr float PUSH = BoardArt::CELL / 4;
    const auto sign = [](int value) { return static_cast<float>((value > 0) - (value < 0)); };
    const int rows = cell.row() - _bomb.row(), columns = cell.column() - _bomb.column();
    // Distance is counted in rows plus columns: a gem 2 rows and 1 column away gets 3 / 30 = 0.1
    // s.
    const double delay = (std::abs(rows) + std::abs(columns)) / CELLS_PER_SECOND;
    const auto view = _field.addEntity(cell.gemPtr());
    const Point end = view->position() + Point{sign(columns), sign(rows)} * PUSH;
    // Captures the field and the cell but not the animator, which may be gone by then. Both must
    // outlive the tween, and the cell must still hold its gem, which `clearCell` reads.
    tween(_field.clock(), view, delay).to(X, end.x).to(Y, end.y).onComplete([&field = _field, &cell] {
        clearCell(field, cell);
    });

    const auto splash = _field.effects().receiveAnimation<ColorSplash>();
    if (!splash)
        return delay;
    splash->init(cell.gem()->type(), BoardArt::CELL, 2 * BoardArt::CELL, SPLASH_TIME);
    splash->setPosition(end);
    _field.gemsEffectsLayer().add(splash);
    _field.playEffect(splash, delay);
    ++blast->splashesLeft;
    // Whatever handler the splash has by now is kept and run first; replacing it outright would
    // lose its work.
    splash->onComplete = [takeAway = splash->onComplete, blast] {
        takeAway();
        if (--blast->splashesLeft == 0)
            blast->end();
    };
    return delay;
}
