#include "framework/widgets/ItemList.h"

void ItemPlaces::place(DisplayObject& item, int index) const {
    int row = rowItemCount > 0 ? index / rowItemCount : 0;
    int column = rowItemCount > 0 ? index % rowItemCount : index;
    item.setX(itemStartX + (isHorizontal ? column * itemDeltaX : row * rowDeltaX));
    item.setY(itemStartY + (isHorizontal ? row * rowDeltaY : column * itemDeltaY));
}
