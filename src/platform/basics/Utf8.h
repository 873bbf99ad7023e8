// Text as it is stored and as single characters.
#pragma once

#include <string>
#include <string_view>

// Bytes that are no character become U+FFFD.
std::u32string fromUtf8(std::string_view text);
std::string toUtf8(std::u32string_view text);
