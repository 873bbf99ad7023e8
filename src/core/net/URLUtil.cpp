/*
 * Edits addresses and paths as plain text, without checking that they are well formed.
 */
#include "core/net/URLUtil.h"

#include "core/utils/DateUtil.h"

namespace URLUtil {

namespace {

// Where the file name begins; 0 when there is no folder before it, or no name after the folder.
size_t fileNameStart(std::string_view path) {
    size_t slash = path.rfind('/');
    // In "a/b/c.png" the last slash is at 3, so the name starts at 4; "c.png" and "a/b/" give 0.
    return slash == std::string_view::npos || slash + 1 == path.size() ? 0 : slash + 1;
}

}

std::string addGetParamsSuffix(std::string_view url, std::string_view suffix) {
    // An address that is not configured stays empty instead of turning into a lone "?" with
    // parameters.
    if (url.empty())
        return "";
    bool hasParameters = url.find('?') != std::string_view::npos;
    return std::string(url).append(hasParameters ? "&" : "?").append(suffix);
}

std::string forceCacheFor(std::string_view url) {
    return addGetParamsSuffix(url, "t=" + std::to_string((DateUtil::now() + 500) / 1000));
}

std::string endWithSlash(std::string_view path) {
    return std::string(path).append(path.ends_with('/') ? "" : "/");
}

std::string getDirectoryPath(std::string_view path) {
    size_t start = fileNameStart(path);
    return std::string(start ? path.substr(0, start) : path);
}

bool checkIsZipFileName(std::string_view name) {
    return name.ends_with("zip");
}

}

std::string URLUtil::getParameter(std::string_view url, std::string_view name) {
    const std::string prefix = std::string(name) + "=";
    for (size_t start = url.find_first_of("?#&"); start != url.npos;) {
        const size_t end = url.find_first_of("?#&", ++start);
        // Pieces are compared from their start: for "id" in "?uid=5&id=7", "uid=5" is passed over
        // and "id=7" gives "7". The first match wins.
        if (const std::string_view pair = url.substr(start, end - start); pair.starts_with(prefix))
            return decodeUrl(pair.substr(prefix.size()));
        start = end;
    }
    return "";
}
