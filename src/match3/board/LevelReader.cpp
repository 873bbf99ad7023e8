/*
 * Turns the json record of one level into a FieldEditorVO, starting at FieldEditorVO::parse, which
 * sets the id and runs LevelReader::read. The board's size and the number of screens are settled
 * first, because the later steps check positions against them and pick each screen's share of a
 * list by them. Bomb timers and the boss come before the screens, whose gems and goals depend on
 * them. Results gather in _level as the steps run. A value that cannot be used throws a
 * LevelError, so parse returns either a completely read level or none.
 */
#include "match3/board/LevelReader.h"

#include "match3/board/CellBitMatrix.h"

#include <algorithm>
#include <cctype>

using Json = nlohmann::json;

// No level needs more; a wrong number would otherwise fill the memory.
static constexpr int LEVEL_SIZE_MAX = 1000;

// The order of the calls at the end is fixed by what they share. readSize sets the sizes and
// _hasScreens for those after it, readBoss and readGenerators leave what readScreens looks up, and
// readBalls adds the screen positions from readSize. entityTypes must be read before
// readGenerators, which sorts out colours by it.
void LevelReader::read() {
    _level.levelType = _values.integer(_json, "levelType", LevelType::MOVES, 0, LevelType::ERA_OF_TRANSITION);
    _level.count = _values.integer(_json, "count", 0);
    _level.scoreTargets = _values.integers(_json, "scoreTargets");
    // No targets are accepted, but a list of one, two or more than three is not.
    if (!_level.scoreTargets.empty() && _level.scoreTargets.size() != 3)
        _values.refuse(_json, "scoreTargets", "expected three numbers");
    if (!LevelValues::find(_json, "entityTypes"))
        _values.refuse(_json, "entityTypes", "missing");
    _level.entityTypes = _values.integers(_json, "entityTypes");
    _level.showGravitation = _values.flag(_json, "showGravitation", true);
    _level.cellViewWidth = _values.integer(_json, "cellViewWidth", 0, 0);
    _level.cellViewHeight = _values.integer(_json, "cellViewHeight", 0, 0);
    _level.levelFillEntityType = _values.text(_json, "levelFillEntityType");
    _level.cellBgAssetPrefixName = _values.text(_json, "cellBgAssetPrefixName");
    _level.cellEntityPrefixName = _values.text(_json, "cellEntityPrefixName");
    // The tutorial is copied as raw json, so the level can outlive the record it was read from.
    if (const Json* tutorial = LevelValues::find(_json, "tutorial"))
        _level.tutorial = std::make_shared<const Json>(*tutorial);

    readSize();
    readBoss();
    readGenerators();
    readFeatures();
    readScreens();
    readDoors();
    readBalls();
    readPlatforms();
}

// Screens

void LevelReader::readSize() {
    const Json* cells = LevelValues::find(_json, "cells");
    if (!cells || !cells->is_array() || cells->empty() || !cells->front().is_array() ||
        cells->front().empty())
        _values.refuse(_json, "cells", "expected rows of cells");
    // One more level of nesting means several screens. [[1, 2], [3, 4]] is a single screen of 2
    // rows, while [[[1, 2]], [[3, 4]]] is two screens of 1 row and 2 columns.
    _hasScreens = cells->front().front().is_array();
    // The first screen gives the size for the whole level; checkGrid later holds each of the
    // others to it.
    const Json& first = _hasScreens ? cells->front() : *cells;
    _level.rowCount = static_cast<int>(first.size());
    _level.columnCount = static_cast<int>(first.front().size());
    // The rows are known to be there by now, but the first row of a level with screens may still
    // be empty.
    if (_level.rowCount > BOARD_SIZE_MAX || _level.columnCount > BOARD_SIZE_MAX || _level.columnCount == 0)
        _values.refuse(_json, "cells", "expected 1 to 32 rows and columns");
    _level.screens.resize(_hasScreens ? cells->size() : 1);
    if (!_hasScreens)
        return;

    // Each screen lies at an offset from the one before it.
    const Json& path = _values.list(_json, "fieldPath");
    // More places than screens are allowed and the rest ignored.
    if (path.size() < _level.screens.size())
        _values.refuse(_json, "fieldPath", "expected a place for each screen");
    CellPosition position;
    for (size_t i = 0; i < _level.screens.size(); ++i) {
        // The offsets add up: x values of 0, 8 and 8 put the screens at columns 0, 8 and 16.
        position = position + CellPosition{_values.integer(path[i], "y", 0, -LEVEL_SIZE_MAX, LEVEL_SIZE_MAX),
                                           _values.integer(path[i], "x", 0, -LEVEL_SIZE_MAX, LEVEL_SIZE_MAX)};
        // Testing after each step keeps the sum small: at most 1000 from before plus 1000 from
        // this offset, so it cannot overflow.
        if (std::max(std::abs(position.row), std::abs(position.column)) > LEVEL_SIZE_MAX)
            _values.refuse(path[i], "", "too far away");
        _level.screens[i].position = position;
    }
}

