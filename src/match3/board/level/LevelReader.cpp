/*
 * Turns the JSON record of one level into a FieldEditorVO, or into a text that tells what was
 * wrong. FieldEditorVO::parse brings old keys up to date, stores the record in the level and has a
 * LevelReader fill in the rest. The reading methods share the level and one JSON reader, which
 * collects refusals, so a method can refuse a value and leave it to readInto to fail the level.
 * The size comes first, because grids, places and screen indexes are checked against it.
 */
#include "match3/board/level/LevelReader.h"

#include "match3/board/cells/CellBitMatrix.h"
#include "match3/board/level/LevelGemsReader.h"
#include "match3/board/level/LevelValues.h"
#include "match3/board/level/OldLevels.h"
#include "platform/basics/Report.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <nlohmann/json.hpp>

using LevelValues::ANY, LevelValues::integersOf, LevelValues::LAYERS_MAX, LevelValues::within;
using LevelValues::COUNT_MAX, LevelValues::LEVEL_SIZE_MAX, LevelValues::pairOf;

// Gives what was wrong, or nothing.
static std::string readInto(FieldEditorVO& level, const Json& record) {
    // Read through a nameless reader, because the name of the real one is built from this id.
    if (record.is_object())
        level.id = JsonReader(record, "").integer("id", 0);
    const std::string name = "level " + std::to_string(level.id);
    const JsonReader json(record, name);
    json.acceptLooseNumbers();
    // Switched on before the reading, so that unknownKeys can name afterwards what nothing asked
    // for.
    json.rememberKeys();
    LevelReader(json, level).read();
    // Asked before json.ok(), so this message wins over whatever the reader has refused.
    if (level.levelType == LevelType::ERA_OF_TRANSITION && !json.has("boss") && !json.has("objectives"))
        return "FieldEditorVO config error! wrong boss config or missed requirements(objectives)! "
               "currentLevel: " +
               std::to_string(level.id);
    // Only problems up to here cost the level. What the checks below find is reported, and the
    // level is still given.
    if (!json.ok())
        return json.problem();
    for (const std::string& key : json.unknownKeys({"id", "name", "tutorial", "fixEntities", "fieldId",
                                                    "level_id", "helper_elementsGUI", "testPatch"}))
        report(name + ": nothing reads \"" + key + "\"; is it written right?");
    for (const ScreenRecord& screen : level.screens)
        for (const ObjectiveRecord& goal : screen.objectives)
            if (goal.objectiveType == LevelObjectiveTypes::CELL_FEATURE_TYPE &&
                !CellFeatureTypes::find(goal.type))
                report(name + ": no cell has the feature " + std::to_string(goal.type) +
                       " that a goal asks for");
    // Without a boss to beat, the level is won by its goals like any other.
    if (level.levelType == LevelType::ERA_OF_TRANSITION && !level.boss)
        level.levelType = LevelType::MOVES;
    return "";
}

// The record comes by value, so the rewriting touches only this copy. On failure the result is
// null, and the problem goes to the caller's string, or to report if there is none.
std::shared_ptr<const FieldEditorVO> FieldEditorVO::parse(Json record, std::string* problem) {
    const auto level = std::make_shared<FieldEditorVO>();
    OldLevels::rewriteKeys(record);
    // The record has to be in its final place before the reading, since the tutorial keeps a
    // pointer into it.
    level->parsedObject = std::make_shared<const Json>(std::move(record));
    const std::string wrong = readInto(*level, *level->parsedObject);
    if (wrong.empty())
        return level;
    if (problem)
        *problem = wrong;
    else
        report(wrong);
    return nullptr;
}

