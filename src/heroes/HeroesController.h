// The heroes in play: who goes into the next level, what they add to it, how matched gems charge their
// skills, and how a charged skill is fired. Only one hero, the active one, goes into a level.
#pragma once

#include "heroes/HeroSkillEvent.h"
#include "heroes/HeroesModel.h"
#include "heroes/ISkillCommand.h"

class GameScoreController;
class MePlayerModel;
class ResourcesModel;
class ShopController;
class TQSwapGamePlayController;

class HeroesController : public EventDispatcher {
public:
    using SkillKind = HeroTypes::SkillKind;

    static constexpr const char* LOG = "HeroesController";
    static constexpr int VIP_BOSS_DAMAGE = 10; // the extra damage that a VIP begins a boss level with

    // The models of heroes and resources, the player, the shop and the board's controller must be registered
    // before.
    explicit HeroesController(SystemManager& systemManager);

    HeroesModel& modelHeroes() const { return _heroes; }
    const HeroDataVO* getHeroByName(std::string_view name) const;
    bool getAvailabilityHero(std::string_view name) const; // open to the player

    // The hero of the next level and of the one that is played; "" before one was chosen.
    void setActivatedHero(const std::string& name);
    const std::string& getActivatedHero() const { return _activeHero; }

    // Whether the next level was asked for. It calls back when the server has answered, whatever it said.
    bool levelUpHero(std::string_view name, std::function<void()> callback = nullptr);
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

    // ---- Skills in a level

    // A level begins with the charges that were told last. The answer to its start tells what they were then;
    // when it comes late, what was matched, fired or bought since is added to it.
    void beginLevel();
    void parseCurrentHeroActiveSkillsValues(const Json& answer);
    // Empty, or of the destroy skill and of the useful one.
    std::vector<int> getHeroSkillsIdsByHeroName(std::string_view name) const;
    std::vector<int> getCurrentHeroSkillsIds() const { return getHeroSkillsIdsByHeroName(_activeHero); }
    std::vector<int> getCurrentHeroActiveSkillsValues() const;
    // By the skills' ids, when the level ends. A charge that is being bought is left to the purchase.
    std::map<int, int> chargesToKeep() const;

    // Price and full charge; none without an active hero.
    const HeroSkillVO* currentHeroActoveSkillsData(SkillKind skill) const;
    // The charges in this level; none where the server said nothing of them.
    std::optional<int> currentHeroActiveSkillsCount(SkillKind skill) const;
    void setCurrentHeroActiveSkillsCount(SkillKind skill, int count); // a tutorial fills a skill
    // The charges of any hero, outside a level as well.
    int heroesActiveSkillsCount(std::string_view heroName, SkillKind skill) const;

    bool isSkillAvaliable(SkillKind skill) const; // the active hero has come far enough for it
    bool cantUseSkill(SkillKind skill) const;     // it is not fully charged
    void chargeCurrentHeroSkill(const GemCombinationModel& combination);
    void updateHeroActiveSkill(); // tells UPDATE_COUNT_ACTIVE_SKILL while a hero is active
    void updatePassiveSkills() { dispatch(HeroSkillEvent::UPDATE_PASSIVE_SKILL); } // nothing calls it

    // Cancels the running skill, or fires this one where it is charged.
    void activateSkill(SkillKind skill);
    bool isSkillActivated() const { return _command && !_command->isForgotten(); }
    bool cancelCurrentActiveSkill(); // false where none runs
    void deactivateSkill();          // the level ends or begins anew
    void onHeroSkillCommandApply();  // called by a skill when the player has chosen its target

    // Buys a full charge. Where the coins don't reach, the coin shop opens first.
    void activateSkillInCredit(SkillKind skill, bool isFree = false);

private:
    ServerConnection::Callback whilePlaying(ServerConnection::Callback callback) const;
    const HeroDataVO* activeHero() const;
    MePlayerModel& player() const;
    int getCountOfPassiveSkillHero(const char* name) const;
    void trackOpened(const HeroDataVO& hero) const;
    void checkLevelHeroesAchievement(const HeroDataVO& hero);
    void heroLeveledUp(int heroID, int oldLevel);

    void follow(std::shared_ptr<ISkillCommand> command);
    int chargeSkill(SkillKind skill, int matchedGems); // how many of them counted
    void skillComplete();
    HeroSkillUse currentUse() const { return {_activeHero, _activeSkill}; }
    void skillBought(const std::string& heroName, SkillKind skill, int charge);

    SystemManager& _systemManager;
    HeroesModel& _heroes;
    ResourcesModel& _resources;
    ShopController& _shop;
    TQSwapGamePlayController& _play;
    std::string _activeHero;
    SkillKind _activeSkill = HeroTypes::DESTROY_SKILL; // that was tried last
    std::map<SkillKind, int> _charges;                 // of the active hero, in this level
    std::map<SkillKind, int> _chargesAtStart;
    std::map<SkillKind, std::weak_ptr<char>> _orders; // of charges, as long as the shop keeps them
    int _extraBossDamage = 0;
    std::shared_ptr<ISkillCommand> _command; // the running one
    std::vector<Listener> _commandListeners;
    Listener _heroesListener, _combinationListener;
    Alive _alive;
};
