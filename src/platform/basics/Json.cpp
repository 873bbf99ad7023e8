#include "platform/basics/Json.h"

#include "platform/basics/Report.h"

#include <algorithm>
#include <charconv>
#include <deque>
#include <limits>
#include <nlohmann/json.hpp>
#include <set>

// Copying and writing a value goes down into it by recursion, so its depth is limited before it exists.
static bool tooDeep(std::string_view text) {
    constexpr int DEEPEST = 500;
    int depth = 0;
    bool quoted = false;
    for (size_t index = 0; index < text.size(); ++index) {
        char letter = text[index];
        // Brackets inside a text do not count, and a backslash there skips the next letter, so
        // that an escaped quote does not end the text.
        if (letter == '"')
            quoted = !quoted;
        else if (quoted)
            index += letter == '\\';
        else if (letter == '[' || letter == '{')
            ++depth;
        else if (letter == ']' || letter == '}')
            --depth;
        // 500 levels still pass, the 501st does not.
        if (depth > DEEPEST)
            return true;
    }
    return false;
}

std::optional<Json> parseJson(ByteView text, std::string_view fileName, std::string* problem) {
    std::string place;
    if (tooDeep(text.text())) {
        place = "it is nested too deeply";
    } else {
        try {
            return Json::parse(text.begin(), text.end());
        } catch (const Json::exception& error) {
            // "[json.exception.parse_error.101] parse error at line 3, column 7: syntax error while parsing
            // value - invalid literal; last read: '...'": the last part may hold what is nobody's business.
            place = error.what();
            if (size_t start = place.find("] "); start != std::string::npos)
                place.erase(0, start + 2);
            if (size_t end = place.find("; last read"); end != std::string::npos)
                place.erase(end);
        }
    }
    std::string line = std::string(fileName) + ": no JSON: " + place;
    // The caller either gets the line or has it reported, not both.
    if (problem)
        *problem = line;
    else
        report(line);
    return std::nullopt;
}

std::string toText(const Json& json, int indent) {
    // Bytes that are no UTF-8 are replaced in the output; by default the library would throw.
    return json.dump(indent, ' ', false, Json::error_handler_t::replace);
}

// ---- What a value can be read as

template <class Number> static std::optional<Number> fromText(const std::string& text) {
    Number number{};
    const char* end = text.data() + text.size();
    auto [stop, error] = std::from_chars(text.data(), end, number);
    // The whole text has to be the number: "12" is read, while "12px", " 12" and "" are not.
    return error == std::errc{} && stop == end ? std::optional(number) : std::nullopt;
}

static std::optional<double> asNumber(const Json& value) {
    std::optional<double> number;
    if (value.is_number())
        number = value.get<double>();
    else if (value.is_string())
        number = fromText<double>(value.get_ref<const std::string&>());
    // A text such as "inf" or "nan" converts without an error and is turned away here.
    return number && std::isfinite(*number) ? number : std::nullopt;
}

static std::optional<int64_t> asWhole(const Json& value) {
    // Such a number would turn negative in the conversion below.
    if (value.is_number_unsigned() && value.get<uint64_t>() > uint64_t{std::numeric_limits<int64_t>::max()})
        return std::nullopt;
    if (value.is_number_integer())
        return value.get<int64_t>();
    // Whole texts are tried as integers first, because a double is exact only up to 2^53:
    // "9007199254740993" would lose its last digit. "1e3" fails here and becomes 1000 by way of
    // asNumber.
    if (value.is_string())
        if (auto whole = fromText<int64_t>(value.get_ref<const std::string&>()))
            return whole;
    auto number = asNumber(value);
    // 2.0 passes and 2.5 does not. From 2^63 on the cast below would be undefined.
    if (!number || *number != std::floor(*number) || std::abs(*number) >= 0x1p63)
        return std::nullopt;
    return static_cast<int64_t>(*number);
}

static std::optional<int> asExactInteger(const Json& value) {
    auto whole = asWhole(value);
    if (!whole || *whole < std::numeric_limits<int>::min() || *whole > std::numeric_limits<int>::max())
        return std::nullopt;
    return static_cast<int>(*whole);
}

static std::optional<int> asLooseInteger(const Json& value) {
    // Cuts off the fraction towards zero, 2.9 to 2 and -2.9 to -2, but only for real JSON numbers;
    // the text "2.9" is still refused.
    return value.is_number_float() ? asExactInteger(std::trunc(value.get<double>())) : asExactInteger(value);
}

