#include "match3/board/level/TextBoard.h"

#include "match3/board/cells/CellFeatureModel.h"
#include "match3/board/gems/GemModelGenerator.h"

#include <algorithm>
#include <cctype>
#include <sstream>

namespace {

struct Sign {
    char sign;
    int value;
};

constexpr Sign TYPES[] = {{'R', 0},
                          {'O', 1},
                          {'Y', 2},
                          {'G', 3},
                          {'B', 4},
                          {'V', 5},
                          {'S', GemTypes::STONE},
                          {'P', GemTypes::PATCH},
                          {'C', GemTypes::COCOON},
                          {'L', GemTypes::FIRST_TO_COLLECT},
                          {'?', GemTypes::DEFAULT_GEM_TYPE},
                          {'.', GemTypes::HAS_NO_GEM_TYPE}};
constexpr Sign SUBTYPES[] = {{'-', GemSubType::H_BOMB},       {'|', GemSubType::V_BOMB},
                             {'+', GemSubType::CROSS_BOMB},   {'x', GemSubType::X_CROSS_BOMB},
                             {'o', GemSubType::AROUND_BOMB},  {'@', GemSubType::BIG_AROUND_BOMB},
                             {'!', GemSubType::TIMER_BOMB},   {'*', GemSubType::COLOR_BOMB},
                             {'%', GemSubType::PAINTER_BOMB}, {'&', GemSubType::BUG}};
constexpr int TIMER = 9;

template <size_t Count> const Sign* bySign(const Sign (&signs)[Count], char sign) {
    const auto found = std::ranges::find(signs, sign, &Sign::sign);
    return found == std::end(signs) ? nullptr : found;
}

template <size_t Count> const Sign* byValue(const Sign (&signs)[Count], int value) {
    const auto found = std::ranges::find(signs, value, &Sign::value);
    return found == std::end(signs) ? nullptr : found;
}

void readWord(std::string_view word, CellPosition position, FieldEditorVO& level) {
    ScreenRecord& screen = level.screens.front();
    CellRecord& cell = screen.cells.emplace_back();
    GemRecord& gem = screen.gems.emplace_back().emplace();
    gem.type = GemTypes::HAS_NO_GEM_TYPE;
    if (word[0] == '#')
        return;

    cell.type = CellModelType::NORMAL;
    size_t next = 1;
    if (std::isdigit(static_cast<unsigned char>(word[0]))) {
        gem.type = 0;
        for (next = 0; next < word.size() && std::isdigit(static_cast<unsigned char>(word[next])); ++next)
            gem.type = gem.type * 10 + (word[next] - '0');
    } else if (const Sign* type = bySign(TYPES, word[0])) {
        gem.type = type->value;
    } else {
        throw std::invalid_argument("no such gem: " + std::string(word));
    }

    for (const char sign : word.substr(next)) {
        const auto addFeature = [&](int type) {
            if (!level.cellFeatures.empty() && level.cellFeatures.back().position == position &&
                level.cellFeatures.back().type == type)
                ++level.cellFeatures.back().count;
            else
                level.cellFeatures.push_back({.type = type, .position = position, .count = 1});
        };
        if (std::isdigit(static_cast<unsigned char>(sign)))
            gem.count = sign - '0';
        else if (const Sign* subType = bySign(SUBTYPES, sign))
            gem.subType = subType->value;
        else if (sign == '~')
            addFeature(CellFeatureTypes::REED_FEATURE_ELEMENT);
        else if (sign == '=')
            addFeature(CellFeatureTypes::GRID_FEATURE_ELEMENT);
        else if (sign == '^')
            cell.spawn = SpawnCellType::SPAWN_GENERATE_NORMAL_GEM;
        else if (sign == '$')
            cell.spawn = SpawnCellType::SPAWN_COLLECT;
        else if (sign == '_')
            cell.type = CellModelType::CUSHION;
        else
            throw std::invalid_argument("no such mark: " + std::string(word));
    }
    if (gem.subType == GemSubType::TIMER_BOMB)
        gem.timer = TIMER;
    gem.movable = gem.type != GemTypes::PATCH;
}

std::string drawCell(const CellModel& cell) {
    if (!cell.ableToContain())
        return "#";
    std::string word = ".";
    if (const BaseGemModel* gem = cell.gem()) {
        const Sign* type = byValue(TYPES, gem->type());
        word = type ? std::string(1, type->sign) : std::to_string(gem->type());
        if (const Sign* subType = byValue(SUBTYPES, gem->subType()))
            word += subType->sign;
        if (gem->count() > 0)
            word += std::to_string(gem->count());
    }
    for (const FeaturePtr& feature : cell.getFeatures()) {
        if (feature->type() == CellFeatureTypes::REED_FEATURE_ELEMENT)
            word += '~';
        if (feature->type() == CellFeatureTypes::GRID_FEATURE_ELEMENT)
            word.append(feature->count(), '=');
    }
    return word;
}

}

FieldEditorVO levelFromText(std::string_view rows) {
    FieldEditorVO level;
    level.id = 1;
    level.count = 20;
    level.scoreTargets = {30, 60, 100};
    ScreenRecord& screen = level.screens.emplace_back();
    screen.generator.chances.assign(GemTypes::COLOR_COUNT, 1);
    for (int type = 0; type <= GemTypes::BUTTERFLY_5; ++type)
        level.entityTypes.push_back(type);

    std::istringstream lines{std::string(rows)};
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        int column = 0;
        for (std::string word; words >> word; ++column)
            readWord(word, {level.rowCount, column}, level);
        if (column == 0)
            continue;
        if (level.rowCount && column != level.columnCount)
            throw std::invalid_argument("rows of different length: " + line);
        level.columnCount = column;
        ++level.rowCount;
    }
    return level;
}

std::unique_ptr<GameFieldModel> boardFromLevel(const FieldEditorVO& level, uint64_t seed) {
    auto board = std::make_unique<GameFieldModel>(std::make_shared<FieldEditorVO>(level), BoardContext(seed));
    const auto& gems = level.screens.front().gems;
    for (size_t i = 0; i < gems.size(); ++i) {
        if (!gems[i] || gems[i]->type == GemTypes::HAS_NO_GEM_TYPE ||
            gems[i]->type == GemTypes::DEFAULT_GEM_TYPE)
            continue;
        board->cells()[i]->putGem(GemModelGenerator::create(*gems[i], board->context()));
    }
    return board;
}

std::unique_ptr<GameFieldModel> boardFromText(std::string_view rows, uint64_t seed) {
    return boardFromLevel(levelFromText(rows), seed);
}

std::string toText(const GameFieldModel& board) {
    std::vector<std::string> words;
    std::vector<size_t> widths(board.columnCount());
    for (const CellModel* cell : board.cells()) {
        words.push_back(drawCell(*cell));
        widths[cell->column()] = std::max(widths[cell->column()], words.back().size());
    }
    std::string text;
    for (size_t i = 0; i < words.size(); ++i) {
        const size_t column = i % widths.size();
        const bool last = column + 1 == widths.size();
        text += words[i];
        if (!last)
            text.append(widths[column] - words[i].size() + 1, ' ');
        else if (i + 1 < words.size())
            text += '\n';
    }
    return text;
}