void LevelReader::read() {
    _level.levelType =
        within(_json, "levelType", LevelType::MOVES, LevelType::MOVES, LevelType::ERA_OF_TRANSITION);
    _level.count = within(_json, "count", 0, -COUNT_MAX, COUNT_MAX);
    // May be left out; if given, there must be exactly three.
    _level.scoreTargets = _json.integers("scoreTargets");
    if (!_level.scoreTargets.empty() && _level.scoreTargets.size() != 3)
        _json.refuse("scoreTargets", "three numbers");
    _level.entityTypes = _json.integers("entityTypes");
    _level.showGravitation = _json.flag("showGravitation", true);
    _level.cellViewWidth = within(_json, "cellViewWidth", 0, 0, ANY);
    _level.cellViewHeight = within(_json, "cellViewHeight", 0, 0, ANY);
    _level.levelFillEntityType = _json.text("levelFillEntityType", "");
    _level.cellBgAssetPrefixName = _json.text("cellBgAssetPrefixName", "");
    _level.cellEntityPrefixName = _json.text("cellEntityPrefixName", "");
    // Points into the record instead of copying from it, and takes parsedObject along as the owner
    // of what it points to.
    if (_json.has("tutorial"))
        _level.tutorial = {_level.parsedObject, &_json.json()["tutorial"]};

    // Also false if something above was refused, so nothing more is read then.
    if (!readSize())
        return;
    // Made only now, since it takes _hasScreens by value and readSize sets it. The boss and the
    // generators are read before the screens: readScreens asks for the boss to decide whether
    // goals are needed.
    LevelGemsReader gems(_json, _level, _hasScreens);
    gems.readBoss();
    gems.readGenerators();
    readFeatures();
    readScreens(gems);
    readDoors();
    readBalls();
    readPlatforms();
}

// Screens

bool LevelReader::readSize() {
    // Null for whatever is no list or is empty, so the nested looks below need only a null check.
    const auto firstOf = [](const Json& list) {
        return list.is_array() && !list.empty() ? &list.front() : nullptr;
    };
    // The depth of the lists tells the layouts apart. [[1, 1], [1, 0]] is one screen of two rows
    // and two columns, as its first row starts with a number. [[[1, 1]], [[1, 0]]] is two screens,
    // each of one row and two columns.
    const Json* rows = _json.has("cells") ? &_json.json()["cells"] : nullptr;
    const Json* columns = rows ? firstOf(*rows) : nullptr;
    _hasScreens = columns && firstOf(*columns) && columns->front().is_array();
    _level.screens.resize(_hasScreens ? rows->size() : 1);
    // The first screen gives the size for the whole level; gridOf holds the others to it.
    if (_hasScreens) {
        rows = columns;
        columns = &rows->front();
    }
    // columns is null whenever rows is, so testing it first also guards the calls on rows.
    if (!columns || !columns->is_array() || columns->empty() || rows->size() > BOARD_SIZE_MAX ||
        columns->size() > BOARD_SIZE_MAX) {
        _json.refuse("cells", "rows of cells, 32 by 32 at most");
        return false;
    }
    _level.rowCount = static_cast<int>(rows->size());
    _level.columnCount = static_cast<int>(columns->size());
    if (_hasScreens)
        readPlaces();
    return _json.ok();
}

// Each screen lies at an offset from the one before it.
void LevelReader::readPlaces() {
    const auto path = _json.list("fieldPath");
    if (path.size() < _level.screens.size())
        return _json.refuse("fieldPath", "a place for each screen");
    CellPosition position;
    for (size_t i = 0; i < _level.screens.size(); ++i) {
        // Steps of x 0, 9 and 9 put three screens at columns 0, 9 and 18.
        position = position + CellPosition{within(path[i], "y", 0, -LEVEL_SIZE_MAX, LEVEL_SIZE_MAX),
                                           within(path[i], "x", 0, -LEVEL_SIZE_MAX, LEVEL_SIZE_MAX)};
        // Each step is within bounds by itself, but many of them add up, so the sum is checked on
        // every turn.
        if (std::max(std::abs(position.row), std::abs(position.column)) > LEVEL_SIZE_MAX)
            return path[i].refuse("", "a place nearer to the first screen");
        _level.screens[i].position = position;
    }
}

// Puts the rows of one screen end to end: the cell at a row and column is at row * columnCount +
// column. A screen that the list does not reach gives no rows and is refused like one of the wrong
// size.
LevelReader::Grid LevelReader::gridOf(const char* key, int screen) const {
    auto rows = _json.list(key);
    if (_hasScreens)
        rows = screen < static_cast<int>(rows.size()) ? rows[screen].list() : Grid{};
    Grid grid;
    for (const JsonReader& row : rows) {
        const auto cells = row.list();
        // A row of the wrong length is dropped whole, so that errors cannot cancel out: with three
        // columns, rows of 2 and 4 cells would otherwise make up the 6 expected of two rows.
        if (static_cast<int>(cells.size()) == _level.columnCount)
            grid.insert(grid.end(), cells.begin(), cells.end());
    }
    if (static_cast<int>(rows.size()) == _level.rowCount &&
        static_cast<int>(grid.size()) == _level.rowCount * _level.columnCount)
        return grid;
    _json.refuse(key, std::to_string(_level.rowCount) + " rows of " + std::to_string(_level.columnCount) +
                          (_hasScreens ? " for each screen" : ""));
    return {};
}

