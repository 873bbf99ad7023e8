/*
 * Keeps each player's record as a JSON file named after network and id, and hands out the game's
 * settings and default configuration. A record that isn't on disk is made anew in memory, and it
 * reaches the disk only through store or change; change reads it, lets the caller alter it and
 * writes it back. Members of the cast begin with a ready-made save, whose wins winsBefore works
 * out. Score targets and configurations are read when first needed and then held.
 */
#include "backstage/server/Players.h"

#include "backstage/JsonFile.h"
#include "backstage/server/ServerClock.h"
#include "core/utils/ObjectUtil.h"
#include "platform/basics/Codec.h"
#include "server/offline/Answers.h"

namespace backstage {

namespace {

// An id from outside never becomes a part of a path.
std::string playerFile(const std::string& id, const std::string& network) {
    return "players/" + network + "-" + (findPerson(id) ? id : md5(id)) + ".json";
}

}

Players::Players(Folder& folder, const Folder& content)
    : _folder(folder),
      _content(content),
      _settings(readJsonFile(content, "install/embedded/settings.json")) {}

Json Players::record(const std::string& id, const std::string& network) {
    Json record = readJsonFile(_folder, playerFile(id, network));
    return record.contains("save") ? record : newRecord(id, network);
}

bool Players::store(const Json& record, const std::string& id, const std::string& network) {
    return _folder.write(playerFile(id, network), toText(record));
}

void Players::change(const std::string& id, const std::function<void(Json&)>& change,
                     const std::string& network) {
    Json changed = record(id, network);
    change(changed);
    store(changed, id, network);
}

Json Players::newRecord(const std::string& id, const std::string& network) {
    Json record = {{"save", Json::object()},  {"mail", Json::array()},
                   {"locks", Json::array()},  {"daily", Json::object()},
                   {"wheel", Json::object()}, {"chests", Json::object()},
                   {"event", Json::object()}, {"session", 1}};
    const Person* person = findPerson(id);
    // A stranger, or anyone under the network "no", keeps the empty save; only the cast gets the
    // one built below.
    if (!person || network == "no")
        return record;

    constexpr int64_t YEAR = 365 * 86400;
    const int64_t now = serverTime();
    Json& save = record["save"] = offline::newSave(now);
    save["profile"]["level"] = std::max(1, person->level);
    save["user_levels"] = winsBefore(person->level, id);
    save["heroes"] = config("heroes");
    save["resources"] = config("resources");
    if (person->trait == Person::VIP)
        save["profile"].update({{"vip_type", 30}, {"vip_expires", now + YEAR}, {"paid", 1}});
    return record;
}

Json Players::winsBefore(int level, const std::string& id) {
    if (_scoreTargets.empty() && level > 1) {
        const std::string file = "server/" + artFolder(_content) + "/levels.json";
        const Json levels = parseJson(_content.read(file).value_or(Bytes()), file).value_or(Json::array());
        for (const JsonReader& record : JsonReader(levels, file).list())
            _scoreTargets[record.integer("id")] = record.integers("scoreTargets");
    }
    Json wins = Json::array();
    for (const auto& [won, targets] : _scoreTargets) {
        if (won < 1 || won >= level || targets.empty())
            continue;
        // The first four hex digits of the hash give 0 to 65535, the same for the same player and
        // level, so wins don't change between calls. With luck 5 and three targets, the last being
        // 1000, stars is 3 and the score 1000 * 105 / 1000 * 10 + 10 = 1060. The added 10 keeps
        // the score above its target after rounding down to tens.
        const int luck = std::stoi(md5(id + std::to_string(won)).substr(0, 4), nullptr, 16);
        const int stars = 1 + luck % std::min<int>(3, targets.size());
        const int score = targets[stars - 1] * (100 + luck % 17) / 1000 * 10 + 10;
        wins.push_back({{"level", won}, {"score", score}, {"stars", stars}});
    }
    return wins;
}

const Json& Players::config(const std::string& section) {
    // Files are read only while nothing is held, so a section set before that would keep the rest
    // from being read. If two files have the same section, the later one in the list wins.
    if (_configs.empty()) {
        const std::string folder = "install/assets/" + artFolder(_content) + "/default_configs/";
        for (const std::string& name : _content.list(folder))
            if (auto json =
                    parseJson(Base64Fast::decode(_content.readText(folder + name).value_or("")), name))
                _configs.update(*json);
    }
    return ObjectUtil::valueOf(_configs, section);
}

void Players::changeConfig(const std::string& section, Json value) {
    config(section); // the others are there
    _configs[section] = std::move(value);
}

}
