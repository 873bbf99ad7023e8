// One place of a board: where it is, which neighbours it reaches, where its gem falls, what it holds and
// allows.
#pragma once

#include "match3/board/BoardEvents.h"
#include "match3/board/cells/CellFeatureModel.h"
#include "match3/board/cells/CellPosition.h"
#include "match3/board/gems/BaseGemModel.h"

#include <array>
#include <span>
#include <vector>

// Up to eight cells, in the order they were added.
class NearCells {
public:
    void clear() { _count = 0; }
    void add(CellModel* cell) { _cells[_count++] = cell; }
    CellModel* const* begin() const { return _cells.data(); }
    CellModel* const* end() const { return _cells.data() + _count; }
    operator std::span<CellModel* const>() const { return {_cells.data(), static_cast<size_t>(_count)}; }

private:
    int _count = 0;
    std::array<CellModel*, DirectionType::COUNT> _cells;
};

// Boards are searched many times in a turn, so a cell begins where the processor's memory lines do.
class alignas(64) CellModel : public EventDispatcher {
public:
    explicit CellModel(int type);

    // Where it is now, and where it was when the board was built. Its gem and features move along.
    int row() const { return _row; }
    int column() const { return _column; }
    CellPosition position() const { return {_row, _column}; }
    void setPosition(int row, int column);
    int rowAtStart = 0;
    int columnAtStart = 0;

    int type() const { return _type; }
    void setType(int type) {
        _type = type;
        ++_changes;
    }
    bool ableToContain() const { return _type != CellModelType::CLOSED; }
    int pathType = -1;                 // the piece of a ball's path that it shows
    bool canJump = true;               // gems fall out of it and pass through it
    bool isMovable = false;            // belongs to a platform,
    bool isMovableMainInGroup = false; // as the cell that leads it

    int spawnType() const { return _spawnType; }
    void setSpawnType(int spawnType) {
        _spawnType = spawnType;
        ++_changes;
    }
    bool spawnActive() const { return _spawnActive; }
    void setSpawnActive(bool active) { _spawnActive = active; }
    bool hasWaitingSpawn() const;
    // An exit, where ingredients leave the board.
    bool isCellToCollectElement() const { return _spawnType == SpawnCellType::SPAWN_COLLECT; }

    // The gem. Putting another in its place doesn't destroy it, and a destroyed one comes back by being put.
    BaseGemModel* gem() const { return _gem.get(); }
    const GemPtr& gemPtr() const { return _gem; }
    void putGem(GemPtr gem);
    // Destroys the gem. A patch that it lay over shows again.
    void clearGem();
    // Exchanges the gems of two cells without destroying either.
    static void swapGems(CellModel& a, CellModel& b);
    // One step of a fall. A patch in the target waits beneath the gem, and one that waited here shows again.
    void moveGemTo(CellModel& target);
    // Whether the gem lies here, also while another one passes over it.
    bool holds(const BaseGemModel& gem) const { return _gem.get() == &gem || _parked.get() == &gem; }
    // Whether a falling gem may enter: the cell is empty, or holds a patch that gems pass over. A reed or a
    // grid on the patch would hold the gem.
    bool isPassable() const { return !_gem || (!_gem->isBlocker() && canJump && !_blocksGem); }
    GemPtr reservedBy; // the gem or ball that is to end its way here

    // Features, by ascending priority.
    std::span<const FeaturePtr> getFeatures() const { return _features; }
    CellFeatureModel* getFeatureByType(int type) const;
    bool hasFeatures() const { return !_features.empty(); }
    bool addFeature(FeaturePtr feature);
    // Takes one layer; true when that removed the feature.
    bool removeFeature(CellFeatureModel& feature);
    bool hasBlockGemFeature() const { return _blocksGem; }
    bool hasSwapBlockGemFeature() const { return _blocksSwap; }
    bool hasBlockMatchFeature() const { return _blocksMatch; }

    // What may happen to its gem now.
    bool hasMovableEntity() const { return _gem && _gem->movable && !_blocksGem; }
    bool canMatch() const;
    // Every coloured gem is of a kind that matches, so only its state decides.
    bool canMatchByColor() const { return _gem && _gem->isColored() && isGemFree(); }
    bool canMatchWithColor(int color) const { return _gem && _gem->type() == color && canMatchByColor(); }
    bool isCellEnabledToShuffle() const;
    bool isReadyToCollectIngredientNow() const {
        return isCellToCollectElement() && _gem && _gem->isElementToCollect();
    }

