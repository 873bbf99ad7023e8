// Levels that no author would draw: a bit of everything in odd places.
#pragma once

#include "match3/board/level/TextBoard.h"

#include <iterator>
#include <memory>
#include <string>

// Draws a whole level from one seed. Every choice comes from the same random sequence, so a seed
// gives the same level each time, and a draw that is added, removed or moved changes what follows
// it for all seeds.
class RandomLevel {
public:
    explicit RandomLevel(int seed) : _random(seed) {
        // Has to come first, since it replaces the whole of _level; an id or a door set earlier
        // would be lost.
        drawCells();
        for (auto& gem : screen().gems)
            equip(*gem);
        addDoorsAndGravity();
        addNewGems();
        addSpawns();
        _level.id = seed;
        _level.count = 25;
        // Asks for 10 to 69 of one colour and 0 to 3 stones, so a goal of zero occurs as well.
        screen().objectives = {{.type = draw(6), .objectiveCount = 10 + draw(60)},
                               {.type = GemTypes::STONE, .objectiveCount = draw(4)}};
        if (draw(4) == 0)
            addBoss();
    }
    // Hands out a copy, which may outlive this object; callers use it on a temporary.
    std::shared_ptr<const FieldEditorVO> level() const { return std::make_shared<FieldEditorVO>(_level); }

private:
    // From 0 up to count - 1, which lets it serve as an index.
    int draw(int count) { return _random.below(count); }
    ScreenRecord& screen() { return _level.screens.front(); }

    void drawCells() {
        constexpr const char* WORDS[] = {"#",  "S2", "S1", "P2", "P1", "R~", "O=", "Y==", "Y-", "G|", "B+",
                                         "Rx", "Oo", "V@", "G*", "R%", "G!", "51", "52",  "53", "L",  "C2",
                                         "42", "17", "O&", "Y$", "18", "O^", "G_", "R9",  ".",  "44", "26"};
        const int size = 6 + draw(4);
        // A percentage from 0 to 49, drawn once per level, so some boards are nearly plain and
        // others half full of odd cells.
        const int obstacles = draw(50);
        std::string rows;
        for (int cell = 0; cell < size * size; ++cell) {
            rows += draw(100) < obstacles ? WORDS[draw(std::size(WORDS))] : "?";
            // A row ends at its last cell: with size 6 that is after cells 5, 11 and so on.
            rows += cell % size == size - 1 ? "\n" : " ";
        }
        _level = levelFromText(rows);
    }

    // Every gem gets a full set of details whatever its type, so none is drawn without them.
    void equip(GemRecord& gem) {
        constexpr const char* BULLETS[] = {"reed", "stone", "patch", "sewn", "sewn_label", "grid"};
        GemDetails details{.rotatable = draw(2) == 0, .angle = 45 * draw(8), .period = 1 + draw(3)};
        for (int colors = draw(3); colors > 0; --colors)
            details.colors.push_back({draw(6), 1 + draw(3)});
        for (int bullets = 3; bullets > 0; --bullets)
            details.bullets.push_back({BULLETS[draw(std::size(BULLETS))], 1 + draw(2), {0, 1}});
        details.goals = {{draw(6), 1 + draw(4)}};
        details.doorButtonConfig = {{draw(6), 1 + draw(2)}, {draw(6), 1}};
        gem.details = std::make_shared<GemDetails>(std::move(details));
        // draw(30) runs only for gems of the default type, so the types on the board also decide
        // how many numbers are used up.
        gem.isHasLabel = gem.type == GemTypes::DEFAULT_GEM_TYPE && draw(30) == 0;
        if (GemTypes::isTrueColorType(gem.type) && draw(20) == 0)
            gem.subType = GemSubType::CHAIN_AROUND_BOMB + draw(2);
    }

    void addDoorsAndGravity() {
        const int size = _level.rowCount;
        // Up to seven doors, and two may land on the same cell. The board is square, so one size
        // bounds both coordinates.
        for (int doors = draw(8); doors > 0; --doors)
            _level.doors.push_back(
                {.position = {draw(size), draw(size)}, .direction = 2 * draw(4), .color = draw(3)});
        if (draw(3) > 0)
            return;
        const int gravity = 2 * draw(4);
        // One level in three gets here. All its cells share one even direction, except about one
        // in twelve, which takes any direction at all.
        for (CellRecord& cell : screen().cells)
            cell.gravity = draw(12) == 0 ? draw(DirectionType::COUNT) : gravity;
    }

    void addNewGems() {
        GeneratorRecord& generator = screen().generator;
        const int colors = 3 + draw(4);
        // The first three to six colours get a chance of 1 and the rest 0, so the colours in play
        // are equally likely.
        for (int color = 0; color < GemTypes::COLOR_COUNT; ++color)
            generator.chances[color] = color < colors;
        generator.timerBombs = {.chances = {0.1, 0.1}, .maxCount = 2, .timer = 6};
        generator.bugs = {.period = 5, .max = -1};
        generator.labels = {.period = 3, .min = 1, .max = 3};
        generator.cocoons = {.period = 4, .max = 3};
        generator.cocoonChances = {0, 1, 1, 1};
    }

    // New gems may come in anywhere.
    void addSpawns() {
        if (draw(3) > 0)
            return;
        // Again one level in three. A spawn may land on a cell of any type, but only a normal cell
        // turns into a cushion.
        for (CellRecord& cell : screen().cells) {
            if (draw(8) == 0)
                cell.spawn = SpawnCellType::SPAWN_GENERATE_NORMAL_GEM;
            if (draw(20) == 0 && cell.type == CellModelType::NORMAL)
                cell.type = CellModelType::CUSHION;
        }
    }

    void addBoss() {
        _level.levelType = LevelType::ERA_OF_TRANSITION;
        _level.boss = BossRecord{.skillId = 1 + draw(7),
                                 .cooldown = 1 + draw(4),
                                 .health = 500 + draw(3000),
                                 .hits = {0, 1, GemTypes::GUN_BULLET},
                                 .value = 1 + draw(4),
                                 .timer = 5,
                                 .gradation = 1 + draw(2)};
    }

    Random _random;
    FieldEditorVO _level;
};