void LevelReader::readScreens(LevelGemsReader& gems) {
    _level.hasGravity = _json.has("gravity");
    if (!_level.boss && !_json.has("objectives"))
        _json.refuse("objectives", "goals");
    const auto lists = _json.list("objectives");

    // Stops at the first refusal, since a refused grid comes back empty.
    for (int i = 0; i < static_cast<int>(_level.screens.size()) && _json.ok(); ++i) {
        readCells(i);
        gems.readGems(gridOf("entities", i), i);
        // Leaves before the goals are looked at, so a boss level needs no list of them for its
        // screens.
        if (_level.isBossLevel())
            continue;
        if (_hasScreens && i >= static_cast<int>(lists.size()))
            return _json.refuse("objectives", "goals for each screen");
        // With several screens, each entry is the list of goals of one screen; otherwise the
        // entries are the goals themselves.
        LevelGemsReader::readObjectives(_hasScreens ? lists[i].list() : lists, _level.screens[i]);
    }
}

// A cell is its type, or a text that ends in it for those platform cells that follow another.
static int cellType(const JsonReader& cell) {
    if (!cell.json().is_string())
        return cell.integer();
    const std::string text = cell.text();
    int type = 0;
    // Reads the digits after the last underscore: "3_105" gives 105. Without an underscore
    // find_last_of gives npos, and adding 1 wraps it to 0, so the whole text is read.
    for (const char digit : std::string_view(text).substr(text.find_last_of('_') + 1)) {
        // The size is tested before the next digit is added, so the number cannot pass 10009 and
        // never overflows. Whatever is no digit makes the cell a closed one.
        if (!std::isdigit(static_cast<unsigned char>(digit)) || type > LEVEL_SIZE_MAX)
            return CellModelType::CLOSED;
        type = type * 10 + (digit - '0');
    }
    return type;
}

void LevelReader::readCells(int screenIndex) {
    const Grid cells = gridOf("cells", screenIndex);
    const Grid spawns = _json.has("spawns") ? gridOf("spawns", screenIndex) : Grid{};
    const Grid gravity = _level.hasGravity ? gridOf("gravity", screenIndex) : Grid{};
    // The three grids are either empty or of the same length, so one index means the same cell in
    // all of them. A spawn or gravity grid that was refused ends the loop before its first turn.
    for (size_t i = 0; i < cells.size() && _json.ok(); ++i) {
        CellRecord& cell = _level.screens[screenIndex].cells.emplace_back();
        cell.type = cellType(cells[i]);
        // A number stands for a cell of its own; a text marks one that follows another.
        cell.isMovableMainInGroup = !cells[i].json().is_string();
        if (cell.type < 0)
            cells[i].refuse("", "a kind of cell");
        if (!spawns.empty())
            cell.spawn = spawns[i].integer();
        if (!gravity.empty())
            cell.gravity = gravity[i].integer();
    }
}

// The place counts from the corner of its own screen, and a missing row or column is 0.
CellPosition LevelReader::placeOnScreen(const JsonReader& json, const char* row, const char* column) const {
    return {within(json, row, 0, 0, _level.rowCount - 1), within(json, column, 0, 0, _level.columnCount - 1)};
}

// Levels of one screen may leave it out or write -1.
int LevelReader::screenIndex(const JsonReader& json, const char* key) const {
    return _hasScreens ? within(json, key, 0, 0, static_cast<int>(_level.screens.size()) - 1) : 0;
}

// What lies on cells

void LevelReader::readFeatures() {
    for (const JsonReader& json : _json.list("cellFeatures")) {
        FeatureRecord feature;
        feature.type = json.integer("type");
        if (feature.type == CellFeatureTypes::DOOR)
            json.refuse("type", "no door: they stand in doorsConfig");
        // The place stays relative to this screen, unlike those of the balls, which get the
        // screen's offset added.
        feature.screen = screenIndex(json, "fieldId");
        feature.position = placeOnScreen(json, "y", "x");
        feature.count = within(json, "count", 0, 0, LAYERS_MAX);
        feature.group = json.integer("group", 0);
        feature.part = json.integer("part", 0);
        feature.total = json.integer("total", 0);
        _level.cellFeatures.push_back(feature);
    }
}

