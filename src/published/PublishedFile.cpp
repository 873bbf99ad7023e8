#include "published/PublishedFile.h"

#include "core/utils/ObjectUtil.h"
#include "match3/board/level/LevelCatalogue.h"
#include "platform/motion/SkeletonData.h"
#include "published/DefaultSections.h"
#include "published/LocationList.h"
#include "server/SaveSections.h"

#include <nlohmann/json.hpp>

#include <limits>

using ObjectUtil::valueOf;

namespace {

// Without moves or seconds a level is lost as soon as it has begun.
std::string findCountProblem(const FieldEditorVO& level) {
    return level.count > 0 ? ""
                           : "level " + std::to_string(level.id) +
                                 ": count: expected moves or seconds, found " + std::to_string(level.count);
}

// A level that can't be read, or not be won, would stop its player for good. Those of the branches in an old
// level file have no ids, so that only the catalogue knows them.
std::string findLevelsProblem(const Json& content) {
    std::string problem;
    for (const Json& record : content.is_array() ? content : valueOf(content, "levels")) {
        if (!record.is_object())
            continue;
        const auto level = FieldEditorVO::parse(record, &problem);
        if (level)
            problem = findCountProblem(*level);
        if (!problem.empty())
            return problem;
    }
    LevelCatalogue levels;
    if (!levels.read(content.dump()) || levels.ids().empty())
        return "there are no levels";
    for (const int id : levels.ids())
        if (!valueOf(content, "additionalLevels").is_null() && !levels.getLevelById(id))
            return "the level " + std::to_string(id) + " can't be read";
    return "";
}

std::string findLocationsProblem(const Json& content, const HasPack& hasPack) {
    std::string problem;
    const auto list = LocationList::read(content, problem);
    for (int index = 0; list && index < std::ssize(list->locations); ++index)
        if (const std::string pack = LocationList::packOf(index); !hasPack(pack))
            return "the land " + std::to_string(index + 1) + " has no pack " + pack;
    return problem;
}

std::string findPuppetProblem(const std::string& name, const Json& content) {
    std::string problem;
    SkeletonData::fromJson(content, name + ".json", &problem);
    return problem;
}

// The game refuses all heroes where it can't read a number of one. They go into the save of whoever begins
// with them, which would never have any.
std::string findHeroesProblem(const Json& heroes) {
    constexpr const char* PRESENT = "6"; // the resource that friends send
    for (const Json& record : heroes) {
        const JsonReader hero(record, "hero " + ObjectUtil::text(record, "id"));
        for (const char* key : {"id", "level", "min_level"})
            hero.integer(key, 0);
        // Where a level costs anything else, the button in the hero's home does nothing. Less than 0 is free.
        const std::string own = std::to_string(hero.integer("id", 0));
        for (const auto& [level, cost] : hero.object("resources").members())
            for (const auto& [resource, count] : cost.members())
                if (count.integer() < 0 || (resource != own && resource != PRESENT))
                    count.refuse({}, "0 or more of resource " + own + " or " + PRESENT);
        const JsonReader skills = hero.object("skills");
        skills.integer("passive", 0);
        for (const auto& [id, skill] : skills.object("active").members())
            for (const char* key : {"price", "count", "cooldown"})
                skill.integer(key, 0);
        if (!hero.ok())
            return hero.problem();
    }
    return "";
}

// The game reads a price as a whole number, and one that it can't read as 0: the goods would be free.
void checkPrice(const JsonReader& item) {
    const double price = item.number("price");
    if (price != 0 && !(price >= 1 && price <= std::numeric_limits<int>::max()))
        item.refuse("price", "a number of coins");
}

// Without a duration VIP and endless lives would be over at once.
void checkDuration(const JsonReader& item) {
    const std::string name = ObjectUtil::text(item.json(), "name");
    const bool isForSomeTime = name.starts_with("vip_") || name.starts_with("infinite_life");
    if (isForSomeTime && ObjectUtil::integer(item.json(), "duration") <= 0)
        item.refuse("duration", "a number of seconds");
}

}

std::string findPriceProblem(const Json& shopItems) {
    const JsonReader document(shopItems, "shop_items");
    for (const JsonReader& item : document.list()) {
        const Json& record = item.json();
        checkDuration(item); // also of what is hidden, which may be a prize
        // Charges of a hero's skill are sold whether they are visible or not.
        if (!ObjectUtil::isTrue(valueOf(record, "visible")) && valueOf(record, "type") != "skills")
            continue;
        checkPrice(item);
        if (valueOf(record, "sale").is_object())
            checkPrice(item.object("sale"));
    }
    return document.problem();
}

std::string findFileProblem(const std::string& name, const Json& content, const HasPack& hasPack) {
    if (!content.is_structured() || content.empty())
        return "it is empty";
    if (name == "levels")
        return findLevelsProblem(content);
    if (name == "locations")
        return findLocationsProblem(content, hasPack);
    if (name.ends_with("skeleton"))
        return findPuppetProblem(name, content);
    const std::string section = defaultSectionOf(name);
    if (section.empty())
        return "";
    const Json& found = valueOf(content, section);
    Json data = {{section, found}};
    saveSections::refuseWrong(data, name); // what the save would not take
    if (!found.is_structured() || found.empty() || !data.contains(section))
        return "it lacks " + section;
    if (name == "hero_config")
        return findHeroesProblem(found);
    return section == SHOP_ITEMS ? findPriceProblem(found) : "";
}
