/*
 * Finds where each level lies in a level file and parses a level only when it is asked for. read
 * keeps the whole text, a Walker marks the bounds of the levels in it, and _entries holds a view
 * of each one's text by id. getLevelById parses that view once and keeps the result, also a failed
 * one. The views point into _texts, a deque, because adding another file there does not move the
 * strings already kept.
 */
#include "match3/board/level/LevelCatalogue.h"

#include "platform/basics/Json.h"
#include "platform/basics/Report.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <nlohmann/json.hpp>

namespace {

// Thrown by a Walker where the text breaks off or has the wrong sign, and caught in
// LevelCatalogue::read.
struct NoJson {
    size_t byte;
};

// Walks over a JSON text without taking it apart: thousands of levels are passed over in a blink.
class Walker {
public:
    explicit Walker(std::string_view text) : _text(text) {}

    // The next character that is no space; 0 at the end.
    char peek() {
        // Control characters count as spaces too. The cast keeps bytes above 127, as in UTF-8
        // text, from being negative and passing for spaces.
        while (_at < _text.size() && static_cast<unsigned char>(_text[_at]) <= ' ')
            ++_at;
        return _at < _text.size() ? _text[_at] : '\0';
    }

    // Calls `value(key)` in front of each value of a list or an object, whose keys are then empty or its own.
    // The call takes the value.
    template <class Function> void each(Function value) {
        // `value` must take exactly one value, with take or a nested each. Otherwise the character
        // after it is neither a comma nor the closing bracket, and the walk fails.
        const char open = peek();
        if (open != '[' && open != '{')
            fail();
        ++_at;
        const char close = open == '[' ? ']' : '}';
        if (peek() == close) {
            ++_at;
            return;
        }
        for (;;) {
            std::string_view key;
            if (open == '{') {
                key = take();
                if (key.size() < 2 || key.front() != '"' || peek() != ':')
                    fail();
                // Only the quotes are cut off; escapes in a key stay as written.
                key = key.substr(1, key.size() - 2);
                ++_at;
            }
            value(key);
            const char next = peek();
            ++_at;
            if (next == close)
                return;
            if (next != ',')
                fail();
        }
    }

    // The text of the next value, whatever it is.
    std::string_view take() {
        peek();
        const size_t start = _at;
        int depth = 0;
        // The body runs at least once, so a lone number or string is taken at depth 0. For
        // [1,{"a":2}] the depth goes 1, 2, 1, 0 and the loop ends behind the last bracket.
        // Brackets are only counted, not matched by kind.
        do {
            if (_at >= _text.size())
                fail();
            switch (_text[_at++]) {
            case '"':
                skipText();
                break;
            case '[':
            case '{':
                ++depth;
                break;
            case ']':
            case '}':
                --depth;
                break;
            default:
                if (depth == 0)
                    skipWord();
            }
        } while (depth > 0);
        // A closing bracket stood where a value should begin.
        if (depth < 0)
            fail();
        return _text.substr(start, _at - start);
    }

private:
    void skipText() {
        for (;;) {
            // Starts behind the opening quote. A backslash skips the character after it, so \"
            // does not end the string.
            _at = _text.find_first_of("\"\\", _at);
            if (_at == std::string_view::npos)
                fail();
            if (_text[_at++] == '"')
                return;
            ++_at;
        }
    }

    void skipWord() {
        while (_at < _text.size() && _text[_at] > ' ' && _text[_at] != ',' && _text[_at] != ']' &&
               _text[_at] != '}')
            ++_at;
    }

    // _at can be one past the end, since each steps on even when peek found nothing; the reported
    // byte is held to the text's length.
    [[noreturn]] void fail() { throw NoJson{std::min(_at, _text.size())}; }

    std::string_view _text;
    size_t _at = 0;
};

// Text that does not begin with a number, or one too large for an int, leaves 0.
int toNumber(std::string_view text) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

struct FoundLevel {
    int id;
    std::string_view text;
};

// Leaves the walker behind the levels.
void findLevels(Walker& walker, std::vector<FoundLevel>& found) {
    walker.each([&](std::string_view) {
        // take moves the outer walker past the whole level, so a second one can look through its
        // keys for the id. A level without an id gets 0.
        FoundLevel level{0, walker.take()};
        Walker record(level.text);
        if (record.peek() != '{')
            return;
        record.each([&](std::string_view key) {
            const std::string_view value = record.take();
            if (key == "id")
                level.id = toNumber(value);
        });
        found.push_back(level);
    });
}

// Each branch is a list of levels; branches are named by their place in the list, or by their key.
void findBranchLevels(std::string_view branches, std::vector<FoundLevel>& found) {
    constexpr int BRANCHES_MAX = 10000;
    Walker walker(branches);
    int place = 0;
    walker.each([&](std::string_view key) {
        // An unusable branch in a list still uses up its place, so the ones after it keep their
        // numbers.
        const int branch = key.empty() ? place++ : toNumber(key);
        if (walker.peek() != '[' || branch < 0 || branch > BRANCHES_MAX) {
            walker.take();
            return;
        }
        int number = 0;
        walker.each([&](std::string_view) {
            // The third level of branch 2 gets 2 * 10000 + 3 = 20003. BRANCHES_MAX keeps such ids
            // far inside an int.
            found.push_back({branch * LevelCatalogue::MIN_LEVEL + ++number, walker.take()});
        });
    });
}

std::vector<FoundLevel> findAllLevels(std::string_view text) {
    std::vector<FoundLevel> found;
    Walker walker(text);
    if (walker.peek() == '[') {
        findLevels(walker, found);
        return found;
    }
    std::string_view branches;
    walker.each([&](std::string_view key) {
        const char first = walker.peek();
        if (key == "levels" && first == '[')
            findLevels(walker, found);
        else if (key == "additionalLevels" && (first == '[' || first == '{'))
            branches = walker.take();
        else
            walker.take();
    });
    // Branches are read last, wherever they stand in the file, so on an equal id the branch level
    // counts.
    if (!branches.empty())
        findBranchLevels(branches, found);
    return found;
}

}

bool LevelCatalogue::read(std::string text) {
    const std::string& kept = _texts.emplace_back(std::move(text));
    try {
        // All levels are found before the first entry is touched. A broken file therefore changes
        // no entry, and its text can be dropped again below.
        for (const FoundLevel& level : findAllLevels(kept)) {
            // A known id keeps its entry and its place in _ids; only the text is exchanged, and
            // only while the level is unread.
            auto [known, isNew] = _entries.try_emplace(level.id);
            if (isNew)
                _ids.push_back(level.id);
            if (!known->second.wasRead)
                known->second.text = level.text;
        }
        return true;
    } catch (const NoJson& error) {
        report("level file: no JSON at byte " + std::to_string(error.byte));
        _texts.pop_back();
        return false;
    }
}

std::shared_ptr<const FieldEditorVO> LevelCatalogue::getLevelById(int id) {
    const auto found = _entries.find(id);
    if (found == _entries.end())
        return nullptr;
    Entry& entry = found->second;
    if (entry.wasRead)
        return entry.level;
    // Set before parsing, so that a wrong level is tried and logged once; later calls return the
    // empty pointer.
    entry.wasRead = true;
    std::optional<Json> record = parseJson(entry.text, "level " + std::to_string(id));
    if (!record)
        return nullptr;
    // The id it was found under replaces the record's own. Branch levels get their computed number
    // this way.
    if (record->is_object())
        (*record)["id"] = id;
    entry.level = FieldEditorVO::parse(std::move(*record));
    return entry.level;
}
