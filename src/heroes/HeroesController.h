// The player's heroes between the levels: who is open, who goes into the next level, how one reaches a new
// level, and what the one who goes along adds by being there. `SkillsController` has what he does in a level.
#pragma once

#include "heroes/HeroesModel.h"

class GameFieldModel;
class GameScoreController;
class MePlayerModel;
class ResourcesModel;

class HeroesController : public EventDispatcher {
public:
    static constexpr const char* LOG = "HeroesController";
    static constexpr int VIP_BOSS_DAMAGE = 10; // the extra damage that a VIP begins a boss level with

    // The models of heroes and resources and the player must be registered before.
    explicit HeroesController(SystemManager& systemManager);

    HeroesModel& modelHeroes() const { return _heroes; }
    const HeroDataVO* getHeroByName(std::string_view name) const;
    bool getAvailabilityHero(std::string_view name) const; // open to the player

    // The hero of the next level and of the one that is played; "" before one was chosen.
    void setActivatedHero(const std::string& name);
    const std::string& getActivatedHero() const { return _activeHero; }
    const HeroDataVO* activeHero() const { return getHeroByName(_activeHero); }

    // Of the destroy skill and of the useful one, in the shop and on the server; none for somebody unknown.
    std::vector<int> getHeroSkillsIdsByHeroName(std::string_view name) const;
    std::vector<int> getCurrentHeroSkillsIds() const { return getHeroSkillsIdsByHeroName(_activeHero); }

    // Whether the next level was asked for. It calls back when the server has answered.
    bool levelUpHero(std::string_view name, std::function<void(bool isReached)> callback = nullptr);
    void checkForOpenedHero(); // after a win that raised the player's level

    // What the active hero's passive skill adds to a level.
    void helpLevel(GameFieldModel& board, GameScoreController& score) const; // called when its gems are there
    int getCountAddingScorePoints() const; // to each entry of the score table; also the extra boss damage
    int getCountAddingPointsBossActivation() const; // to the turns between a boss's attacks
    int getCountAddingLinearElements() const;       // a line bomb at the start, where it is not 0
    void setExtraBossDamage(int damage) { _extraBossDamage = damage; }

    // Names for analytics. Skills count 1 destroy, 2 useful, 3 passive.
    static std::string getFeatureID(std::string_view heroName, int skill);               // "SKILL_CAT_2"
    static const char* friendlyRussianFeatureName(std::string_view heroName, int skill); // or none

private:
    MePlayerModel& player() const;
    int getCountOfPassiveSkillHero(const char* name) const;
    void trackOpened(const HeroDataVO& hero) const;
    void checkLevelHeroesAchievement(const HeroDataVO& hero);

    SystemManager& _systemManager;
    HeroesModel& _heroes;
    ResourcesModel& _resources;
    std::string _activeHero;
    int _extraBossDamage = 0;
    Listener _heroesListener;
    Alive _alive;
};