    // A match here is told to the cells beside it.
    void sayNeighborsMatch();
    template <class Test> void sayNeighborsMatchByCondition(Test test) {
        for (int side : DirectionType::SIDES)
            if (CellModel* neighbor = getNeighborAt(side); neighbor && test(*neighbor))
                neighbor->sayNeighborMatch(this);
    }
    void sayNeighborMatch(CellModel* matched = nullptr);

    // Neighbours: the raw ones by direction, none beyond the edge; and those that no closed door cuts off.
    std::span<CellModel* const, DirectionType::COUNT> strongNeighbors() const { return _neighbors; }
    CellModel* getNeighborAt(int direction) const {
        return static_cast<unsigned>(direction) < DirectionType::COUNT ? _reachable[direction] : nullptr;
    }
    bool isNeighborCell(const CellModel& cell, bool sidesOnly = false) const;
    bool checkDirection(int side) const;
    bool hasClosedDoorByDirection(int direction) const { return _hasDoors && findClosedDoor(direction); }
    NearCells allNeighbors() const;   // by direction
    NearCells crossNeighbors() const; // down, left, up, right
    CellModel* leftCell() const { return _reachable[DirectionType::LEFT]; }
    CellModel* rightCell() const { return _reachable[DirectionType::RIGHT]; }
    CellModel* topCell() const { return _reachable[DirectionType::UP]; }
    CellModel* bottomCell() const { return _reachable[DirectionType::DOWN]; }

    // Gravity: the first way out, and the cells that gems fall into and come from.
    int gravityDirection() const { return _gravityOutCount ? _gravityOut[0] : DirectionType::DOWN; }
    std::span<const int8_t> gravityOut() const {
        return {_gravityOut.data(), static_cast<size_t>(_gravityOutCount)};
    }
    std::span<CellModel* const> nextCellsByGravity() const { return _next; }
    std::span<CellModel* const> prevCellsByGravity() const { return _previous; }
    std::span<CellModel* const> strongPrevCellsByGravity() const { return _strongPrevious; }
    // Every cell that one step can take its gem to, straight on or sliding.
    std::span<CellModel* const> fallTargets() const { return _fallTargets; }
    // The end of a gravity chain, and its head, which only the gem generator fills.
    bool isBottom() const { return nextCellsByGravity().empty(); }
    bool isTop() const { return isTop(nullptr); }
    // Every position that gravity can bring a gem here from, its own included.
    const CellBitMatrix& incomingPosesBitMatrix() const { return _incoming; }
    void forgetIncoming(int rowCount) {
        _incoming = CellBitMatrix(rowCount);
        _incoming.addPosition(_row, _column);
    }
    void addIncomingOf(const CellModel& previous) { _incoming.addMatrix(previous._incoming); }

    bool isInClosedByDoorsArea() const { return _closedArea; }
    void setInClosedByDoorsArea(bool closed);

    // The board links its cells in three rounds, because each round reads what the one before found in the
    // neighbours. It repeats them whenever a door, a platform or the window has changed.
    void fillNeighborCells(const std::array<CellModel*, DirectionType::COUNT>& neighbors);
    void initGravity(int value);
    void findPreviousCells();

    // How often it got another gem, feature or neighbour, or heard of a match beside it.
    unsigned changes() const { return _changes; }

    // Drops the gem, the features and every link; the cell then stays as a hole.
    void destroy();
    std::string toString() const;

private:
    bool isGemFree() const { return !_gem->combinationReserved && _gem->canMatchRightNow && !_blocksMatch; }
    bool isTop(CellBitMatrix* asked) const;
    bool findClosedDoor(int direction) const;
    void findReachableCorners();
    void updateFeatures();
    void updateGemEffect();

    int _row = 0;
    int _column = 0;
    // What every search reads of every cell lies side by side.
    GemPtr _gem;
    unsigned _changes = 0;
    int _type;
    int _spawnType = SpawnCellType::HAS_NO_SPAWN;
    bool _spawnActive = true;
    bool _closedArea = false;
    bool _blocksGem = false;
    bool _blocksSwap = false;
    bool _blocksMatch = false;
    bool _hasDoors = false;
    uint8_t _gravityOutCount = 0;
    uint8_t _gravityFrom = 0; // one bit for each direction in which a cell lies that falls into this one
    std::vector<FeaturePtr> _features;
    std::array<CellModel*, DirectionType::COUNT> _neighbors{};
    std::array<CellModel*, DirectionType::COUNT> _reachable{};
    std::array<int8_t, DirectionType::COUNT> _gravityOut{};
    NearCells _fallTargets;
    NearCells _next;
    NearCells _previous;
    NearCells _strongPrevious;
    GemPtr _parked; // lies here while a falling gem passes over it
    CellBitMatrix _incoming;
};
