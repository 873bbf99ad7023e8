#include "server/offline/MobileServerManager.h"

#include "core/AppConfig.h"
#include "core/Log.h"
#include "core/ObjectUtil.h"
#include "platform/machine/Machine.h"
#include "server/SaveSections.h"
#include "server/Timestamp.h"

#include <nlohmann/json.hpp>

#include <sstream>

using namespace saveSections;

namespace {

constexpr int MAX_LIVES = 5, MAX_SKILL_CHARGE = 270;

Json dataOf(const Json& save, std::initializer_list<const char*> sections) {
    Json data = Json::object();
    for (const char* section : sections)
        if (auto found = save.find(section); found != save.end())
            data[section] = *found;
    return {{"data", data}};
}

bool hasInfiniteLives(const Json& profile) {
    return JsonReader(profile, PROFILE).longInteger("infinite_life_expires", int64_t{0}) > Timestamp::time();
}

// A life that was spent comes back with time.
void startRefill(Json& save) {
    const Json& profile = object(save, PROFILE);
    if (ObjectUtil::integer(profile, "life") < ObjectUtil::integer(profile, "max_life") &&
        nextLife(save) == 0)
        setNextLife(save, AppConfig::lifeRecover());
}

void addLife(Json& save) {
    Json& profile = object(save, PROFILE);
    int lives = ObjectUtil::integer(profile, "life"), maximum = ObjectUtil::integer(profile, "max_life");
    if (lives < maximum)
        profile["life"] = ++lives;
    if (lives >= maximum)
        setNextLife(save, 0);
}

std::vector<std::string> split(const std::string& text) {
    std::vector<std::string> parts;
    std::istringstream words(text);
    for (std::string part; std::getline(words, part, ';');)
        parts.push_back(part);
    return parts;
}

// "1;2" and "30;270" are the charges of two skills.
void keepCharges(const Json& levelEnd, Json& save) {
    JsonReader request(levelEnd, "level/end");
    std::vector<std::string> skills = split(request.text("skill_id", "")),
                             counts = split(request.text("count", ""));
    for (size_t index = 0; index < std::min(skills.size(), counts.size()); ++index)
        object(save, "color_skills")[skills[index]] =
            std::clamp(ObjectUtil::toInteger(counts[index]), 0, MAX_SKILL_CHARGE);
}

Json startLevel(const Json&, Json& save) {
    Json& profile = object(save, PROFILE);
    if (!hasInfiniteLives(profile)) {
        int lives = ObjectUtil::integer(profile, "life");
        if (lives <= 0)
            return {{"error", "no life"}};
        profile["life"] = lives - 1;
    }
    return dataOf(save, {PROFILE, "color_skills"});
}

Json endLevel(const Json& parameters, Json& save) {
    keepCharges(parameters, save);
    if (ObjectUtil::integer(parameters, "complete") == 1) {
        int level = ObjectUtil::integer(parameters, "id");
        addLife(save);
        Json& profile = object(save, PROFILE);
        profile["level"] = std::max(ObjectUtil::integer(profile, "level"), levelAfter(level));
        addLevels(list(save, USER_LEVELS),
                  Json::array({{{"level", level},
                                {"score", ObjectUtil::integer(parameters, "score")},
                                {"stars", ObjectUtil::integer(parameters, "stars")}}}));
    } else {
        startRefill(save);
    }
    return dataOf(save, {PROFILE, "time_life_recover"});
}

}

MobileServerManager::MobileServerManager(MobileConfigVO config) : GameServerManager(std::move(config)) {
    answerOffline("auth", [](const Json&, Json& save) {
        startRefill(save); // a life may have gone with a level that never ended
        Json data = save;
        data["time"] = Timestamp::time();
        return Json{{"data", data}};
    });
    answerOffline("auth/getprofile", [](const Json&, Json& save) {
        return dataOf(save, {PROFILE, "time_life_recover"});
    });
    answerOffline("level/start", startLevel);
    answerOffline("level/end", endLevel);
    answerOffline("level/gettop", [](const Json&, Json&) {
        return Json{{"data", {{"level_top", Json::array()}}}};
    });
    answerOffline("level/prepare", [](const Json&, Json&) { return Json{{"data", Json::object()}}; });
    answerOffline("main/addLifeAdv", [](const Json&, Json& save) {
        addLife(save);
        startRefill(save);
        return dataOf(save, {PROFILE, "time_life_recover"});
    });
    answerOffline("heroes/get", [](const Json&, Json& save) { return dataOf(save, {"heroes"}); });
    answerOffline("resource/get", [](const Json&, Json& save) { return dataOf(save, {"resources"}); });
    answerOffline("mail/get", [](const Json&, Json&) {
        return Json{{"data", {{"mail", {{"count", 0}, {"list", Json::array()}}}}}};
    });
}

void MobileServerManager::answerOffline(std::string method, Emulation emulation) {
    _emulations[std::move(method)] = std::move(emulation);
}

Json MobileServerManager::emulate(const std::string& method, const Json& parameters, Json& save) {
    auto found = _emulations.find(method);
    if (found == _emulations.end()) {
        Log::log(LOG, "nothing answers offline to", method);
        return {{"error", "Server Response Empty"}};
    }
    return found->second(parameters, save);
}

void MobileServerManager::countLives(Json& save) {
    const int64_t next = nextLife(save);
    if (next == 0)
        return;
    const int recover = AppConfig::lifeRecover();
    int64_t left = std::min<int64_t>(next - Timestamp::time(), recover); // the device's clock was set back
    Json& profile = object(save, PROFILE);
    int lives = ObjectUtil::integer(profile, "life"), maximum = ObjectUtil::integer(profile, "max_life");
    if (left <= 0) {
        int64_t back = 1 - left / recover;
        lives = static_cast<int>(std::min<int64_t>(lives + back, std::max(lives, maximum)));
        left += back * recover;
        profile["life"] = lives;
    }
    setNextLife(save, lives < maximum ? static_cast<int>(left) : 0);
}

void MobileServerManager::onNewOfflineSaveCreated(Json& save) {
    save[PROFILE].update({{"coins", 0}, {"life", MAX_LIVES}, {"max_life", MAX_LIVES}});
    save[USER_LEVELS] = Json::array();
    save["user_boosters"] = Json::array();
    save["color_skills"] = {{"1", 0}, {"2", 0}, {"3", 0}, {"4", 0}, {"5", 0}, {"6", 0}};

    // The very first one of this installation: the next start copies the files that came with the game.
    ValueGroup& loading = Machine::current().store.group("loadingInfo");
    if (save["saveName"] == "no" && !loading.has("dontUseFirstLoadAgain")) {
        loading.set("isFirstLoad", true);
        loading.set("dontUseFirstLoadAgain", true);
    }
}
