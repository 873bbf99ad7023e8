/*
 * Collects separate helpers that inspect or change the match-3 board or cell passed to them. They
 * share no state, and a caller may use any of them alone. The lookups by row and column take a
 * null cell to mean that there is nothing to do. Several tests ask canMatch() before they touch
 * the gem, and that order matters because the gem is dereferenced right after.
 */
#include "attic/board/BoardQuestions.h"

#include "attic/board/BoardTables.h"
#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/machinery/GunEntitiesController.h"

#include <algorithm>
#include <charconv>

int BoardQuestions::cellViewSize(const FieldUtils& fieldUtils, bool isHD) {
    return isHD ? 2 * fieldUtils.cellViewWidth() : fieldUtils.cellViewWidth();
}

void BoardQuestions::RealFieldSize::setRealFieldSize(const FieldUtils& fieldUtils) {
    // The limits start beyond the opposite edges, so the first usable cell replaces all four.
    int top = fieldUtils.rowCount(), bottom = -1, left = fieldUtils.columnCount(), right = -1;
    for (const CellModel* cell : fieldUtils.cells()) {
        if (!cell->ableToContain())
            continue;
        top = std::min(top, cell->row());
        bottom = std::max(bottom, cell->row());
        left = std::min(left, cell->column());
        right = std::max(right, cell->column());
    }
    // Rows 2 to 5 give 5 - 2 + 1 = 4. With no usable cell bottom is still -1, and the size becomes
    // 1 instead of a negative number.
    realRowCount = bottom < 0 ? 1 : bottom - top + 1;
    realColumnCount = right < 0 ? 1 : right - left + 1;
}

int BoardQuestions::calcCellFeatures(const FieldUtils& fieldUtils, int type) {
    return static_cast<int>(std::ranges::count_if(fieldUtils.cells(), [&](const CellModel* cell) {
        // A type of -1 asks for any feature. Cells are counted and not features, so a cell with
        // two of them counts once.
        return type == -1 ? cell->hasFeatures() : cell->getFeatureByType(type) != nullptr;
    }));
}

BaseGemModel* BoardQuestions::getCellEntityAt(const FieldUtils& fieldUtils, int row, int column) {
    const CellModel* cell = fieldUtils.getCellAt(row, column);
    // Null means either that there is no such cell or that it has no gem.
    return cell ? cell->gem() : nullptr;
}

void BoardQuestions::addEntityToCellAt(FieldUtils& fieldUtils, int row, int column, GemPtr gem) {
    if (CellModel* cell = fieldUtils.getCellAt(row, column))
        cell->putGem(std::move(gem));
}

void BoardQuestions::removeEntityFromCellAt(FieldUtils& fieldUtils, int row, int column) {
    if (CellModel* cell = fieldUtils.getCellAt(row, column))
        cell->clearGem();
}

GemPtr BoardQuestions::generateByComplexType(GameFieldModel& board, const std::string& text) {
    const size_t mark = text.find('_');
    GemRecord record;
    // Reading stops at the first character that is no digit: "12_3" gives type 12 here and code 3
    // below, while "12" leaves the subtype at its default. Text that does not start with a number
    // leaves the type at its default too.
    std::from_chars(text.data(), text.data() + text.size(), record.type);
    if (mark != std::string::npos) {
        int code = 0;
        std::from_chars(text.data() + mark + 1, text.data() + text.size(), code);
        record.subType = GemCombinationType::subTypeFromConfig(code);
        record.interactive = GemCombinationType::isInteractive(record.subType);
    }
    return GemModelGenerator::create(record, board.context());
}

bool BoardQuestions::isCellEnabledToActivate(const CellModel& cell) {
    // canMatch() has to imply a gem, since the other three conditions dereference it.
    return cell.canMatch() && !cell.gem()->isElementToCollect() && !cell.gem()->interactive() &&
           cell.gem()->count() == -1;
}

