/*
 * Fills entities from the input record of their type, ties cells and elements to each other, and
 * undoes those ties at disposal. An element lists the cells it covers and a cell remembers one
 * element, but the element's side decides: owner() believes the cell's pointer only while the
 * element still names that cell. designateOwner() updates both sides, while setCell() changes the
 * element alone. Every initialization sets the type first, because the rest of the input is
 * reached through it.
 */
#include "attic/entities/Models.h"

#include "attic/entities/FieldModel.h"

namespace entities {

// ---- All entities

void EnumerableModel::initialize(Record<ProductType> type) {
    _type = std::move(type);
    // The input record belongs to the type and is shared by its entities, so its values are copied
    // now and not looked up later.
    _index = _type->input->index;
    _isDisposed = false;
}

void EnumerableModel::setType(Record<ProductType> type) {
    // Records are compared by pointer, so setting the same record again sends no event.
    if (type == _type)
        return;
    _type = std::move(type);
    dispatch(TYPE_CHANGED);
}

void EnumerableModel::dispose() {
    // The flag is raised before the event goes out, so a listener that calls dispose() again
    // returns here instead of recursing.
    if (std::exchange(_isDisposed, true))
        return;
    const auto self = weak_from_this().lock(); // a listener may be its last owner
    dispatch(DISPOSED);
    clear();
    _index = 0;
    _type.reset();
    removeListeners();
}

std::string EnumerableModel::toString() const {
    const std::string index = "index:" + std::to_string(_index);
    return _type ? index + ", category:" + _type->category->name + ", type:" + _type->name : index;
}

PlatformModel::PlatformModel(Record<PlatformType> type) {
    initialize(std::move(type));
    _cells = input<InputPlatform>().cells;
    _step = input<InputPlatform>().step;
}

// ---- Cells

CellModel::CellModel(Record<CellType> type) {
    // The type is copied, not moved, because it is needed again below.
    initialize(type);
    const auto& record = input<InputCell>();
    const auto gravity = [&record](size_t kind) {
        // A record may list fewer kinds of gravity than there are. A missing kind gives no
        // directions instead of a read past the end.
        return kind < record.gravity.size() ? record.gravity[kind] : Directions();
    };
    // The type can veto the input: a closed cell neither spawns nor collects, even if its record
    // asks for it.
    _facts = {.type = type,
              .position = record.position,
              .spawning = type->ableToSpawn && record.spawning,
              .collecting = type->ableToCollect && record.collecting,
              .gravityIn = gravity(GravityType::IN),
              .gravityOut = gravity(GravityType::OUT)};
}

// Both checks come before any change, so a refused list leaves the cell as it was. The list is
// indexed by direction id. An empty entry at the edge of the field is still copied into the
// gravity lists, so a cell may have a previous or next cell by gravity that locks to null.
void CellModel::assignNeighbors(Cells neighbors) {
    if (hasNeighbors())
        throw std::logic_error("It is unacceptable to assign neighbors once again");
    if (neighbors.size() != DIRECTIONS)
        throw std::length_error(
            "The list of neighbors must have a length equals to the length of list of directions");
    _neighbors = std::move(neighbors);
    for (const int direction : gravityIn())
        _facts.prevCellsByGravity.push_back(_neighbors[direction]);
    for (const int direction : gravityOut())
        _facts.nextCellsByGravity.push_back(_neighbors[direction]);
}

// Null means either that the field ends there or that no neighbours were assigned yet.
std::shared_ptr<CellModel> CellModel::getNeighborAt(int direction) const {
    return hasNeighbors() ? _neighbors[DirectionType::getType(direction)].lock() : nullptr;
}

// An element that has moved on, or was disposed, owns the cell no longer.
std::shared_ptr<FieldElementModel> CellModel::owner() const {
    auto element = _owner.lock();
    return element && element->cell().get() == this ? element : nullptr;
}

void CellModel::designateOwner(const std::shared_ptr<FieldElementModel>& element) {
    const auto before = owner();
    if (element == before)
        return;
    // The new element is placed first because setCell() may throw, and then the old owner keeps
    // its place. An element that comes from another cell needs no call there: that cell's owner()
    // turns null once the element names this one.
    if (element)
        element->setCell(std::static_pointer_cast<CellModel>(shared_from_this()));
    if (before)
        before->setCell(nullptr);
    _owner = element;
}

// Works through the cell's own neighbours and removes it from their lists. Entries are reset, not
// erased, because the position in a neighbour list is the direction. The comparison by lock()
// needs the cell to be still owned, which dispose() ensures by holding it.
void CellModel::clear() {
    designateOwner(nullptr);
    for (const auto& entry : std::exchange(_neighbors, {}))
        if (const auto neighbor = entry.lock())
            for (Cells* cells : {&neighbor->_neighbors, &neighbor->_facts.prevCellsByGravity,
                                 &neighbor->_facts.nextCellsByGravity})
                for (auto& cell : *cells)
                    if (cell.lock().get() == this)
                        cell.reset();
    _facts = {};
}

std::string CellModel::toString() const {
    // Directions 0 and 2 under the first kind read "in:0,2", and an empty list reads "in:null".
    const auto listed = [](int kind, const Directions& directions) {
        std::string text;
        for (const int direction : directions)
            text += (text.empty() ? "" : ",") + std::to_string(direction);
        return GravityType::getType(kind)->name + (":" + (text.empty() ? "null" : text));
    };
    return "{" + EnumerableModel::toString() + ", type:" + (type() ? type()->name : "null") +
           ", position:" + position().toString() + ", gravity:{" + listed(GravityType::IN, gravityIn()) +
           ", " + listed(GravityType::OUT, gravityOut()) + "}}";
}

// ---- Elements

void FieldElementModel::initialize(Record<FieldElementType> type) {
    // One empty entry is made for each covered place. setCell() later compares against this count,
    // so it is set before the type is moved away.
    _ownCells.assign(type->shapeFactor.cells, {});
    EnumerableModel::initialize(std::move(type));
}

// Two colours match when their masks share a bit. The multi colour has the mask 0, so it matches
// nothing, not even itself.
bool FieldElementModel::inspectToMatch(const FieldElementType* other) const {
    const Record<ColorType>& color = elementType().color;
    return other && other->color && color && (color->matchableMask & other->color->matchableMask) != 0;
}

void FieldElementModel::setCell(const std::shared_ptr<CellModel>& anchor) {
    // The entries are emptied but their number stays, since the next placement is measured by it.
    if (!anchor)
        return _ownCells.assign(_ownCells.size(), {});

    const ShapeFactor& shape = elementType().shapeFactor;
    CellModel::Cells covered;
    std::shared_ptr<CellModel> rowStart = anchor;
    // Walks right and down through the neighbours and stops where the field ends, which leaves
    // `covered` short. A full 2 by 2 shape anchored in the last column finds 2 cells instead of 4
    // and is refused below.
    for (int row = 0; row < shape.rows && rowStart; ++row) {
        std::shared_ptr<CellModel> cell = rowStart;
        for (int column = 0; column < shape.columns && cell; ++column) {
            if (shape.shapeMatrix[FieldUtil::getIndex(row, column, shape)])
                covered.push_back(cell);
            cell = cell->getNeighborAt(DirectionType::RIGHT);
        }
        rowStart = rowStart->getNeighborAt(DirectionType::DOWN);
    }
    const SizeFactor& field = FieldModel::sizeFactor;
    // The neighbours are tested separately because a shape of one place would find its only cell
    // without them.
    if (!FieldUtil::isRowValid(anchor->row(), field) || !FieldUtil::isColumnValid(anchor->column(), field) ||
        !anchor->hasNeighbors() || covered.size() != _ownCells.size())
        throw std::out_of_range("An attempt to place the element " + toString() +
                                " outside of the field has been detected.");
    _ownCells = std::move(covered);
}

std::string FieldElementModel::toString() const {
    return EnumerableModel::toString() + ", cell:" + (cell() ? cell()->toString() : "null");
}

// This hides the base's version instead of overriding it, and Pooled calls it through the concrete
// class. The cast in input() is unchecked, so the type must be one whose record is an
// InputTimeBomb.
void TimeBombModel::initialize(Record<FieldElementType> type) {
    FieldElementModel::initialize(std::move(type));
    _countdown = input<InputTimeBomb>().countdown;
}

void TimeBombModel::clear() {
    FieldElementModel::clear();
    _countdown = 0;
}

// The snapshot gets the countdown by value, so later changes to the bomb don't reach it.
std::shared_ptr<IModelSnapshot> TimeBombModel::makeSnapshot() const {
    return TimeBombSnapshot::create(TimeBombFacts{typeAs<TimeBombType>(), _countdown});
}

std::string TimeBombModel::toString() const {
    return "{" + FieldElementModel::toString() + ", countdown:" + std::to_string(_countdown) + "}";
}

void ShredModel::initialize(Record<FieldElementType> type) {
    FieldElementModel::initialize(std::move(type));
    _health = input<InputShred>().health;
}

void ShredModel::clear() {
    FieldElementModel::clear();
    _health = 0;
}

}