const Json& LevelReader::screenOf(const char* key, int screen) const {
    // A level of one screen has no outer list, so the whole list is that screen's entry. A missing
    // key gives an empty list, which is refused here for several screens and by checkGrid for
    // grids of a single one.
    const Json& list = _values.list(_json, key);
    if (!_hasScreens)
        return list;
    if (screen >= static_cast<int>(list.size()))
        _values.refuse(_json, key, "expected one entry for each screen");
    return list[screen];
}

void LevelReader::checkGrid(const Json& grid, const char* key) const {
    // Both the number of rows and the length of each row are compared, since callers index the
    // grid directly and json does not check an index in a const array.
    const bool complete = grid.is_array() && static_cast<int>(grid.size()) == _level.rowCount &&
                          std::ranges::all_of(grid, [&](const Json& row) {
                              return row.is_array() && static_cast<int>(row.size()) == _level.columnCount;
                          });
    if (!complete)
        _values.refuse(_json, key,
                       "expected " + std::to_string(_level.rowCount) + " rows of " +
                           std::to_string(_level.columnCount));
}

void LevelReader::readScreens() {
    _level.hasGravity = LevelValues::find(_json, "gravity") != nullptr;
    const bool hasSpawns = LevelValues::find(_json, "spawns") != nullptr;
    // If both keys are there, requirements is used and objectives ignored.
    const char* objectives = LevelValues::find(_json, "requirements") ? "requirements" : "objectives";
    // A level may go without goals only if readBoss has found a boss.
    if (!_level.boss && !LevelValues::find(_json, objectives))
        _values.refuse(_json, objectives,
                       _level.levelType == LevelType::ERA_OF_TRANSITION ? "missing, and there is no boss"
                                                                        : "missing");

    for (int i = 0; i < static_cast<int>(_level.screens.size()); ++i) {
        ScreenRecord& screen = _level.screens[i];
        const Json* spawns = hasSpawns ? &screenOf("spawns", i) : nullptr;
        const Json* gravity = _level.hasGravity ? &screenOf("gravity", i) : nullptr;
        // Cells come before gems, because readGems looks up the spawn type of the cell under each
        // gem.
        readCells(screenOf("cells", i), spawns, gravity, screen);
        readGems(screenOf("entities", i), i);
        if (!_level.isBossLevel())
            readObjectives(screenOf(objectives, i), screen);
    }
}

// A cell is its type, or a text that ends in it for those platform cells that follow another.
static int cellType(const LevelValues& values, const Json& cell) {
    if (!cell.is_string())
        return values.whole(cell, 0);
    std::string_view text = cell.get_ref<const std::string&>();
    // Without an underscore find_last_of gives npos, and adding 1 wraps to 0, so the whole text is
    // kept. "3_12" leaves "12", which gives type 12.
    text.remove_prefix(text.find_last_of('_') + 1);
    int type = 0;
    for (const char digit : text) {
        // The size is tested before the next digit is added, so a long run of digits ends as
        // CLOSED instead of overflowing. A text with anything but digits after the last underscore
        // is CLOSED too.
        if (!std::isdigit(static_cast<unsigned char>(digit)) || type > LEVEL_SIZE_MAX)
            return CellModelType::CLOSED;
        type = type * 10 + (digit - '0');
    }
    return type;
}

