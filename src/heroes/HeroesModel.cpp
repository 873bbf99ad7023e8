/*
 * Turns two sections of the server's answers, heroes and skill charges, into state that the rest
 * of the game can read. The constructor binds each section to an event; its handler builds a
 * complete new value first, stores it, and only then dispatches the change, so listeners read the
 * new state. The requests at the end only go out to the server and leave the stored heroes and
 * charges as they are.
 */
#include "heroes/HeroesModel.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

namespace {

constexpr Event<Json> HEROES_CHANGE{"heroes_change"}, COLOR_SKILLS_CHANGE{"colorSkillsChange"};

}

HeroesModel::HeroesModel(SystemManager& systemManager)
    : _systemManager(systemManager),
      _server(*systemManager.getController<ServerConnection>()) {
    _server.registerServiceEvent("heroes", HEROES_CHANGE);
    _server.registerServiceEvent("color_skills", COLOR_SKILLS_CHANGE);
    _heroesListener = _server.on(HEROES_CHANGE, [this](const Json& section) { takeHeroes(section); });
    _colorSkillsListener =
        _server.on(COLOR_SKILLS_CHANGE, [this](const Json& section) { takeColorSkills(section); });
}

void HeroesModel::takeHeroes(const Json& section) {
    if (section.is_null())
        return;
    std::vector<HeroDataVO> heroes;
    // The section may be an array or an object; an object's keys are dropped and its values
    // copied, so {"3": a, "5": b} is read as [a, b].
    Json list = section.is_object() ? Json::array() : section;
    if (section.is_object())
        for (const Json& record : section)
            list.push_back(record);
    const JsonReader records(list, "heroes");
    for (const JsonReader& record : records.list())
        heroes.push_back(HeroDataVO::read(record));
    // The check comes before the old heroes are touched: a refused list leaves them in place and
    // sends no CHANGE.
    if (!records.ok())
        return Log::error(LOG, this, "refused:", records.problem());
    _heroes = std::move(heroes);
    dispatch(CHANGE);
}

void HeroesModel::takeColorSkills(const Json& section) {
    if (!section.is_object())
        return;
    std::map<int, int> charges;
    // If two keys convert to the same number, emplace keeps the first count.
    for (auto& [id, count] : section.items())
        charges.emplace(ObjectUtil::toInteger(id), ObjectUtil::toInteger(count));
    _charges.tell(std::move(charges));
    dispatch(COLOR_SKILLS_CHANGED);
}

const HeroDataVO* HeroesModel::getHeroByID(int id) const {
    if (!_heroes) {
        Log::error(LOG, this, "HeroesModel getHeroByID NOT INIT");
        return nullptr;
    }
    for (const HeroDataVO& hero : *_heroes)
        if (hero.id == id)
            return &hero;
    Log::error(LOG, this, "not hero with id", id);
    return nullptr;
}

int HeroesModel::latestHeroID() const {
    const int playerLevel = _systemManager.getController<PlayerController>()->mePlayerModel().level();
    const HeroDataVO* latest = nullptr;
    // A later hero must have a strictly greater minLevelUser to win. For a player of level 10 and
    // heroes of 1, 5 and 5, the first with 5 stays.
    if (_heroes)
        for (const HeroDataVO& hero : *_heroes)
            if (hero.minLevelUser < playerLevel && (!latest || hero.minLevelUser > latest->minLevelUser))
                latest = &hero;
    return latest ? latest->id : 0;
}

void HeroesModel::updateFromServerHeroes() {
    _news.ask();
}

void HeroesModel::levelUpHero(int heroID, ServerConnection::Callback callback) {
    _server.apiRequest("heroes/levelup", {{"heroes_id", heroID}}, std::move(callback));
}

void HeroesModel::removeCounterSkill(int skillID) {
    _server.apiRequest("level/removeCounterSkill", {{"skill_id", skillID}});
}
