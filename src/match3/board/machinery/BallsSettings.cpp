#include "match3/board/machinery/BallsSettings.h"

#include "match3/board/GameFieldModel.h"
#include "match3/board/machinery/LongField.h"

#include <algorithm>

BallsSettings::BallsSettings(GameFieldModel& board) : _board(board) {
    const auto cellAt = [&](CellPosition place) {
        return &board.longField().getCellAt(place.row, place.column);
    };
    for (const BallRecord& record : board.level().balls) {
        Way& way = _ways.emplace_back(cellAt(record.start), std::vector<CellModel*>(), record.key);
        for (const CellPosition place : record.path)
            way.cells.push_back(cellAt(place));
    }
    // The type of a platform's cell names its platform, so the level gives its piece of path separately.
    for (const PlatformPathRecord& piece : board.level().platformPath)
        cellAt(piece.position)->pathType = piece.brush;
}

void BallsSettings::syncWithCells() const {
    _board.context().write(LogLevel::Log, "[BallsSettings] syncWithCells", "");
}

const std::vector<CellModel*>& BallsSettings::findBallsInField() {
    _found.clear();
    // A ball that only this list still holds has left the game.
    std::erase_if(_balls, [](const Ball& ball) { return ball.gem.use_count() == 1; });
    for (CellModel* cell : _board.cells()) {
        if (!cell->gem() || cell->gem()->type() != GemTypes::BALL || cell->isInClosedByDoorsArea())
            continue;
        if (!find(*cell->gem()))
            bind(*cell);
        _found.push_back(cell);
    }
    std::ranges::stable_sort(_found, {},
                             [this](const CellModel* cell) { return getPassedIndex(*cell->gem()); });
    return _found;
}

void BallsSettings::bind(const CellModel& cell) {
    const auto way = std::ranges::find(_ways, &cell, &Way::start);
    if (way == _ways.end())
        return;
    validate(*way);
    _balls.push_back({cell.gemPtr(), &*way});
}

void BallsSettings::validate(const Way& way) const {
    const std::string wrong = "[BallsSettings] varlidatePath :: WRONG BALL CONFIG, current ball ";
    if (way.cells.empty())
        _board.context().warn(wrong + "id: " + way.key + " path is empty");
    else if (std::ranges::none_of(way.cells, &CellModel::isCellToCollectElement))
        _board.context().warn(wrong + "path id: " + way.key + " has no collector spawn");
}

const BallsSettings::Ball* BallsSettings::find(const BaseGemModel& gem) const {
    const auto ball = std::ranges::find(_balls, &gem, [](const Ball& one) { return one.gem.get(); });
    return ball == _balls.end() ? nullptr : &*ball;
}

const std::vector<CellModel*>* BallsSettings::getPath(const BaseGemModel& gem) const {
    const Ball* ball = find(gem);
    return ball ? &ball->way->cells : nullptr;
}

int BallsSettings::getNextCellIndex(const BaseGemModel& gem, bool ignoreScreen) const {
    const Ball* ball = find(gem);
    if (!ball || ball->passed >= static_cast<int>(ball->way->cells.size()))
        return -1;
    const CellModel& next = *ball->way->cells[ball->passed];
    const bool open =
        !next.isInClosedByDoorsArea() && (ignoreScreen || _board.longField().isCellAtCurrentScreen(next));
    return open ? ball->passed : -1;
}

CellModel* BallsSettings::getCellByPathIndex(const std::vector<CellModel*>& path, int index) const {
    CellModel* cell = static_cast<size_t>(index) < path.size() ? path[index] : nullptr;
    return cell && !cell->isInClosedByDoorsArea() && _board.longField().isCellAtCurrentScreen(*cell)
               ? cell
               : nullptr;
}

int BallsSettings::getPassedIndex(const BaseGemModel& gem) const {
    const Ball* ball = find(gem);
    return ball ? ball->passed : 0;
}

std::map<const BaseGemModel*, int> BallsSettings::getPassedIndexes() const {
    std::map<const BaseGemModel*, int> passed;
    for (const Ball& ball : _balls)
        passed[ball.gem.get()] = ball.passed;
    return passed;
}

CellModel* BallsSettings::getNextPathStep(const CellModel& cell) {
    const Ball* ball = cell.gem() && !cell.isInClosedByDoorsArea() ? find(*cell.gem()) : nullptr;
    CellModel* next = ball ? getCellByPathIndex(ball->way->cells, ball->passed) : nullptr;
    if (!next || next->gem() || !cell.isNeighborCell(*next, true))
        return nullptr;
    ++std::ranges::find(_balls, cell.gemPtr(), &Ball::gem)->passed;
    return next;
}

int BallsSettings::getPathDirection(const CellModel& cell, bool vertical) const {
    const auto isPath = [](const CellModel* one) { return one && CellModelType::isPathType(one->pathType); };
    if (!isPath(&cell))
        return DirectionType::NO;
    if (vertical)
        return isPath(cell.topCell())      ? DirectionType::DOWN
               : isPath(cell.bottomCell()) ? DirectionType::UP
                                           : DirectionType::NO;
    return isPath(cell.leftCell())    ? DirectionType::RIGHT
           : isPath(cell.rightCell()) ? DirectionType::LEFT
                                      : DirectionType::NO;
}

int BallsSettings::getSpawnPathDirection(const CellModel& cell) const {
    for (const Way& way : _ways) {
        const auto place = std::ranges::find(way.cells, &cell);
        if (!cell.isCellToCollectElement() || place == way.cells.end() || place == way.cells.begin())
            continue;
        for (int side : DirectionType::SIDES)
            if (cell.getNeighborAt(DirectionType::opposingDirection(side)) == *(place - 1))
                return side;
    }
    return DirectionType::NO;
}
