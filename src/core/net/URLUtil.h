// Small changes to addresses and paths.
#pragma once

#include "platform/machine/Http.h"

#include <string>
#include <string_view>

namespace URLUtil {

std::string addGetParamsSuffix(std::string_view url, std::string_view suffix);
// What stands behind "name=" in the query or the fragment; "" without it.
std::string getParameter(std::string_view url, std::string_view name);
// With the time as a parameter, so that no cache on the way answers with something old.
std::string forceCacheFor(std::string_view url);

std::string endWithSlash(std::string_view path);
std::string getDirectoryPath(std::string_view path); // "a/b/" of "a/b/c.png"; all of "a/b/"
bool checkIsZipFileName(std::string_view name);

}
