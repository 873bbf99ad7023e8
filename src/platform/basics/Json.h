// JSON from files and servers, read so that whatever is wrong gives one clear line and never an exception.
#pragma once

#include "platform/basics/Bytes.h"

#include <cstdint>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

using Json = nlohmann::json;

// None when the text is no JSON. `problem`, or else the log, then tells the file, the line and the place.
std::optional<Json> parseJson(ByteView text, std::string_view fileName, std::string* problem = nullptr);
// With an indent: one member a line. Broken letters become question marks instead of an error.
std::string toText(const Json& json, int indent = -1);

// Reads typed values. A value that is missing or wrong gives 0, "" or an empty list and is remembered, so a
// reader takes everything it wants and asks once at the end:
//
//     JsonReader level(json, "levels.json");
//     int moves = level.integer("moves");               // must be there
//     int time = level.integer("time", 60);             // 60 when missing or null
//     int width = level.integerFrom("width", 1, 20);    // must lie between both
//     for (JsonReader gem : level.list("gems"))
//         gems.push_back({gem.text("color"), gem.flag("frozen", false)});
//     if (!level.ok())
//         return refuse(level.problem());
//         // levels.json: gems[3].color: expected a text, found a list
//
// Servers write numbers as texts, texts as numbers and flags as 0 and 1; all are understood.
class JsonReader {
public:
    // The document must outlive the reader.
    JsonReader(const Json& document, std::string_view fileName);

    // Of the whole document: the first thing that was wrong.
    bool ok() const;
    const std::string& problem() const;
    // Adds what the caller found wrong itself: refuse("color", "one of red, green, blue").
    void refuse(std::string_view key, std::string_view expected) const;

    // From now on a fraction in this document is taken for a whole number, and any number for a flag.
    void acceptLooseNumbers() const;
    // From now on the document remembers which keys are asked for. The rest may be mistakes of whoever wrote
    // it.
    void rememberKeys() const;
    // Each once. What lies under the `foreign` keys is read by others.
    std::vector<std::string> unknownKeys(std::initializer_list<std::string_view> foreign = {}) const;

    bool has(std::string_view key) const; // and it is not null
    int integer(std::string_view key) const;
    int integer(std::string_view key, int otherwise) const;
    int integerFrom(std::string_view key, int lowest, int highest) const;
    int64_t longInteger(std::string_view key) const;
    int64_t longInteger(std::string_view key, int64_t otherwise) const;
    double number(std::string_view key) const;
    double number(std::string_view key, double otherwise) const;
    bool flag(std::string_view key) const;
    bool flag(std::string_view key, bool otherwise) const;
    std::string text(std::string_view key) const;
    std::string text(std::string_view key, std::string_view otherwise) const;

    // Without the key these are simply empty: an object without any member, a list without an element.
    JsonReader object(std::string_view key) const;
    // Whatever is there, for a value that comes in several shapes; without the key an empty object.
    JsonReader value(std::string_view key) const;
    std::vector<JsonReader> list(std::string_view key) const;
    std::vector<int> integers(std::string_view key) const;
    std::vector<double> numbers(std::string_view key) const;
    std::vector<std::string> texts(std::string_view key) const;

    // This value itself, such as an element of a list.
    int integer() const;
    double number() const;
    std::string text() const;
    std::vector<JsonReader> list() const;
    // By their keys in alphabetical order.
    std::vector<std::pair<std::string, JsonReader>> members() const;
    const Json& json() const { return *_value; }

private:
    struct Document;
    JsonReader(const Json* value, std::shared_ptr<Document> document);
    const Json* find(std::string_view key) const;
    template <class Value>
    Value take(const Json* found, std::string_view key, std::optional<Value> (*read)(const Json&),
               std::string_view expected, std::optional<Value> otherwise = {}) const;

    const Json* _value;
    std::shared_ptr<Document> _document;
};
