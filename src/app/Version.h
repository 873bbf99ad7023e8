// Which build this is.
#pragma once

namespace Version {

inline constexpr const char* VERSION = "1.26.5";
inline constexpr const char* FRAMEWORK_VERSION = "6.4.0";
inline constexpr const char* RUNTIME = "C++ " __VERSION__;
extern const char* const REVISION;        // of the source, "[2f1c3a9]"
extern const char* const BUILD_TIMESTAMP; // "Dec 26 06:30:00 UTC 2026"

}
