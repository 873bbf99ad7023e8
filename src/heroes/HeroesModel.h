// The player's heroes and the charges of their skills, as the game server last told them.
#pragma once

#include "heroes/HeroDataVO.h"
#include "heroes/SkillCharges.h"
#include "server/SharedQuestion.h"

#include <vector>

class SystemManager;

class HeroesModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "HeroesModel";
    static constexpr Event<> CHANGE{"change"}; // all heroes are new
    static constexpr Event<> COLOR_SKILLS_CHANGED{"colorSkillsChanged"};
    static constexpr Event<> UPDATE_HERO{"updateHero"}; // their figures are to be drawn again

    // The game server's manager, the connection and the player must be registered before.
    explicit HeroesModel(SystemManager& systemManager);

    // None before they are known.
    const std::optional<std::vector<HeroDataVO>>& heroesDataVO() const { return _heroes; }
    // None for somebody else. It stands until the next change.
    const HeroDataVO* getHeroByID(int id) const;
    int latestHeroID() const; // the one that opened last, or 0

    SkillCharges& colorSkills() { return _charges; }
    const SkillCharges& colorSkills() const { return _charges; }

    void updateFromServerHeroes(); // asks once at a time
    void levelUpHero(int heroID, ServerConnection::Callback callback);
    void removeCounterSkill(int skillID); // its charge was spent
    void updateHero() { dispatch(UPDATE_HERO); }

private:
    void takeHeroes(const Json& section);
    void takeColorSkills(const Json& section);

    SystemManager& _systemManager;
    ServerConnection& _server;
    std::optional<std::vector<HeroDataVO>> _heroes;
    SkillCharges _charges;
    SharedQuestion _news{_server, "heroes/get"};
    Listener _heroesListener, _colorSkillsListener;
};
