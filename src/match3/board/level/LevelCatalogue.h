// The levels of a level file. Each is read when somebody first asks for it.
#pragma once

#include "match3/board/level/FieldEditorVO.h"

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class LevelCatalogue {
public:
    // Levels of a secret branch are numbered by their place: branch times this, and on from 1.
    static constexpr int MIN_LEVEL = 10000;

    // Takes a level file: a list of levels, or an object with "levels" and "additionalLevels". Of two levels
    // with one id the later one counts, unless the first was asked for already. False, and a line in the log,
    // for any other text.
    bool read(std::string text);

    // None for an id that no level has, and for a wrong level, which the log names once.
    std::shared_ptr<const FieldEditorVO> getLevelById(int id);
    bool hasLevel(int id) const { return _entries.contains(id); }
    // In the order of the file.
    const std::vector<int>& ids() const { return _ids; }

private:
    struct Entry {
        std::string_view text;
        std::shared_ptr<const FieldEditorVO> level;
        bool wasRead = false;
    };

    std::deque<std::string> _texts;
    std::unordered_map<int, Entry> _entries;
    std::vector<int> _ids;
};