// Every pose makes one door, which takes its screen from the group, its color and its side from
// the lists between.
void LevelReader::readDoors() {
    for (const JsonReader& group : _json.list("doorsConfig"))
        for (const JsonReader& color : group.list("colors"))
            for (const JsonReader& border : color.list("borders"))
                for (const JsonReader& pose : border.list("poses"))
                    readDoor(group, color, border, pose);
}

// Incomplete doors, and those beside the board, are left out.
void LevelReader::readDoor(const JsonReader& group, const JsonReader& color, const JsonReader& border,
                           const JsonReader& pose) {
    // The size check also keeps the two reads of place below within the list.
    if (!pose.json().is_array() || pose.json().size() < 2 || !group.has("fieldId") || !color.has("colorId") ||
        !border.has("borderId"))
        return;
    const std::vector<int> place = integersOf(pose);
    DoorRecord door;
    // On a level of one screen fieldId must be there, but its value is not used.
    door.screen = _hasScreens ? group.integer("fieldId") : 0;
    // A pose is written column first: [3, 5] is row 5, column 3.
    door.position = {place[1], place[0]};
    door.direction = border.integer("borderId");
    door.color = color.integer("colorId");
    if (door.screen >= 0 && door.screen < static_cast<int>(_level.screens.size()) &&
        DirectionType::isSide(door.direction) && door.position.row >= 0 &&
        door.position.row < _level.rowCount && door.position.column >= 0 &&
        door.position.column < _level.columnCount)
        _level.doors.push_back(door);
}

// What moves

void LevelReader::readBalls() {
    // Kept apart from the list of balls, because a config can be there without a ball in it.
    _level.hasBallConfig = _json.has("ballConfig");
    const JsonReader config = _json.object("ballConfig");
    for (const JsonReader& piece : config.list("platformPath"))
        _level.platformPath.push_back({{within(piece, "row", 0, -LEVEL_SIZE_MAX, LEVEL_SIZE_MAX),
                                        within(piece, "col", 0, -LEVEL_SIZE_MAX, LEVEL_SIZE_MAX)},
                                       piece.integer("brush", 0)});
    // The path pieces share the object with the balls, so every other key is taken for a ball.
    for (const auto& [key, value] : config.members()) {
        if (key == "platformPath")
            continue;
        // The key is the ball's column and row, with its screen before them on larger levels.
        int screen = 0;
        CellPosition start;
        // "4_7" is column 4, row 7; with screens, "1_4_7" is the same place on screen 1. The width
        // of 4 limits each number to four characters, so none can overflow.
        const int read = _hasScreens
                             ? std::sscanf(key.c_str(), "%4d_%4d_%4d", &screen, &start.column, &start.row)
                             : std::sscanf(key.c_str(), "%4d_%4d", &start.column, &start.row);
        if (read != (_hasScreens ? 3 : 2) || screen < 0 || screen >= static_cast<int>(_level.screens.size()))
            return config.refuse(key, "the place of a ball as its name");
        BallRecord& ball = _level.balls.emplace_back();
        ball.key = key;
        // From here on the ball is placed in the level, not on its screen: column 4 on a screen at
        // column 9 becomes 13.
        ball.start = _level.screens[screen].position + start;
        // Each point names its own screen, so a path can lead from one to another.
        for (const JsonReader& point : value.list("path"))
            ball.path.push_back(_level.screens[screenIndex(point, "field")].position +
                                placeOnScreen(point, "row", "col"));
    }
}

void LevelReader::readPlatforms() {
    const JsonReader config = _json.object("flying_cells");
    for (const auto& [key, value] : config.members()) {
        PlatformRecord& platform = _level.platforms.emplace_back();
        // The key serves as the type unless the entry has one; atoi gives 0 for a key that does
        // not start with a number.
        platform.type = value.integer("type", std::atoi(key.c_str()));
        if (platform.type <= CellModelType::MOVABLE_CELLS)
            config.refuse(key, "the type of a platform's cells as its name");
        platform.period = within(value, "period", 0, 0, ANY);
        platform.speed = within(value, "speed", 0, 0, LEVEL_SIZE_MAX);
        platform.currentStep = within(value, "currentStep", 0, 0, LEVEL_SIZE_MAX);
        platform.cyclic = value.flag("cyclic", false);
        platform.oneShot = value.flag("one_shot", false);
        for (const JsonReader& pair : value.list("path_order")) {
            const auto [row, column] = pairOf(pair, "a row and a column");
            platform.path.push_back({row, column});
        }
    }
}
