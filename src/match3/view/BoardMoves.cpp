// How the board shows gems, cells and platforms that go somewhere.
#include "match3/board/machinery/LongField.h"
#include "match3/effects/BoardSound.h"
#include "match3/view/TQGameFieldView.h"
#include "match3/view/ViewFullDownGems.h"
#include "platform/motion/Tween.h"

#include <map>
#include <numbers>

// All times are in seconds; the window's time also grows with the distance in cells.
static constexpr double SWAP_TIME = 0.2;
static constexpr double SHUFFLE_TIME = 1;
static constexpr double HOP_TIME = 0.5;
static constexpr double WINDOW_TIME_PER_CELL = 0.08;
static constexpr double WINDOW_TIME_MIN = 0.5;
static constexpr double CLIMB_TIME = 0.35;
static constexpr double FLY_TIME = 0.75;

// Gives back the running tween, so that a caller can hang an end or a next step on it.
static Tween& moveTo(Clock& clock, std::shared_ptr<DisplayObject> view, Point place, double seconds,
                     Ease ease = Ease::LINEAR) {
    return tween(clock, std::move(view), seconds, ease).to(X, place.x).to(Y, place.y);
}

// Leaps over the other: grows and shrinks again on its way.
static void leap(Clock& clock, const std::shared_ptr<GemView>& gem, double delay = 0) {
    // Up and down take half of SWAP_TIME each. Only the first half needs the delay, since the
    // second is chained to it.
    static constexpr float HEIGHT = 1.3f;
    auto down = std::make_shared<Tween>(gem, SWAP_TIME / 2, Ease::IN);
    down->to(SCALE, 1);
    tween(clock, gem, SWAP_TIME / 2, Ease::OUT).delay(delay).to(SCALE, HEIGHT).next(std::move(down));
}

// Shows a swap that stays (isMove) or one that goes there and back. Either way `first` is the gem
// seen at `from` and `second` the one seen at `to`: after a real move the model holds them the
// other way round, hence the crossed choice.
void TQGameFieldView::showSwap(CellModel& from, CellModel& to, bool isMove, std::function<void()> complete) {
    // In a real move the gems have changed places already.
    const auto first = addEntity((isMove ? to : from).gemPtr());
    const auto second = addEntity((isMove ? from : to).gemPtr());
    const Point here = getCellCenterPoint(from.position()), there = getCellCenterPoint(to.position());
    entitisLayer().add(first);
    leap(clock(), first);
    BoardSound::play(AudioName::SWAP);
    if (isMove) {
        moveTo(clock(), first, there, SWAP_TIME, Ease::IN_OUT);
        // Both flights last equally long, so only one of them reports the end.
        moveTo(clock(), second, here, SWAP_TIME, Ease::IN_OUT).onComplete(std::move(complete));
        return;
    }
    // There and back; on the way back the other one leaps.
    const auto thereAndBack = [this](const std::shared_ptr<GemView>& gem, Point there, Point back) -> Tween& {
        // The way home is built first and chained to the way there. It is what the caller gets, so
        // onStart below means the turning point and onComplete the end of the whole trip, after
        // 0.4 seconds.
        auto home = std::make_shared<Tween>(gem, SWAP_TIME, Ease::IN_OUT);
        home->to(X, back.x).to(Y, back.y);
        moveTo(clock(), gem, there, SWAP_TIME, Ease::IN_OUT).next(home);
        return *home;
    };
    thereAndBack(first, there, here);
    thereAndBack(second, here, there)
        .onStart([this, second] { entitisLayer().add(second); })
        .onComplete(complete);
    // Delayed by one SWAP_TIME, so that this leap falls on the way back.
    leap(clock(), second, SWAP_TIME);
}

// With no steps, or only empty ones, `complete` runs at once, before this method returns.
void TQGameFieldView::showFall(const GemFallSteps& steps, std::function<void()> complete) {
    if (std::ranges::all_of(steps, [](const auto& step) { return step.empty(); }))
        return complete();
    clock().add(std::make_shared<ViewFullDownGems>(steps, *this, std::move(complete)));
}

// The model must have its new order already: each view flies from where it stands to its gem's
// present row and column. The end hangs on the clock and not on a flight, so it comes just once,
// even with no gems.
void TQGameFieldView::showShuffle(std::function<void()> complete) {
    for (const auto& [gem, view] : _gems)
        moveTo(clock(), view, getCellCenterPoint({gem->row(), gem->column()}), SHUFFLE_TIME, Ease::IN_OUT);
    clock().call(SHUFFLE_TIME, std::move(complete));
}

// Platforms

