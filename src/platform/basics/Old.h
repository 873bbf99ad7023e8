/*
 * True only when the environment variable OLD is set and equals `fault` exactly.
 */
#pragma once
#include <cstdlib>
#include <string_view>
inline bool OLD(std::string_view fault) { const char* o = std::getenv("OLD"); return o && fault == o; }
