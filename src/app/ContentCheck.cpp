/*
 * Holds a published file against the one that was installed under the same name.
 * findContentProblem first lets findFileProblem judge the file by itself, then the name alone
 * decides which comparison follows. Every helper answers with an empty string where nothing is
 * lost, and what is new in the published file is no problem to them. A name that fits no
 * comparison passes.
 */
#include "app/ContentCheck.h"

#include "core/config/AppConfig.h"
#include "core/utils/FileUtil.h"
#include "framework/layouts/Layout.h"
#include "map/LocationModel.h"
#include "match3/board/level/LevelCatalogue.h"

#include <nlohmann/json.hpp>

namespace {

bool isPicture(const Layout& part) {
    return part.parts.empty() && !part.words && !part.isEmptyPlace;
}

// The game asks for panels, buttons, texts and places by their names. Other pictures may change, but a button
// that shows none can't be pressed.
std::string findLostPart(const Layout& before, const Layout& now) {
    // Goes down both trees together and stops at the first loss. A part is looked for only among
    // the children of the matching parent, so one that has moved into another panel counts as
    // lost.
    for (const Layout& part : before.parts) {
        const auto same = std::ranges::find(now.parts, part.name, &Layout::name);
        const bool mayGo = isPicture(part) && !part.name.starts_with("Btn");
        if (same == now.parts.end() && !mayGo)
            return part.name;
        if (std::string lost = same == now.parts.end() ? "" : findLostPart(part, *same); !lost.empty())
            return lost;
    }
    // Single pictures may go, but not the last one. A panel with the pictures "a" and "b" may lose
    // "b"; if it loses both and gets no other, it is bare. A part that has itself become a picture
    // still shows something and passes.
    const bool isBare = !isPicture(now) && std::ranges::any_of(before.parts, isPicture) &&
                        std::ranges::none_of(now.parts, isPicture);
    return isBare ? "picture in " + before.name : "";
}

std::string findLayoutProblem(const std::string& name, const Json& content) {
    const auto layout = Layout::fromJson(content, name);
    if (!layout || layout->parts.empty())
        return "it is no drawing";
    // A drawing that the game didn't come with has nothing to be compared with, so having parts is
    // enough for it.
    const Json installed = FileUtil::readInstalledAsset(name + "/" + name);
    const auto before = installed.is_null() ? nullptr : Layout::fromJson(installed, name);
    const std::string lost = before ? findLostPart(*before, *layout) : "";
    return lost.empty() ? "" : "it has no " + lost;
}

// Both sides go through LevelCatalogue, so a level counts as present only if the catalogue can
// find it after reading. With 1, 2 and 3 installed, a file with 1, 3 and 4 is refused for the lack
// of level 2.
std::string findLostLevel(const Json& content) {
    LevelCatalogue before, now;
    before.read(FileUtil::readInstalledAsset("levels").dump());
    now.read(content.dump());
    const auto lost = std::ranges::find_if_not(before.ids(), [&](int id) { return now.hasLevel(id); });
    return lost == before.ids().end() ? "" : "the level " + std::to_string(*lost) + " is missing";
}

std::string findLostLand(const Json& content) {
    LocationModel now, before;
    now.initList(content);
    if (const Json installed = FileUtil::readInstalledAsset("locations"); !installed.is_null())
        before.initList(installed);
    const auto isThere = [&](const LocationVO& location) { return now.location(location.locId); };
    // The final level may rise but not fall, and each installed location must be found again by
    // its id. Nothing else about a location is compared.
    const bool isWhole =
        now.finalLevel() >= before.finalLevel() && std::ranges::all_of(before.locations(), isThere);
    return isWhole ? "" : "a part of the map is missing";
}

// Only this file tells which loose files make up a pack, so it may not lack a pack that the game came with,
// nor a document of it.
std::string findListsProblem(const Json& content) {
    const Json known = FileUtil::readInstalledAsset("resource");
    for (const auto& [pack, files] : known.items()) {
        const Json& listed = ObjectUtil::valueOf(content, pack);
        if (!listed.is_array() || listed.empty())
            return "it lists no files for " + pack;
        // Only documents are held to the installed list. A picture or sound may disappear from a
        // pack, as long as the pack still lists something.
        for (const Json& file : files)
            if (ObjectUtil::toText(file).ends_with(".json") &&
                std::ranges::find(listed, file) == listed.end())
                return "it lacks " + ObjectUtil::toText(file);
    }
    return "";
}

}

std::string findContentProblem(const std::string& pack, const std::string& name, const Json& content,
                               const HasPack& hasPack) {
    if (std::string problem = findFileProblem(name, content, hasPack); !problem.empty())
        return problem;
    if (name == "levels") // an event's levels come beside the game's own
        return pack.empty() ? "" : findLostLevel(content);
    if (name == "locations")
        return findLostLand(content);
    if (name == "resource")
        return findListsProblem(content);
    // A drawing is recognised by bearing the name of its pack. Levels, locations and the lists
    // have returned before this, so a pack with one of those names never gets here.
    if (name == pack)
        return findLayoutProblem(name, content);
    const auto languages = AppConfig::languageCodeArray();
    const bool isLanguage = std::ranges::find(languages, name) != languages.end();
    return isLanguage && !content.is_object() ? "it holds no texts" : "";
}
