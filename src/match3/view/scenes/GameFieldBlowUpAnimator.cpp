#include "match3/view/scenes/GameFieldBlowUpAnimator.h"

#include "match3/effects/ColorSplash.h"
#include "platform/motion/Tween.h"

void GameFieldBlowUpAnimator::blowByOrderFromTarget(std::function<void()> complete) {
    Log::info(LOG, "GameFieldBlowUpAnimator.blowByOrderFromTarget target", _bomb.toString());
    double seconds = 0;
    for (const CellModel* cell : _field.board().cells())
        if (cell->gem() && cell->gem() != &_bomb)
            seconds = std::max(seconds, blowAway(*cell));
    _field.clock().call(seconds, [complete = std::move(complete)] {
        Log::info(LOG, "GameFieldBlowUpAnimator.onCompleteHandler apply callback");
        complete();
    });
}

double GameFieldBlowUpAnimator::blowAway(const CellModel& cell) {
    static constexpr double CELLS_PER_SECOND = 30, SPLASH_TIME = 0.5;
    static constexpr float PUSH = BoardArt::CELL / 4;
    const auto sign = [](int value) { return static_cast<float>((value > 0) - (value < 0)); };
    const int rows = cell.row() - _bomb.row(), columns = cell.column() - _bomb.column();
    const double delay = (std::abs(rows) + std::abs(columns)) / CELLS_PER_SECOND;
    const auto view = _field.addEntity(cell.gemPtr());
    const Point end = view->position() + Point{sign(columns), sign(rows)} * PUSH;
    tween(_field.clock(), view, delay).to(X, end.x).to(Y, end.y).onComplete([&field = _field, &cell, view] {
        field.removeEntity(*view->gem());
        for (const FeaturePtr& feature : cell.getFeatures())
            field.removeCellFeatureView(*feature);
    });

    const auto splash = _field.effects().receiveAnimation<ColorSplash>();
    splash->init(cell.gem()->type(), BoardArt::CELL, 2 * BoardArt::CELL, SPLASH_TIME);
    splash->setPosition(end);
    _field.gemsEffectsLayer().add(splash);
    _field.playEffect(splash, delay);
    return delay + SPLASH_TIME;
}