static std::optional<bool> asExactFlag(const Json& value) {
    if (value.is_boolean())
        return value.get<bool>();
    if (value.is_string() && (value == "true" || value == "false"))
        return value == "true";
    // Lets through 0 and 1, also as 1.0 or "1". An empty `whole` equals neither, so anything else
    // gives none.
    auto whole = asWhole(value);
    return whole == 0 || whole == 1 ? std::optional(whole == 1) : std::nullopt;
}

static std::optional<bool> asLooseFlag(const Json& value) {
    // Here 2 and 0.5 are true as well. Texts follow the exact rule.
    return value.is_number() ? value != 0 : asExactFlag(value);
}

static auto asInteger(bool isLoose) {
    return isLoose ? asLooseInteger : asExactInteger;
}

static auto asFlag(bool isLoose) {
    return isLoose ? asLooseFlag : asExactFlag;
}

static std::optional<std::string> asText(const Json& value) {
    if (value.is_string())
        return value.get<std::string>();
    // A number becomes its JSON form, so 12 gives "12" and 1.0 gives "1.0". Flags, lists and
    // objects are refused.
    return value.is_number() ? std::optional(value.dump()) : std::nullopt;
}

// An empty object from some servers is an empty list.
static bool isObject(const Json& value) {
    return value.is_object() || (value.is_array() && value.empty());
}

// Somebody who has drawn a board sees at once which of its rows is too short.
static std::string describeRows(const Json& rows) {
    // Gives "3 rows of 8" when all are equally long, otherwise each length, as in "rows of 8, 8,
    // 7". There must be at least one row.
    std::string sizes;
    bool areEqual = true;
    for (const Json& row : rows) {
        sizes += (sizes.empty() ? "" : ", ") + std::to_string(row.size());
        areEqual &= row.size() == rows[0].size();
    }
    return areEqual ? std::to_string(rows.size()) + " rows of " + std::to_string(rows[0].size())
                    : "rows of " + sizes;
}

static std::string describe(const Json* value) {
    if (!value || value->is_null())
        return "nothing";
    if (value->is_number() || value->is_boolean())
        return value->dump();
    // An empty list would pass the check of its elements too, and describeRows needs a first row.
    if (value->is_array() && !value->empty() && std::ranges::all_of(*value, &Json::is_array))
        return describeRows(*value);
    // A text is named only by its kind, so that its content stays out of the message.
    return value->is_string() ? "a text" : value->is_array() ? "a list" : "an object";
}

// ---- The reader

struct JsonReader::Document {
    // Only a reference, so the parsed document has to stay in place while readers are in use.
    const Json& root;
    std::string name;
    std::string problem;
    bool hasLooseNumbers = false;
    // Stands in for an object that is not there.
    struct Missing {
        const Json* parent;
        std::string key;
        Json empty = Json::object();
    };
    // Readers point at the `empty` in here. A deque leaves its elements where they are when it
    // grows; a vector would move them.
    std::deque<Missing> missing;
    std::optional<std::set<std::string, std::less<>>> knownKeys; // where they are remembered

    void remember(std::string_view key) {
        if (knownKeys && !knownKeys->contains(key))
            knownKeys->emplace(key);
    }

    std::string placeOf(const Json* value) const {
        for (const Missing& object : missing)
            if (&object.empty == value)
                return joined(placeOf(object.parent), object.key);
        std::string place;
        find(root, value, place);
        return place;
    }

    static std::string joined(std::string place, std::string_view key) {
        return (place.empty() || key.empty() ? place : place + ".") + std::string(key);
    }

    // Only looked for once something is wrong, so that reading what is right costs nothing.
    static bool find(const Json& from, const Json* value, std::string& place) {
        // Compares addresses, since equal values can stand in many places.
        if (&from == value)
            return true;
        size_t length = place.size();
        size_t index = 0;
        // A plain value, when walked over, yields itself as its only element; without the check
        // for a list or object the search would go down into it without end.
        for (auto entry = from.begin(); from.is_structured() && entry != from.end(); ++entry, ++index) {
            place += from.is_array() ? "[" + std::to_string(index) + "]" : (length ? "." : "") + entry.key();
            if (find(*entry, value, place))
                return true;
            // Takes back the step that led nowhere, so the next entry starts from the same path. A
            // hit leaves the path whole, such as "goals[1].count".
            place.resize(length);
        }
        return false;
    }

