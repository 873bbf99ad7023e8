// The three friends that a dialog shows side by side.
#pragma once

#include "features/friends/BaseFriendItem.h"

class FriendItemList {
public:
    using Friends = std::vector<std::string>; // their social ids
    using Cell = std::shared_ptr<BaseFriendItem>;

    // The cells stand in a room of this size. `createCell` gives one with its view.
    FriendItemList(Rect room, std::function<Cell()> createCell);

    const std::vector<Cell>& cells() const { return _cells; }
    void changeItems(const Friends& friends);
    // One cell shrinks away, the others move on, and this friend grows in from beyond the other end. Nothing
    // uses it yet.
    void changePageTween(bool isForward, const std::string& newcomer, std::function<void()> onComplete);

private:
    Cell cellAt(int column);
    Point placeOf(int column, const BaseFriendItem& cell) const;

    Rect _room;
    std::function<Cell()> _createCell;
    std::vector<Cell> _cells;
    Cell _leaving;
};
