/*
 * Fills placeholders, joins, pads and shortens texts. Both substitute functions run replaceAll
 * once for each value, one after the other on the same text. Lengths are counted in bytes, not in
 * letters.
 */
#include "core/utils/StringUtil.h"

namespace StringUtil {

namespace {

// What is put in is not searched again, so a value may hold its own placeholder.
void replaceAll(std::string& text, const std::string& placeholder, const std::string& value) {
    for (size_t at = text.find(placeholder); at != std::string::npos;
         at = text.find(placeholder, at + value.size()))
        text.replace(at, placeholder.size(), value);
}

}

std::string upperCase(std::string text) {
    for (char& letter : text)
        letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    return text;
}

std::string substitute(std::string text, const std::vector<std::string>& arguments) {
    // {0} is the first argument. A placeholder without an argument stays in the text.
    for (size_t index = 0; index < arguments.size(); ++index)
        replaceAll(text, "{" + std::to_string(index) + "}", arguments[index]);
    return text;
}

std::string substituteCustom(std::string text, const std::map<std::string, std::string>& values) {
    for (auto& [name, value] : values)
        replaceAll(text, "{" + name + "}", value);
    return text;
}

std::string join(const std::vector<std::string>& texts, std::string_view separator) {
    std::string joined;
    // Empty texts keep their separators: "a", "" and "b" with "," give "a,,b".
    for (size_t index = 0; index < texts.size(); ++index)
        joined.append(index > 0 ? separator : "").append(texts[index]);
    return joined;
}

std::string fitToMinLength(std::string text, size_t length) {
    // Spaces go at the end. An empty text stays empty, and a longer one is not cut.
    if (!text.empty() && text.size() < length)
        text.resize(length, ' ');
    return text;
}

std::string limitDebugString(std::string_view text, size_t maximum) {
    constexpr size_t TAIL = 100;
    // Of the maximum, 200 are set aside for the tail and the note in the middle: with 500, a text
    // of 1000 keeps its first 300 and last 100, and the note says 600. The comparison keeps the
    // unsigned subtraction from wrapping.
    size_t head = std::max<size_t>(TAIL, maximum > 200 ? maximum - 200 : 0);
    // The head is never shorter than 100, so with a maximum of 150 a text of 180 is returned
    // whole; the count of omitted bytes would wrap below zero otherwise.
    if (text.size() <= maximum || text.size() <= head + TAIL)
        return std::string(text);
    return std::string(text.substr(0, head)) + " ..(" + std::to_string(text.size() - head - TAIL) + ").. " +
           std::string(text.substr(text.size() - TAIL));
}

}

std::string FormatUtil::fitMinLengthWithZeros(int64_t number, size_t length) {
    const std::string text = std::to_string(number);
    // The min keeps the subtraction from wrapping when the number is already longer: 100 with a
    // length of 2 stays "100".
    return std::string(length - std::min(length, text.size()), '0') + text;
}
