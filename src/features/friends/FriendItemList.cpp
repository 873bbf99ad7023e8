/*
 * Sets friends' cells side by side in a room of fixed size. changeItems() reuses the cell of a
 * column and makes one only where none stands, while changePageTween() takes a cell off one end
 * and adds a new one at the other. Both get new cells from cellAt(), which scales and places them.
 */
#include "features/friends/FriendItemList.h"

#include "core/config/Device.h"
#include "features/friends/FriendChoice.h"
#include "hud/motion/DialogTweenHelper.h"

static constexpr int COLUMNS = FriendChoice::FRIENDS_ON_PAGE;

// Between two neighbours.
static float cellGap() {
    return 30 * Device::qualityCoeff();
}

FriendItemList::FriendItemList(Rect room, std::function<Cell()> createCell)
    : _room(room),
      _createCell(std::move(createCell)) {}

// The first one stands flush left and the last one flush right.
Point FriendItemList::placeOf(int column, const BaseFriendItem& cell) const {
    // In a room 330 wide with a gap of 30, a cell is 330 / 3 - 30 = 80 wide, and the columns begin
    // at 0, 125 and 250, so the last ends at 330. Columns outside the row work too: -1 gives -125
    // and 3 gives 375.
    const float width = _room.width / COLUMNS - cellGap();
    return {std::floor(static_cast<float>(column) * (_room.width - width) / (COLUMNS - 1)),
            std::floor((_room.height - cell.viewObject()->height()) / 2)};
}

FriendItemList::Cell FriendItemList::cellAt(int column) {
    Cell cell = _createCell();
    if (const auto& view = cell->viewObject()) {
        // Scaling comes before placing, since placeOf() centres the cell by its height.
        view->setScale((_room.width / COLUMNS - cellGap()) / view->width() * view->scaleX());
        view->setPosition(placeOf(column, *cell));
    }
    return cell;
}

void FriendItemList::changeItems(const Friends& friends) {
    // Drops the cells beyond the last friend, and leaves null in new columns for the loop to fill.
    _cells.resize(friends.size());
    for (size_t column = 0; column < friends.size(); ++column) {
        if (!_cells[column])
            _cells[column] = cellAt(static_cast<int>(column));
        _cells[column]->setDataProvider(friends[column]);
    }
}

void FriendItemList::changePageTween(bool isForward, const std::string& newcomer,
                                     std::function<void()> onComplete) {
    constexpr float SMALL = 0.15f;
    // Only a full row can move on. Otherwise the callback runs at once and the cells stay
    // unchanged, without the newcomer.
    if (_cells.size() != COLUMNS)
        return onComplete();
    const int before = -1, beyond = COLUMNS;
    const auto leaving = isForward ? _cells.begin() : _cells.end() - 1;
    // Keeps the cell alive after it is erased from the row, while its view still shrinks.
    _leaving = *leaving;
    _cells.erase(leaving);
    DialogTweenHelper::hideFriendItemTween(_leaving->viewObject(),
                                           placeOf(isForward ? before : beyond, *_leaving), SMALL);

    const Cell coming = cellAt(isForward ? beyond : before);
    coming->setDataProvider(newcomer);
    _cells.insert(isForward ? _cells.end() : _cells.begin(), coming);
    // The row is complete again here, so each index is the column where the cell should end. Only
    // the newcomer's tween carries the callback, so it isn't passed on three times.
    for (int column = 0; column < COLUMNS; ++column) {
        const auto& view = _cells[column]->viewObject();
        if (_cells[column] == coming)
            DialogTweenHelper::showFriendItemTween(view, placeOf(column, *coming), view->scaleX(),
                                                   onComplete);
        else
            DialogTweenHelper::moveFriendItemTween(view, placeOf(column, *_cells[column]));
    }
}
