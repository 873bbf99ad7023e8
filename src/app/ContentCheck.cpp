#include "app/ContentCheck.h"

#include "app/DefaultConfigs.h"
#include "core/config/AppConfig.h"
#include "core/config/URLConfig.h"
#include "core/utils/FileUtil.h"
#include "framework/layouts/Layout.h"
#include "map/LocationModel.h"
#include "match3/board/level/LevelCatalogue.h"
#include "platform/motion/SkeletonData.h"

#include <nlohmann/json.hpp>

namespace {

bool hasPart(const Layout& layout, std::string_view name) {
    return layout.name == name ||
           std::ranges::any_of(layout.parts, [&](const Layout& part) { return hasPart(part, name); });
}

std::string findLayoutProblem(const std::string& name, const Json& content) {
    const auto layout = Layout::fromJson(content, name);
    if (!layout || layout->parts.empty())
        return "it is no drawing";
    // Any other part may be missing, and the game goes on without it.
    const bool isStart = name == "MainMenuH" || name == "MainMenuV";
    return isStart && !hasPart(*layout, "BtnPlay") ? "it has no BtnPlay, so nobody could begin" : "";
}

// A level that can't be read would stop its player for good.
std::string findLevelsProblem(const Json& content) {
    LevelCatalogue levels;
    if (!levels.read(content.dump()) || levels.ids().empty())
        return "there are no levels";
    const auto wrong =
        std::ranges::find_if_not(levels.ids(), [&](int id) { return levels.getLevelById(id) != nullptr; });
    return wrong == levels.ids().end() ? "" : "the level " + std::to_string(*wrong) + " can't be read";
}

std::string findLocationsProblem(const Json& content) {
    LocationModel locations;
    locations.initList(content);
    return locations.locations().empty() ? "there are no locations" : "";
}

// Only this file tells which loose files make up a pack, so it may not lack one that the game came with.
std::string findListsProblem(const Json& content) {
    const std::string path = "assets/" + URLConfig::platformDir() + "resource.json";
    const auto installed = FileUtil::read(path, true, true);
    const Json known = installed ? parseJson(*installed, path).value_or(Json()) : Json();
    for (const auto& [pack, files] : known.items())
        if (const Json& listed = ObjectUtil::valueOf(content, pack); !listed.is_array() || listed.empty())
            return "it lists no files for " + pack;
    return "";
}

}

std::string findContentProblem(const std::string& pack, const std::string& name, const Json& content) {
    const auto languages = AppConfig::languageCodeArray();
    if (!content.is_structured() || content.empty())
        return "it is empty";
    if (name == "levels")
        return findLevelsProblem(content);
    if (name == "locations")
        return findLocationsProblem(content);
    if (name == "resource")
        return findListsProblem(content);
    if (name.ends_with("skeleton"))
        return SkeletonData::fromJson(content, name) ? "" : "it is no puppet";
    if (name == pack)
        return findLayoutProblem(name, content);
    if (std::ranges::find(languages, name) != languages.end())
        return content.is_object() ? "" : "it holds no texts";
    return findDefaultConfigProblem(name, content);
}
