// Placeholders in the game's texts, and long texts in the log.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace StringUtil {

// "{0} of {1}" with the arguments put in. A placeholder without an argument stays.
std::string substitute(std::string text, const std::vector<std::string>& arguments);
// The same with names: "{name} is back".
std::string substituteCustom(std::string text, const std::map<std::string, std::string>& values);

std::string join(const std::vector<std::string>& texts, std::string_view separator);
std::string upperCase(std::string text); // of Latin letters

// Filled with blanks at its end; an empty text stays empty.
std::string fitToMinLength(std::string text, size_t length = 30);
// The beginning and the end of a text that is too long for a log line, and how much was left out between.
std::string limitDebugString(std::string_view text, size_t maximum);

}

namespace FormatUtil {

std::string fitMinLengthWithZeros(int64_t number, size_t length); // "07" of 7 and 2

}
