/*
 * Reads a level into cells and keeps cells, platforms and elements in three lists, where an
 * entity's index is its slot. Reading disposes what was there, creates the cells and then links
 * them as neighbors, and a failure on the way leaves the field empty. The create methods get an
 * object from the factory and pass it to keep(), which lists it and listens for its disposal, so
 * that its slot is emptied and no selection points to it. sizeFactor must be set before a level is
 * read, because rows, columns and indexes are converted through it.
 */
#include "attic/entities/FieldModel.h"

#include "core/Log.h"

#include <regex>

namespace entities {

namespace {

template <class Entity>
std::shared_ptr<Entity> slotAt(const std::vector<std::shared_ptr<Entity>>& slots, int index) {
    // An index outside the list and an empty slot look the same to the caller: both give null.
    return index >= 0 && index < std::ssize(slots) ? slots[index] : nullptr;
}

template <class Entity>
auto ofType(const std::vector<std::shared_ptr<Entity>>& slots, const Record<ProductType>& type) {
    std::vector<std::shared_ptr<Entity>> found;
    for (const auto& entity : slots | std::views::reverse)
        if (entity && entity->type() == type)
            found.push_back(entity);
    return found;
}

// The list is a copy, because its entities leave the original as they end.
template <class Entity> void disposeAll(std::vector<std::shared_ptr<Entity>> slots) {
    for (const auto& entity : slots)
        if (entity)
            entity->dispose();
}

// What the log says when a disposed entity is not the one that is listed under its index.
struct Mismatch {
    const char *problem, *listed;
};
constexpr Mismatch mismatchOf(const CellModel*) {
    return {"(onCellDisposed) cells mismatch disposed cell:", "cell in _cells:"};
}
constexpr Mismatch mismatchOf(const PlatformModel*) {
    return {"(onPlatformDisposed) patform model mismatch disposed platform:", "platform in _platforms:"};
}
constexpr Mismatch mismatchOf(const FieldElementModel*) {
    return {"(onFieldElementModelDisposed) fieldElement model mismatch disposed fieldElementModel:",
            "fieldElementMode in _fieldElements"};
}

// A number, or a text such as "c_90". What is no number is 0, and what has no 32 bits wraps around.
uint32_t cellCode(const Json& entry) {
    double number = entry.is_number() ? entry.get<double>() : 0;
    if (entry.is_string()) {
        // Letters followed by an underscore are removed, so "c_90" becomes "90". Only the first 64
        // characters are looked at, which bounds the work of the regex.
        const std::string digits =
            std::regex_replace(entry.get<std::string>().substr(0, 64), std::regex("[a-zA-Z]+_"), "");
        char* end = nullptr;
        number = std::strtod(digits.c_str(), &end);
        // Leftover characters, as in "90x", make the whole text 0. An empty text also ends up as
        // 0.
        if (*end != '\0')
            return 0;
    }
    // The step through int64_t is needed because a negative double can't be converted to an
    // unsigned type directly. So 4294967297 becomes 1 and -1 becomes 4294967295.
    return std::isfinite(number) ? static_cast<uint32_t>(static_cast<int64_t>(std::fmod(number, 0x1p32))) : 0;
}

}

FieldModel::FieldModel() {
    property("shuffling", shuffling);
    // This value goes through the setter, unlike shuffling, so that its range check also applies
    // to data that is read.
    onDeserialize("currentTutorialStep",
                  [this](const JsonReader& step) { setCurrentTutorialStep(step.integer()); });
}

// Only the level data is read again; elements, platforms and the selection aren't carried over. A
// field without data gives a copy without cells.
std::unique_ptr<FieldModel> FieldModel::clone() const {
    auto copy = std::make_unique<FieldModel>();
    if (baseData())
        copy->modify(JsonReader(*baseData(), "level"));
    return copy;
}

// ---- Reading and ending

void FieldModel::modifyInternalBefore(const JsonReader& level) {
    // The old cells must go first, or createCell would find their slots taken.
    disposeEntities();
    try {
        readCells(level.value("cells").json());
    } catch (...) {
        disposeEntities(); // no half of a field is left
        throw;
    }
}

void FieldModel::readCells(const Json& rows) {
    static const std::map<uint32_t, int> TYPES = {
        {0, CellType::CLOSED}, {1, CellType::NORMAL}, {90, CellType::MOVABLE}};
    // Rows beyond the field's size are accepted and ignored, though they must be lists too. Too
    // few rows are an error, while a short row is filled up below.
    if (!rows.is_array() || std::ssize(rows) < sizeFactor.rows || !std::ranges::all_of(rows, &Json::is_array))
        throw std::invalid_argument("\"cells\" must be " + std::to_string(sizeFactor.rows) +
                                    " lists of cells");
    for (int row = sizeFactor.rows - 1; row >= 0; --row)
        for (int column = sizeFactor.columns - 1; column >= 0; --column) {
            // A missing column counts as code 0, a closed cell. A code that TYPES lacks, such as
            // 5, creates no cell, and assignNeighborsToCells then throws for that place.
            const auto type = TYPES.find(column < std::ssize(rows[row]) ? cellCode(rows[row][column]) : 0);
            if (type != TYPES.end())
                createCell(type->second, {row, column}, {{DirectionType::UP}, {DirectionType::DOWN}}, true,
                           true);
        }
    // Neighbors can be linked only once all cells exist.
    assignNeighborsToCells();
}

void FieldModel::assignNeighborsToCells() {
    for (int index = sizeFactor.cells - 1; index >= 0; --index) {
        const CellPosition place{FieldUtil::getRow(index, sizeFactor),
                                 FieldUtil::getColumn(index, sizeFactor)};
        if (!getCellAt(index))
            throw std::invalid_argument("No model of cell at position:" + place.toString());
        CellModel::Cells neighbors(CellModel::DIRECTIONS);
        for (int direction = 0; direction < DirectionType::COUNT; ++direction) {
            const CellPosition beside = place + DirectionType::relativePosition(direction);
            // Beyond the edge this is null, so a neighbor's slot still matches its direction.
            neighbors[direction] = getCellByPositionAt(beside.row, beside.column);
        }
        _cells[index]->assignNeighbors(std::move(neighbors));
    }
}

void FieldModel::destroyExt() {
    disposeEntities();
}

// Each entity takes itself out of its list as it is disposed. An element that was taken out before belongs to
// whoever took it, but a cell that another one has replaced is still this field's.
void FieldModel::disposeEntities() {
    // All disposals come before the lists and listeners are cleared, because each listener looks
    // up its entity's slot and gives the index back.
    disposeAll(_elements);
    disposeAll(_platforms);
    disposeAll(_cells);
    disposeAll(std::exchange(_replacedCells, {}));
    _watched.clear();
    _cells.clear();
    _fallingOrder.clear();
    _elements.clear();
    _platforms.clear();
    _selected.reset();
}

// ---- Making

template <class Entity>
void FieldModel::keep(std::vector<std::shared_ptr<Entity>>& slots, const std::shared_ptr<Entity>& entity) {
    const int index = entity->index();
    // The list grows but doesn't shrink: index 5 in a list of 3 makes it 6 long, with empty slots
    // between.
    slots.resize(std::max<size_t>(slots.size(), index + 1));
    slots[index] = entity;
    // The list is captured by reference, so it must be a member of this field and not a local
    // copy. The raw pointer avoids keeping the entity alive through its own listener.
    auto disposed = [this, &slots, index, ending = entity.get()] {
        const auto listed = slotAt(slots, index);
        if (listed.get() == ending) {
            slots[index] = nullptr;
            // A type without `indexes` has no number to give back; a cell's index follows from its
            // place.
            if constexpr (requires { Entity::indexes; })
                Entity::indexes.release(index);
        } else {
            const Mismatch words = mismatchOf(ending);
            Log::warn(LOG, this, words.problem, ending->toString(), words.listed,
                      listed ? listed->toString() : "null");
        }
        if (_selected.get() == static_cast<EnumerableModel*>(ending))
            _selected.reset(); // a pool will hand the same object out as another element
        _watched.erase(ending);
    };
    // Assigning also replaces the listener of an earlier life, where a pool hands out the same
    // object again.
    _watched[entity.get()] = entity->on(EnumerableModel::DISPOSED, disposed);
}

// The index goes back where nothing could be made with it.
template <class Entity, class Make>
auto FieldModel::add(std::vector<std::shared_ptr<Entity>>& slots, const Make& make) {
    // Entity is the list's type, not the product's. Gems, time bombs, shreds and ingredients
    // therefore draw from one numbering and can share _elements without a clash. The numbering is
    // static, so other fields use up numbers too and a list may begin with empty slots.
    const int index = Entity::indexes.getNext();
    try {
        auto entity = make(index);
        keep<Entity>(slots, entity);
        return entity;
    } catch (...) {
        Entity::indexes.release(index);
        throw;
    }
}

FieldModel::Cell FieldModel::createCell(int typeId, CellPosition place, std::vector<Directions> gravity,
                                        bool spawning, bool collecting) {
    const int index = FieldUtil::getIndex(place.row, place.column, sizeFactor);
    _cells.resize(sizeFactor.cells);
    if (_cells[index])
        Log::fatal(LOG, this, "(createCell)", "Tried to create duplicate cell");
    const Cell cell = _factory.createCell(index, typeId, place, std::move(gravity), spawning, collecting);
    // Where the call of Log::fatal returns, the old cell is set aside here, so that
    // disposeEntities can still end it.
    if (_cells[index])
        _replacedCells.push_back(_cells[index]);
    keep(_cells, cell);
    return cell;
}

std::shared_ptr<PlatformModel> FieldModel::createPlatform(int typeId, std::vector<Cell> cells, int step) {
    return add(_platforms,
               [&](int index) { return _factory.createPlatform(index, typeId, std::move(cells), step); });
}

std::shared_ptr<GemModel> FieldModel::createGem(int typeId) {
    return add(_elements, [&](int index) { return _factory.createGem(index, typeId); });
}

std::shared_ptr<TimeBombModel> FieldModel::createTimeBomb(int typeId, int countdown) {
    return add(_elements, [&](int index) { return _factory.createTimeBomb(index, typeId, countdown); });
}

std::shared_ptr<ShredModel> FieldModel::createShred(int typeId, int health) {
    return add(_elements, [&](int index) { return _factory.createShred(index, typeId, health); });
}

std::shared_ptr<IngredientModel> FieldModel::createIngredient(int typeId) {
    return add(_elements, [&](int index) { return _factory.createIngredient(index, typeId); });
}

void FieldModel::addFieldElementToCell(int cellIndex, const Element& element) {
    const Cell cell = getCellAt(cellIndex);
    if (!cell)
        throw std::out_of_range("No model of cell at index:" + std::to_string(cellIndex));
    // A null element is passed on as well; removeFieldElementFromCell uses that to empty a cell.
    cell->designateOwner(element);
}

void FieldModel::removeFieldElement(const FieldElementModel& element) {
    // The slot may list another element by now, so it is emptied only for this very object. The
    // element itself isn't disposed.
    if (getFieldElementAt(element.index()).get() == &element)
        _elements[element.index()] = nullptr;
}

void FieldModel::setCurrentTutorialStep(int step) {
    // With three tutorial steps 0 to 2 are taken; with an empty tutorial the step stays at 0.
    if (step >= 0 && step < std::ssize(tutorial))
        _tutorialStep = step;
}

// ---- Finding

FieldModel::Cell FieldModel::getCellAt(int index) const {
    return slotAt(_cells, index);
}

FieldModel::Cell FieldModel::getCellByPositionAt(int row, int column) const {
    // Both parts are checked before the index is computed, since a column past the edge could
    // otherwise yield the index of a cell in another row.
    const bool isInside =
        FieldUtil::isRowValid(row, sizeFactor) && FieldUtil::isColumnValid(column, sizeFactor);
    return isInside ? getCellAt(FieldUtil::getIndex(row, column, sizeFactor)) : nullptr;
}

FieldModel::Element FieldModel::getFieldElementAt(int index) const {
    return slotAt(_elements, index);
}

std::shared_ptr<PlatformModel> FieldModel::getPlatformAt(int index) const {
    return slotAt(_platforms, index);
}

std::vector<FieldModel::Cell> FieldModel::getCellsByRow(int row, bool isStrict) const {
    std::vector<Cell> cells;
    if (FieldUtil::isRowValid(row, sizeFactor, isStrict))
        for (int column = 0; column < sizeFactor.columns; ++column)
            cells.push_back(getCellByPositionAt(row, column));
    return cells;
}

std::vector<FieldModel::Cell> FieldModel::getCellsByColumn(int column, bool isStrict) const {
    std::vector<Cell> cells;
    if (FieldUtil::isColumnValid(column, sizeFactor, isStrict))
        for (int row = 0; row < sizeFactor.rows; ++row)
            cells.push_back(getCellByPositionAt(row, column));
    return cells;
}

std::vector<FieldModel::Cell> FieldModel::getCellsByType(const Record<CellType>& type) const {
    return ofType(_cells, type);
}

std::vector<FieldModel::Element>
FieldModel::getFieldElementsByType(const Record<FieldElementType>& type) const {
    return ofType(_elements, type);
}

// Builds the order by a depth-first walk that lists a cell after what it feeds: if A feeds B and B
// feeds C, the result is C, B, A. The result is kept until disposeEntities clears it, so ask for
// it only when all cells stand and have their neighbors.
const std::vector<FieldModel::Cell>& FieldModel::getCellsByFallingOrder() {
    if (!_fallingOrder.empty())
        return _fallingOrder;
    std::set<Cell> seen;
    const std::function<void(const Cell&)> visit = [&](const Cell& cell) {
        // Remembering a cell before its successors are visited lists it once and also ends the
        // walk where cells feed each other in a ring.
        if (!cell || !seen.insert(cell).second)
            return;
        for (const auto& next : cell->nextCellsByGravity())
            visit(next.lock());
        _fallingOrder.push_back(cell);
    };
    std::ranges::for_each(_cells | std::views::reverse, visit);
    return _fallingOrder;
}

}