bool BoardQuestions::hasFeatureTypes(const CellModel& cell, std::initializer_list<int> types) {
    return std::ranges::any_of(types, [&](int type) { return cell.getFeatureByType(type); });
}

bool BoardQuestions::isHasEntity(const CellModel& cell, std::initializer_list<int> featureTypes,
                                 std::initializer_list<int> gemTypes) {
    // One match in either list is enough. A cell without a gem can still match by its features.
    return (cell.gem() && std::ranges::count(gemTypes, cell.gem()->type())) ||
           hasFeatureTypes(cell, featureTypes);
}

std::vector<int> BoardQuestions::gravityIn(const CellModel& cell) {
    std::vector<int> directions;
    // A neighbour that feeds this cell lies against the pull, so the opposite direction is added:
    // one above gives down. The result may be empty or hold several directions.
    for (int direction = 0; direction < DirectionType::COUNT; ++direction)
        if (std::ranges::count(cell.strongPrevCellsByGravity(), cell.strongNeighbors()[direction]))
            directions.push_back(DirectionType::opposingDirection(direction));
    return directions;
}

bool BoardQuestions::hasCellOpenedNeighborByDirection(LongField& field, const CellModel& cell,
                                                      int direction) {
    // A cell that is not in this field has no place there, and the answer is no.
    const std::optional<CellPosition> place = field.getCellGlobalPos(cell);
    if (!place)
        return false;
    const CellPosition next = *place + DirectionType::relativePosition(direction);
    // The place may lie one step beyond the edge, and getCellAt must give a cell for it too, as
    // the result is used as a reference.
    const CellModel& neighbor = field.getCellAt(next.row, next.column);
    return neighbor.ableToContain() && !neighbor.isInClosedByDoorsArea();
}

bool BoardQuestions::isWitchGunShootedBy(GameFieldModel& board, int type) {
    // The conditions are tried from the top, so whatever isPatchType accepts is taken for a patch
    // first.
    const char* bullet = board.gemOptions().isPatchType(type) ? WitchGunGemModel::PATCH_BULLET_TYPE
                         : type == CellFeatureTypes::REED_FEATURE_ELEMENT ? WitchGunGemModel::REED_BULLET_TYPE
                         : type == CellFeatureTypes::GRID_FEATURE_ELEMENT ? WitchGunGemModel::GRID_BULLET_TYPE
                         : type == GemTypes::STONE ? WitchGunGemModel::STONE_BULLET_TYPE
                                                   : "";
    return std::ranges::count(board.gunsController().witchGunBulletTypes, bullet) > 0;
}

std::vector<std::shared_ptr<FieldEntity>>
BoardQuestions::entitiesToMatch(const GemCombinationModel& combination) {
    // The order is survivors, then reserved gems, then cell features. Nothing is removed, so an
    // entity found in two of these sources appears twice.
    std::vector<std::shared_ptr<FieldEntity>> entities = combination.survivors;
    for (const GemPtr& gem : combination.gems())
        if (gem->combinationReserved)
            entities.push_back(gem);
    entities.insert(entities.end(), combination.cellFeatures.begin(), combination.cellFeatures.end());
    return entities;
}

void BoardQuestions::modifyTimerBombsCount(GameFieldModel& board, int delta) {
    // The delta may be negative and there is no lower limit here: a timer of 2 with a delta of -3
    // is set to -1.
    for (const CellModel* cell : board.cells())
        if (cell->gem() && cell->gem()->isBomb())
            cell->gem()->setTimer(cell->gem()->timer() + delta);
}

void BoardQuestions::enableTargetNeighborsEntity(DimmerCommand& dimmer, const CellModel& cell) {
    // Passes on only gems that can match, are neither interactive nor to be collected, and are not
    // shut in by doors.
    for (const CellModel* neighbor : cell.allNeighbors())
        if (neighbor->canMatch() && !neighbor->gem()->interactive() &&
            !neighbor->gem()->isElementToCollect() && !neighbor->isInClosedByDoorsArea())
            dimmer.updateGemState(*neighbor->gem());
}
