/*
 * Paints the cells of a board into one picture and keeps the exit markers in a container of their
 * own, which the view puts into another layer. `show` takes the tiles, listens to their cells and
 * paints at once. When a cell enters or leaves a closed area, `repaintLater` puts off a full
 * repaint to the clock. A tile pairs a cell with the place to draw it, which may differ from the
 * cell's own position.
 */
#include "match3/view/BoardGround.h"

#include "core/config/Device.h"
#include "match3/board/machinery/BallsSettings.h"
#include "platform/display/Filter.h"
#include "platform/display/Image.h"
#include "platform/motion/Clock.h"

#include <algorithm>
#include <numbers>

static constexpr float BORDER = 96; // room for the frame and its shadow
static constexpr Color PLUM = 0x3d2c57;

void BoardGround::show(std::vector<Tile> tiles) {
    _tiles = std::move(tiles);
    // Listeners of the former tiles go first, or cells no longer shown would still cause repaints.
    _listeners.clear();
    for (const Tile& tile : _tiles)
        for (const auto& event : {CellEvent::CELL_COMES_INTO_CLOSED_AREA, CellEvent::CELL_LEAVES_CLOSED_AREA})
            _listeners.push_back(tile.cell->on(event, [this] { repaintLater(); }));
    paint();
}

// Many cells change at once.
void BoardGround::repaintLater() {
    // A finger that rests on the ground keeps it alive after its view, and the view's clock, have gone.
    if (disposed() || !parent())
        return;
    // If ten cells change before the clock calls back, the first schedules the paint and the other
    // nine find the flag set. `paint` clears it.
    if (!std::exchange(_isOutdated, true))
        _clock.call(0, _alive.guard([this] { paint(); }));
}

CellPosition BoardGround::placeOf(const CellModel& cell) const {
    const auto tile = std::ranges::find(_tiles, &cell, &Tile::cell);
    return tile == _tiles.end() ? cell.position() : tile->place;
}

int BoardGround::wayOut(const CellModel& cell) const {
    const bool isVertical = cell.pathType == CellModelType::PATH_VERTICAL;
    // A direction from the ball settings goes before gravity; without one, the path cell is
    // treated like any other.
    if (_board.ballsSettings() && (isVertical || cell.pathType == CellModelType::PATH_HORIZONTAL))
        if (const int way = _board.ballsSettings()->getPathDirection(cell, isVertical);
            way != DirectionType::NO)
            return way;
    // At the edge of the board gems go on as they came.
    const bool isLast = cell.nextCellsByGravity().empty() && !cell.prevCellsByGravity().empty();
    return (isLast ? *cell.prevCellsByGravity().front() : cell).gravityDirection();
}

void BoardGround::paint() {
    _isOutdated = false;
    removeAll(true);
    _markers->removeAll(true);
    const auto whole = std::make_shared<Container>();
    const auto wood = std::make_shared<Container>();
    const auto paper = std::make_shared<Container>();
    const auto cells = std::make_shared<Container>();
    Rect area;
    for (const auto& [cell, place] : _tiles) {
        // Cells that can hold nothing leave holes and do not widen the area. If no others exist,
        // the ground stays empty.
        if (!cell->ableToContain())
            continue;
        const Point middle = middleOf(place);
        area = area.united(
            {middle.x - BoardArt::CELL / 2, middle.y - BoardArt::CELL / 2, BoardArt::CELL, BoardArt::CELL});
        wood->add(_art->image("board_wood", middle));
        paper->add(_art->image("board_paper", middle));
        const auto view = drawCell(*cell);
        view->setPosition(middle);
        cells->add(view);
        if (cell->isCellToCollectElement())
            markExit(*cell, middle);
    }
    if (area.empty())
        return;
    // The filter lies on the whole sheet, so the shadow follows the joined outline instead of
    // falling between cells.
    wood->setFilter(Filter::dropShadow(14, std::numbers::pi_v<float> / 2, PLUM, 0.6f, 16));
    // Stacked sheet by sheet, so that no cell's wood can cover a neighbour's paper.
    for (const auto& sheet : {wood, paper, cells})
        whole->add(sheet);

    Canvas canvas(area.width + 2 * BORDER, area.height + 2 * BORDER, Device::qualityCoeff());
    // Moves the area's corner to 96 on the canvas, and the picture is set back by as much. With
    // `area.x` at 100 the picture stands at 4, and 4 + 96 is 100 again.
    const Matrix matrix{1, 0, 0, 1, BORDER - area.x, BORDER - area.y};
    canvas.draw(*whole, &matrix);
    whole->dispose();
    const auto picture = std::make_shared<Image>(canvas.texture());
    picture->setPosition({area.x - BORDER, area.y - BORDER});
    add(picture);
}

void BoardGround::markExit(const CellModel& exit, Point middle) {
    static constexpr float BEYOND_EDGE = 14;
    const auto marker = _art->image("exit", middle);
    // The shifted pivot holds the marker half a cell and 14 beyond the cell's middle, and the
    // rotation swings it around that middle. Directions count in eighths of a turn, so 2 gives 90
    // degrees.
    marker->setPivotY(marker->pivotY() - BoardArt::CELL / 2 - BEYOND_EDGE);
    marker->setRotation(static_cast<float>(wayOut(exit)) * std::numbers::pi_v<float> / 4);
    _markers->add(marker);
}

std::shared_ptr<Container> BoardGround::drawCell(const CellModel& cell) const {
    const auto view = std::make_shared<Container>();
    // Light and dark by turns, and still so after a flight.
    view->add(_art->image((cell.rowAtStart + cell.columnAtStart) % 2 == 0 ? "cell_0" : "cell_1"));
    // This relies on the order of the type constants: each type from `MOVABLE_CELLS` upward gets a
    // platform.
    if (cell.type() >= CellModelType::MOVABLE_CELLS)
        view->add(_art->image("cell_platform"));
    if (CellModelType::isPathType(cell.pathType))
        view->add(_art->image("cell_path_" + std::to_string(cell.pathType)));
    if (cell.type() == CellModelType::CUSHION)
        view->add(_art->image("cell_cushion"));
    if (cell.isInClosedByDoorsArea())
        view->add(_art->image("cell_closed"));
    return view;
}
