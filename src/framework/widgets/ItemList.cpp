/*
 * Turns an index into a row and a column, and these into coordinates: with a rowItemCount of 3,
 * index 7 stands in row 2, column 1, both counted from 0.
 */
#include "framework/widgets/ItemList.h"

void ItemPlaces::place(DisplayObject& item, int index, bool keepsUnstepped) const {
    int row = rowItemCount > 0 ? index / rowItemCount : 0;
    int column = rowItemCount > 0 ? index % rowItemCount : index;
    if (!keepsUnstepped || itemDeltaX != 0 || rowDeltaX != 0)
        item.setX(itemStartX + (isHorizontal ? column * itemDeltaX : row * rowDeltaX));
    if (!keepsUnstepped || itemDeltaY != 0 || rowDeltaY != 0)
        item.setY(itemStartY + (isHorizontal ? row * rowDeltaY : column * itemDeltaY));
}
