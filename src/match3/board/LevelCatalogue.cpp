/*
 * Indexes the levels in JSON texts by id without parsing them, and parses a level when it is first
 * asked for. read stores the text and lets a Walker cut it into records, which add enters as views
 * into that text. getLevelById turns such a view into a level and keeps the result, or the
 * failure, for later calls. Text that the walker cannot follow makes read throw, and entries added
 * before that point stay.
 */
#include "match3/board/LevelCatalogue.h"

#include <charconv>
#include <limits>
#include <nlohmann/json.hpp>

using Json = nlohmann::json;

namespace {

// Walks over a JSON text without taking it apart: thousands of levels are passed over in a blink.
class Walker {
public:
    explicit Walker(std::string_view text) : _text(text) {}

    // The next character that is no space; 0 at the end.
    char peek() {
        // The cast keeps bytes above 127, as in UTF-8 text, from being negative and passing for
        // spaces.
        while (_at < _text.size() && static_cast<unsigned char>(_text[_at]) <= ' ')
            ++_at;
        return _at < _text.size() ? _text[_at] : '\0';
    }

    // Calls `value(key)` in front of each value of a list or an object, whose keys are then empty or its own.
    // The call takes the value.
    template <class Function> void each(Function value) {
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
            // At the end of the text this steps one past it. The 0 from peek is neither a comma
            // nor the closing bracket, so fail follows and limits the position it reports.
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
        // For `{"a":[1,2]}` the depth goes 1, 2, 1, 0 and the loop ends behind the last brace.
        // Brackets within strings do not count, because skipText passes over them.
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
                // Outside brackets a number or a word such as `true` is the whole value; inside
                // them its characters simply pass by one at a time.
                if (depth == 0)
                    skipWord();
            }
        } while (depth > 0);
        // A closing bracket stood where a value should begin, as after the comma in `[1,]`.
        if (depth < 0)
            fail();
        return _text.substr(start, _at - start);
    }

private:
    void skipText() {
        for (;;) {
            _at = _text.find_first_of("\"\\", _at);
            if (_at == std::string_view::npos)
                fail();
            if (_text[_at++] == '"')
                return;
            // Skips the character behind a backslash, so an escaped quote does not end the string.
            ++_at;
        }
    }

    void skipWord() {
        while (_at < _text.size() && _text[_at] > ' ' && _text[_at] != ',' && _text[_at] != ']' &&
               _text[_at] != '}')
            ++_at;
    }

    [[noreturn]] void fail() {
        throw std::runtime_error("level file: not JSON at byte " +
                                 std::to_string(std::min(_at, _text.size())));
    }

    std::string_view _text;
    size_t _at = 0;
};

// Text that does not begin with a number, or whose number does not fit, gives 0; `12.7` gives 12.
int toNumber(std::string_view text) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

// Leaves the walker behind the record.
std::string_view takeRecord(Walker& walker, int& id) {
    const std::string_view text = walker.take();
    // A second walker looks into the record, as the outer one is already behind it. Values are
    // taken whole, so an `id` deeper inside is not mistaken for the level's own. What is not an
    // object gives an empty view, which add ignores.
    Walker record(text);
    if (record.peek() != '{')
        return {};
    record.each([&](std::string_view key) {
        const std::string_view value = record.take();
        if (key == "id")
            id = toNumber(value);
    });
    return text;
}

}

void LevelCatalogue::add(std::string_view text, int id) {
    // The first level with an id wins, and `_ids` keeps the order in which ids first came.
    if (!text.empty() && _entries.try_emplace(id, Entry{text, nullptr}).second)
        _ids.push_back(id);
}

void LevelCatalogue::read(std::string text) {
    // Entries hold views into this stored text, so it must stay unchanged and in place as long as
    // they are used.
    const std::string& kept = _texts.emplace_back(std::move(text));
    Walker walker(kept);

    const auto readLevels = [&] {
        walker.each([&](std::string_view) {
            int id = 0;
            const std::string_view record = takeRecord(walker, id);
            add(record, id);
        });
    };
    // Each branch is a list of levels; branches are named by their place in the list, or by their key.
    const auto readBranches = [&](std::string_view branches) {
        Walker walker(branches);
        int place = 0;
        walker.each([&](std::string_view key) {
            // The place counts on even for a branch that is skipped below, so those behind it keep
            // their numbers.
            const int branch = key.empty() ? place++ : toNumber(key);
            if (walker.peek() != '[' || branch < 0 ||
                branch > std::numeric_limits<int>::max() / MIN_LEVEL - 1) {
                walker.take();
                return;
            }
            int number = 0;
            // The third level of branch 2 gets the id 2 * MIN_LEVEL + 3. The limit above keeps the
            // product from overflowing and leaves room for the number.
            walker.each([&](std::string_view) { add(walker.take(), branch * MIN_LEVEL + ++number); });
        });
    };

    if (walker.peek() == '[')
        return readLevels();
    std::string_view branches;
    walker.each([&](std::string_view key) {
        const char first = walker.peek();
        if (key == "levels" && first == '[')
            readLevels();
        else if (key == "additionalLevels" && (first == '[' || first == '{'))
            branches = walker.take();
        else
            walker.take();
    });
    // Branches wait until the whole object has been walked, so on equal ids `levels` wins
    // whichever key comes first.
    if (!branches.empty())
        readBranches(branches);
}

std::shared_ptr<const FieldEditorVO> LevelCatalogue::getLevelById(int id) {
    const auto found = _entries.find(id);
    if (found == _entries.end())
        return nullptr;
    Entry& entry = found->second;
    if (entry.wasRead)
        return entry.level;
    // Set before parsing, so a level that fails is reported once and later calls return null
    // without trying again.
    entry.wasRead = true;
    try {
        Json record = Json::parse(entry.text);
        // The catalogue's id replaces the record's own, which matters for branch levels, numbered
        // by their place.
        if (record.is_object())
            record["id"] = id;
        entry.level = FieldEditorVO::parse(record);
    } catch (const std::exception& error) {
        if (_refused)
            _refused(error.what());
    }
    return entry.level;
}