    void refuse(const Json* value, std::string_view key, std::string_view expected, const Json* found) {
        // Keeps the first problem, as later ones may only follow from it.
        if (!problem.empty())
            return;
        std::string place = joined(placeOf(value), key);
        // Reads like "level.json: goals[1].count: expected a whole number, found a text".
        problem = name + ": " + (place.empty() ? "" : place + ": ") + "expected " + std::string(expected) +
                  ", found " + describe(found);
    }
};

constexpr std::string_view WHOLE = "a whole number", NUMBER = "a number", FLAG = "true or false",
                           TEXT = "a text", LIST = "a list", OBJECT = "an object";

JsonReader::JsonReader(const Json& document, std::string_view fileName)
    : JsonReader(&document,
                 std::make_shared<Document>(Document{document, std::string(fileName), {}, {}, {}, {}})) {
    // The reader can still be used after this; its getters then find no key.
    if (!isObject(document) && !document.is_array())
        refuse({}, "an object or a list");
}

JsonReader::JsonReader(const Json* value, std::shared_ptr<Document> document)
    : _value(value),
      _document(std::move(document)) {}

bool JsonReader::ok() const {
    return _document->problem.empty();
}

const std::string& JsonReader::problem() const {
    return _document->problem;
}

void JsonReader::acceptLooseNumbers() const {
    // Lies in the shared record, so it holds for all readers of this document, from the next read
    // on.
    _document->hasLooseNumbers = true;
}

void JsonReader::rememberKeys() const {
    // Starts with an empty set, also when called again, so it belongs before the first read whose
    // key should count.
    _document->knownKeys.emplace();
}

std::vector<std::string> JsonReader::unknownKeys(std::initializer_list<std::string_view> foreign) const {
    // The set sorts the keys and names each one once.
    std::set<std::string> unknown;
    // A lambda cannot call itself by name, so it is handed to itself as an argument.
    const auto look = [&](const Json& value, const auto& lookWithin) -> void {
        for (auto entry = value.begin(); value.is_structured() && entry != value.end(); ++entry) {
            // Foreign keys are passed over with everything below them.
            if (value.is_object() && std::ranges::count(foreign, entry.key()) > 0)
                continue;
            // Keys are known by name alone, wherever they were asked for. What lies below an
            // unknown key is not looked at.
            if (value.is_object() && !_document->knownKeys->contains(entry.key()))
                unknown.insert(entry.key());
            else
                lookWithin(*entry, lookWithin);
        }
    };
    // Without rememberKeys the answer is empty, whatever the document holds.
    if (_document->knownKeys)
        look(*_value, look);
    return {unknown.begin(), unknown.end()};
}

const Json* JsonReader::find(std::string_view key) const {
    // Asking is enough to make a key known, even when it is not there.
    _document->remember(key);
    if (!_value->is_object())
        return nullptr;
    auto found = _value->find(key);
    // A null counts as a key that is not there.
    return found == _value->end() || found->is_null() ? nullptr : &*found;
}

void JsonReader::refuse(std::string_view key, std::string_view expected) const {
    // An empty key means the value of this reader itself.
    _document->refuse(_value, key, expected, key.empty() ? _value : find(key));
}

bool JsonReader::has(std::string_view key) const {
    return find(key);
}

template <class Value>
Value JsonReader::take(const Json* found, std::string_view key, std::optional<Value> (*read)(const Json&),
                       std::string_view expected, std::optional<Value> otherwise) const {
    if (found)
        if (std::optional<Value> value = read(*found))
            return std::move(*value);
    // Servers send an empty text where they have no number.
    bool missing = !found || *found == "";
    // With a fallback, a missing value or an empty text is no problem. Any other misfit is one,
    // though the fallback is returned all the same: for integer("count", 5), "" gives 5 quietly,
    // and "x" gives 5 and a problem. Without a fallback the result is zero, false or an empty
    // text. An empty text asked for as text is read above and does not come this far.
    if (!missing || !otherwise)
        _document->refuse(_value, key, expected, found);
    return otherwise.value_or(Value{});
}

int JsonReader::integer(std::string_view key) const {
    return take(find(key), key, asInteger(_document->hasLooseNumbers), WHOLE);
}

int JsonReader::integer(std::string_view key, int otherwise) const {
    return take(find(key), key, asInteger(_document->hasLooseNumbers), WHOLE, std::optional(otherwise));
}

