/*
 * Draws one cell as a stack of pictures chosen from its model, and draws it anew when the cell
 * enters or leaves a closed area.
 */
#include "match3/view/CellView.h"

#include "platform/Image.h"

CellView::CellView(CellModel& cell, std::shared_ptr<const BoardArt> art) : _cell(cell), _art(std::move(art)) {
    _listeners.push_back(cell.on(CellEvent::CELL_COMES_INTO_CLOSED_AREA, [this] { update(); }));
    _listeners.push_back(cell.on(CellEvent::CELL_LEAVES_CLOSED_AREA, [this] { update(); }));
    update();
}

void CellView::update() {
    // Built from nothing each time, and the order of adding is the order of layers. A cell that
    // can't contain anything stays empty.
    removeAll(true);
    if (!_cell.ableToContain())
        return;
    // Light and dark by turns, and still so after a flight.
    add(_art->image((_cell.rowAtStart + _cell.columnAtStart) % 2 == 0 ? "cell_0" : "cell_1"));
    if (_cell.isMovable)
        add(_art->image("cell_platform"));
    if (CellModelType::isPathType(_cell.pathType))
        add(_art->image("cell_path_" + std::to_string(_cell.pathType)));
    if (_cell.type() == CellModelType::CUSHION)
        add(_art->image("cell_cushion"));
    // Half a cell down, on the lower edge.
    if (_cell.isCellToCollectElement())
        add(_art->image("exit", {0, BoardArt::CELL / 2}));
    if (_cell.isInClosedByDoorsArea())
        add(_art->image("cell_closed"));
}
