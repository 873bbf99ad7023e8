#include "app/Version.h"

// The build says both to this file alone, so that no other is compiled anew.
const char* const Version::REVISION = "[" SOURCE_REVISION "]";
const char* const Version::BUILD_TIMESTAMP = BUILD_TIME;