void LevelReader::readCells(const Json& cells, const Json* spawns, const Json* gravity,
                            ScreenRecord& screen) {
    // The three grids are checked before the loops, as they are read side by side with the same
    // row and column.
    checkGrid(cells, "cells");
    if (spawns)
        checkGrid(*spawns, "spawns");
    if (gravity)
        checkGrid(*gravity, "gravity");
    for (int row = 0; row < _level.rowCount; ++row) {
        for (int column = 0; column < _level.columnCount; ++column) {
            const Json& cell = cells[row][column];
            CellRecord& record = screen.cells.emplace_back();
            record.type = cellType(_values, cell);
            // A cell given as a text follows another one, so only a cell given as a number can be
            // the main one.
            record.isMovableMainInGroup = !cell.is_string();
            if (spawns)
                record.spawn = _values.whole((*spawns)[row][column]);
            if (gravity)
                record.gravity = _values.whole((*gravity)[row][column]);
        }
    }
}

CellPosition LevelReader::positionOnScreen(const Json& place, const char* row, const char* column) const {
    // The result is relative to its screen; readBalls adds the screen's own position. A missing
    // row or column counts as 0.
    return {_values.integer(place, row, 0, 0, _level.rowCount - 1),
            _values.integer(place, column, 0, 0, _level.columnCount - 1)};
}

CellPosition LevelReader::readPair(const Json& pair) const {
    // The column comes first in the json: [3, 5] is row 5, column 3.
    if (!pair.is_array() || pair.size() < 2)
        _values.refuse(pair, "", "expected a column and a row");
    return {_values.whole(pair[1], 0, _level.rowCount - 1),
            _values.whole(pair[0], 0, _level.columnCount - 1)};
}

// Levels of one screen may leave it out or write -1.
int LevelReader::screenIndex(const Json& place, const char* key) const {
    // With one screen the key is not looked at, so a -1 does not meet the lower limit of 0.
    return _hasScreens ? _values.integer(place, key, 0, 0, static_cast<int>(_level.screens.size()) - 1) : 0;
}

// What lies on cells

void LevelReader::readFeatures() {
    for (const Json& json : _values.list(_json, "cellFeatures")) {
        FeatureRecord feature;
        // The limits apply to a type that is given; a missing one becomes 0 without a check.
        feature.type = _values.integer(json, "type", 0, CellFeatureTypes::REED_FEATURE_ELEMENT,
                                       CellFeatureTypes::TRACERY);
        feature.screen = screenIndex(json, "fieldId");
        feature.position = positionOnScreen(json, "y", "x");
        feature.count = _values.integer(json, "count", 0, 0, LAYERS_MAX);
        feature.group = _values.integer(json, "group", 0);
        feature.part = _values.integer(json, "part", 0);
        feature.total = _values.integer(json, "total", 0);
        _level.cellFeatures.push_back(feature);
    }
}

// Incomplete doors, and those beside the board, are left out.
void LevelReader::readDoors() {
    const int screens = static_cast<int>(_level.screens.size());
    for (const Json& group : _values.list(_json, "doorsConfig")) {
        const Json* screen = LevelValues::find(group, "fieldId");
        for (const Json& color : _values.list(group, "colors")) {
            const Json* colorId = LevelValues::find(color, "colorId");
            for (const Json& border : _values.list(color, "borders")) {
                const Json* side = LevelValues::find(border, "borderId");
                for (const Json& pose : _values.list(border, "poses")) {
                    // The ids of the outer lists are tested here, at the innermost step, so an
                    // incomplete group loses its poses without refusing the level. fieldId has to
                    // be present even with one screen, where its value is not used.
                    if (!screen || !colorId || !side || !pose.is_array() || pose.size() < 2)
                        continue;
                    DoorRecord door;
                    // The numbers are read without limits so that a door outside the board reaches
                    // the test below and is skipped. With limits here it would refuse the whole
                    // level. A pose is column, then row: [2, 0] is row 0, column 2.
                    door.screen = _hasScreens ? _values.whole(*screen) : 0;
                    door.position = {_values.whole(pose[1]), _values.whole(pose[0])};
                    door.direction = _values.whole(*side);
                    door.color = _values.whole(*colorId);
                    if (door.screen >= 0 && door.screen < screens && DirectionType::isSide(door.direction) &&
                        door.position.row >= 0 && door.position.row < _level.rowCount &&
                        door.position.column >= 0 && door.position.column < _level.columnCount)
                        _level.doors.push_back(door);
                }
            }
        }
    }
}