void TQGameFieldView::showPlatformHop(const std::vector<CellModel*>& cells, std::function<void()> complete) {
    // The cells must have their new positions by now. Gems and features fly there by themselves,
    // while the ground under them travels as rafts.
    for (CellModel* cell : cells) {
        const Point place = getCellCenterPoint(cell->position());
        for (const FeaturePtr& feature : cell->getFeatures())
            moveTo(clock(), addCellFeatureView(feature), place, HOP_TIME, Ease::IN_OUT);
        if (cell->gem())
            moveTo(clock(), addEntity(cell->gemPtr()), place, HOP_TIME, Ease::IN_OUT);
    }
    // Until they have landed, cells that go the same way are a board of their own.
    std::map<std::pair<int, int>, std::vector<BoardGround::Tile>> rafts;
    // The key is the way in rows and columns. A cell last shown at row 2, column 3 and now at row
    // 2, column 5 joins the raft {0, 2}. The old place has to be read before drawGround below,
    // because placeOf tells what the ground showed last.
    for (CellModel* cell : cells) {
        const CellPosition start = _ground->placeOf(*cell);
        rafts[{cell->row() - start.row, cell->column() - start.column}].push_back({cell, start});
    }
    drawGround(cells);
    for (auto& [way, tiles] : rafts) {
        const auto raft = std::make_shared<BoardGround>(_art, clock());
        raft->show(std::move(tiles));
        cellsGroundLayer().add(raft);
        // The tiles keep their old places inside the raft, so the raft starts at zero and moves by
        // the way alone; columns give x, rows give y.
        const Point end =
            Point{static_cast<float>(way.second), static_cast<float>(way.first)} * BoardArt::CELL;
        moveTo(clock(), raft, end, HOP_TIME, Ease::IN_OUT);
    }
    // The ground is whole again before `complete` lets the game go on.
    clock().call(HOP_TIME, [this, complete = std::move(complete)] {
        drawGround();
        complete();
    });
}

// A level larger than the board

void TQGameFieldView::showWindowMove(std::function<void()> complete) {
    // Slides the view from the field's previous position to its current one, which the field must
    // have taken already.
    LongField& field = _board->longField();
    const CellPosition from = field.prevPosition(), to = field.currentPosition();
    const int rows = _board->rowCount(), columns = _board->columnCount();
    const CellPosition way{to.row - from.row, to.column - from.column};

    // Both screens and what lies between them, placed as the old one saw them.
    std::vector<BoardGround::Tile> tiles;
    // The range grows towards the side of the move. With 9 rows, a way of 3 covers rows 0 to 11
    // and a way of -3 covers rows -3 to 8.
    for (int row = std::min(way.row, 0); row < rows + std::max(way.row, 0); ++row)
        for (int column = std::min(way.column, 0); column < columns + std::max(way.column, 0); ++column) {
            CellModel& cell = field.getCellAt(from.row + row, from.column + column);
            const CellPosition place{row, column};
            tiles.push_back({&cell, place});
            const auto put = [&](const auto& view) { view->setPosition(getCellCenterPoint(place)); };
            if (cell.gem())
                put(addEntity(cell.gemPtr()));
            for (const FeaturePtr& feature : cell.getFeatures())
                put(addCellFeatureView(feature));
        }
    _ground->show(std::move(tiles));
    // More cells are laid out now than the board shows, so the window is cut to one board and its
    // frame.
    const float width = static_cast<float>(columns) * BoardArt::CELL;
    const float height = static_cast<float>(rows) * BoardArt::CELL;
    _window->setClip(Rect{-FRAME, -FRAME, width + 2 * FRAME, height + 2 * FRAME});

    const double distance = std::hypot(way.row, way.column);
    // Four cells would take 0.32 seconds and are held to 0.5; ten cells take 0.8.
    const double seconds = std::max(distance * WINDOW_TIME_PER_CELL, WINDOW_TIME_MIN);
    // The picture moves against the window: three rows down means three cells up.
    const Point end = Point{static_cast<float>(way.column), static_cast<float>(way.row)} * -BoardArt::CELL;
    moveTo(clock(), _holder, end, seconds, Ease::IN_OUT).onComplete([this, complete = std::move(complete)] {
        // The holder goes back to zero in the same step in which all is drawn from the new
        // position; either one alone would show the board shifted.
        _holder->setPosition({});
        _window->setClip({});
        drawAll();
        complete();
    });
}

// Bugs

void TQGameFieldView::showBugClimb(const GemPtr& bug, const GemPtr& other, std::function<void()> complete) {
    // The two gems have changed rows and columns in the model already, so each flies to its own
    // present cell. The climber spends the way in the flight layer and returns to the gems' layer
    // before `complete` runs.
    const auto climber = addEntity(bug);
    layerFlight().add(climber);
    moveTo(clock(), addEntity(other), getCellCenterPoint({other->row(), other->column()}), CLIMB_TIME,
           Ease::IN_OUT);
    leap(clock(), climber);
    moveTo(clock(), climber, getCellCenterPoint({bug->row(), bug->column()}), CLIMB_TIME, Ease::OUT)
        .onComplete([this, climber, complete = std::move(complete)] {
            entitisLayer().add(climber);
            complete();
        });
}

void TQGameFieldView::showBugFly(const GemPtr& bug, std::function<void()> complete) {
    // A bug without a view has nothing to show, and `complete` runs at once.
    const auto view = pullOutEntity(*bug);
    if (!view)
        return complete();
    // The counter's centre is given on the stage, while the view moves in the coordinates of its
    // layer.
    const Point target = layerFlight().toLocal(_screen.movesCounterCenter());
    layerFlight().add(view);
    tween(clock(), view, FLY_TIME, Ease::IN).to(ROTATION, -std::numbers::pi_v<float> / 2);
    moveTo(clock(), view, target, FLY_TIME, Ease::IN).onComplete([view, complete = std::move(complete)] {
        view->removeFromParent(true);
        complete();
    });
}