int JsonReader::integerFrom(std::string_view key, int lowest, int highest) const {
    const Json* found = find(key);
    // A missing value and an unreadable one both end up empty and are refused below, as there is
    // no fallback.
    auto value = found ? asInteger(_document->hasLooseNumbers)(*found) : std::nullopt;
    if (value && *value >= lowest && *value <= highest)
        return *value;
    refuse(key, "a whole number from " + std::to_string(lowest) + " to " + std::to_string(highest));
    // Keeps the result within the range even after a problem, so that it can still serve as an
    // index or a size.
    return lowest;
}

int64_t JsonReader::longInteger(std::string_view key) const {
    // Loose numbers make no difference here: 2.5 is refused in any case.
    return take(find(key), key, asWhole, WHOLE);
}

int64_t JsonReader::longInteger(std::string_view key, int64_t otherwise) const {
    return take(find(key), key, asWhole, WHOLE, std::optional(otherwise));
}

double JsonReader::number(std::string_view key) const {
    return take(find(key), key, asNumber, NUMBER);
}

double JsonReader::number(std::string_view key, double otherwise) const {
    return take(find(key), key, asNumber, NUMBER, std::optional(otherwise));
}

bool JsonReader::flag(std::string_view key) const {
    return take(find(key), key, asFlag(_document->hasLooseNumbers), FLAG);
}

bool JsonReader::flag(std::string_view key, bool otherwise) const {
    return take(find(key), key, asFlag(_document->hasLooseNumbers), FLAG, std::optional(otherwise));
}

std::string JsonReader::text(std::string_view key) const {
    return take(find(key), key, asText, TEXT);
}

std::string JsonReader::text(std::string_view key, std::string_view otherwise) const {
    return take(find(key), key, asText, TEXT, std::optional(std::string(otherwise)));
}

JsonReader JsonReader::object(std::string_view key) const {
    const Json* found = find(key);
    if (found && isObject(*found))
        return {found, _document};
    if (found)
        refuse(key, OBJECT);
    // A missing object is no problem by itself. Only a getter that needs something inside
    // complains, and the remembered parent and key let it name the full place.
    return {&_document->missing.emplace_back(Document::Missing{_value, std::string(key)}).empty, _document};
}

JsonReader JsonReader::value(std::string_view key) const {
    const Json* found = find(key);
    return found ? JsonReader(found, _document) : object(key);
}

std::vector<JsonReader> JsonReader::list(std::string_view key) const {
    const Json* found = find(key);
    // A missing list is an empty one; a value that is no list is refused by list().
    return found ? JsonReader(found, _document).list() : std::vector<JsonReader>{};
}

std::vector<int> JsonReader::integers(std::string_view key) const {
    std::vector<int> values;
    for (const JsonReader& element : list(key))
        values.push_back(element.integer());
    return values;
}

std::vector<double> JsonReader::numbers(std::string_view key) const {
    std::vector<double> values;
    for (const JsonReader& element : list(key))
        values.push_back(element.number());
    return values;
}

std::vector<std::string> JsonReader::texts(std::string_view key) const {
    std::vector<std::string> values;
    for (const JsonReader& element : list(key))
        values.push_back(element.text());
    return values;
}

int JsonReader::integer() const {
    return take(_value, {}, asInteger(_document->hasLooseNumbers), WHOLE);
}

double JsonReader::number() const {
    return take(_value, {}, asNumber, NUMBER);
}

std::string JsonReader::text() const {
    return take(_value, {}, asText, TEXT);
}

std::vector<JsonReader> JsonReader::list() const {
    std::vector<JsonReader> elements;
    if (!_value->is_array()) {
        refuse({}, LIST);
        return elements;
    }
    elements.reserve(_value->size());
    for (const Json& element : *_value)
        elements.push_back({&element, _document});
    return elements;
}

std::vector<std::pair<std::string, JsonReader>> JsonReader::members() const {
    std::vector<std::pair<std::string, JsonReader>> members;
    // An empty list passes as an empty object and gives no members.
    if (!isObject(*_value))
        refuse({}, OBJECT);
    else if (_value->is_object())
        for (auto& [key, value] : _value->items()) {
            // The caller gets to see each key here, so all of them count as known.
            _document->remember(key);
            members.push_back({key, {&value, _document}});
        }
    return members;
}