// What moves

void LevelReader::readBalls() {
    const Json& config = _values.object(_json, "ballConfig");
    // True even for a ballConfig without balls, which the empty object used in its place could not
    // show.
    _level.hasBallConfig = LevelValues::find(_json, "ballConfig") != nullptr;
    for (const auto& [key, value] : config.items()) {
        // This key sits among the balls but is no ball; its name would fail the reading of a place
        // below.
        if (key == "platformPath") {
            for (const Json& piece : _values.list(config, "platformPath"))
                _level.platformPath.push_back(
                    {{_values.integer(piece, "row", 0, -LEVEL_SIZE_MAX, LEVEL_SIZE_MAX),
                      _values.integer(piece, "col", 0, -LEVEL_SIZE_MAX, LEVEL_SIZE_MAX)},
                     _values.integer(piece, "brush", 0)});
            continue;
        }
        // The key is the ball's column and row, with its screen before them on larger levels.
        int screen = 0;
        CellPosition start;
        // Each number is at most four characters wide, which keeps it within an int. "3_7" is
        // column 3, row 7; with several screens "1_3_7" is the same place on screen 1.
        const int read = _hasScreens
                             ? std::sscanf(key.c_str(), "%4d_%4d_%4d", &screen, &start.column, &start.row)
                             : std::sscanf(key.c_str(), "%4d_%4d", &start.column, &start.row);
        // The screen is an index into the list of screens below, so it must be checked first.
        if (read != (_hasScreens ? 3 : 2) || screen < 0 || screen >= static_cast<int>(_level.screens.size()))
            _values.refuse(config, key, "expected the place of a ball");
        BallRecord& ball = _level.balls.emplace_back();
        ball.key = key;
        // Positions are kept for the whole level: if screen 1 starts at row 0, column 8, the key
        // "1_3_7" starts at row 7, column 11. The points of the path are shifted in the same way,
        // each by its own screen.
        ball.start = _level.screens[screen].position + start;
        for (const Json& point : _values.list(value, "path"))
            ball.path.push_back(_level.screens[screenIndex(point, "field")].position +
                                positionOnScreen(point, "row", "col"));
    }
}

void LevelReader::readPlatforms() {
    const Json& config = _values.object(_json, "flying_cells");
    for (const auto& [key, value] : config.items()) {
        PlatformRecord& platform = _level.platforms.emplace_back();
        // The key is the cell type that the platform is made of. atoi gives 0 for a key that does
        // not begin with a number.
        platform.type = std::atoi(key.c_str());
        if (platform.type <= CellModelType::MOVABLE_CELLS)
            _values.refuse(config, key, "expected the type of a platform's cells");
        platform.period = _values.integer(value, "period", 0, 0);
        platform.speed = _values.integer(value, "speed", 0, 0, LEVEL_SIZE_MAX);
        platform.cyclic = _values.flag(value, "cyclic", false);
        platform.oneShot = _values.flag(value, "one_shot", false);
        for (const Json& pair : _values.list(value, "path_order")) {
            if (!pair.is_array() || pair.size() < 2)
                _values.refuse(pair, "", "expected a row and a column");
            // Here the row comes first, unlike in readPair, and values may be negative or beyond
            // the board.
            platform.path.push_back({_values.whole(pair[0], -LEVEL_SIZE_MAX, LEVEL_SIZE_MAX),
                                     _values.whole(pair[1], -LEVEL_SIZE_MAX, LEVEL_SIZE_MAX)});
        }
    }
}

// Puts level, place and reason into one line, such as "level 12: cells[0][3]: expected a whole
// number".
LevelError::LevelError(int level, std::string_view key, std::string_view reason)
    : std::runtime_error("level " + std::to_string(level) + ": " + std::string(key) + ": " +
                         std::string(reason)) {}

std::shared_ptr<const FieldEditorVO> FieldEditorVO::parse(const Json& record) {
    if (!record.is_object())
        throw LevelError(0, "", "expected an object");
    auto level = std::make_shared<FieldEditorVO>();
    // The id is read on its own first, because LevelReader passes it to its LevelValues when it is
    // made, for use in errors. An error in the id itself is reported as level 0.
    level->id = LevelValues(record, 0).integer(record, "id", 0);
    LevelReader(record, *level).read();
    return level;
}
