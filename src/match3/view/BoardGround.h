// The wood and paper under the gems, with all cells on it. Kept as one picture, which is made anew only when
// a cell changes.
#pragma once

#include "match3/art/BoardArt.h"
#include "match3/board/GameFieldModel.h"
#include "platform/display/Container.h"
#include "platform/motion/Clock.h"

class BoardGround : public Container {
public:
    // A cell and its place, counted from the one that the board shows first.
    struct Tile {
        CellModel* cell;
        CellPosition place;
    };

    BoardGround(GameFieldModel& board, std::shared_ptr<const BoardArt> art, Clock& clock)
        : _board(board),
          _art(std::move(art)),
          _clock(clock) {}

    static Point middleOf(CellPosition place) {
        return Point{static_cast<float>(place.column) + 0.5f, static_cast<float>(place.row) + 0.5f} *
               BoardArt::CELL;
    }
    // The direction in which things leave the board through an exit.
    int wayOut(const CellModel& exit) const;

    void show(std::vector<Tile> tiles);
    // The arrows at its exits. They lie over the gems, so whoever shows the ground puts them in another
    // layer.
    const std::shared_ptr<Container>& markers() const { return _markers; }
    // Where it showed the cell last.
    CellPosition placeOf(const CellModel& cell) const;
    // One cell as it is drawn there, about its middle.
    std::shared_ptr<Container> drawCell(const CellModel& cell) const;

private:
    void paint();
    void markExit(const CellModel& exit, Point middle);
    void repaintLater();

    GameFieldModel& _board;
    std::shared_ptr<const BoardArt> _art;
    Clock& _clock;
    const std::shared_ptr<Container> _markers = std::make_shared<Container>();
    std::vector<Tile> _tiles;
    std::vector<Listener> _listeners;
    bool _isOutdated = false;
    Alive _alive;
};
