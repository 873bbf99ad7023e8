/*
 * Takes the name of the assets from the program's address, or a fixed message when it can't.
 */
#include "attic/foundations/OtherSettings.h"

std::string OtherSettings::assetsName() {
    const std::string url = applicationSWFURL();
    if (url.empty())
        return "noData!";
    std::vector<std::string> folders;
    for (size_t start = 0; start <= url.size(); start = std::min(url.find('/', start), url.size()) + 1)
        folders.push_back(url.substr(start, url.find('/', start) - start));
    // In "x/cdn/game/v1/app.swf" the first match gives "game/v1". The bound ensures that two parts
    // follow.
    for (size_t index = 0; index + 2 < folders.size(); ++index)
        if (folders[index] == "cdn" || folders[index] == "dev_cdn")
            return folders[index + 1] + "/" + folders[index + 2];
    return "could not parse url!";
}
