// The skills of the hero who plays a level: matched gems charge them, and the player fires them or buys a
// charge. `HeroesController` says who the hero is.
#pragma once

#include "heroes/HeroSkillEvent.h"
#include "heroes/HeroesController.h"
#include "heroes/ISkillCommand.h"
#include "shop/StuffItemVO.h"

class ShopController;
class TQSwapGamePlayController;

class SkillsController : public EventDispatcher {
public:
    using SkillKind = HeroTypes::SkillKind;

    static constexpr const char* LOG = HeroesController::LOG;

    // The heroes, the shop and the board's controller must be registered before.
    explicit SkillsController(SystemManager& systemManager);

    // A level begins with the charges that were told last, and the answer to its start corrects them.
    void beginLevel();
    void parseCurrentHeroActiveSkillsValues(const Json& answer);
    void endLevel();
    void playerCame(); // in the middle of a level, which goes on with the new player's charges
    // The charges by the skills' ids, for the server. It keeps what it has of one that is being bought, and
    // of one that is unknown here.
    std::map<int, int> getCurrentHeroActiveSkillsValues() const;

    int hero() const { return HeroTypes::getId(_heroes.getActivatedHero()); }
    // Price and full charge; none without a hero.
    const HeroSkillVO* currentHeroActoveSkillsData(SkillKind skill) const;
    // None where the server said nothing of the charges.
    std::optional<int> heroesActiveSkillsCount(std::string_view heroName, SkillKind skill) const;
    std::optional<int> currentHeroActiveSkillsCount(SkillKind skill) const;
    void setCurrentHeroActiveSkillsCount(SkillKind skill, int count);
    void fill(SkillKind skill); // a lesson makes a present of it

    bool isSkillAvaliable(SkillKind skill) const; // the hero has come far enough for it
    bool cantUseSkill(SkillKind skill) const;     // it is not fully charged
    void chargeCurrentHeroSkill(const GemCombinationModel& combination);
    void updateHeroActiveSkill(); // sends UPDATE_COUNT_ACTIVE_SKILL while a hero is active

    void activateSkill(SkillKind skill); // or cancels the one in use
    bool isSkillActivated() const { return _use && !_use->command->isForgotten(); }
    bool isAimed(SkillKind skill) const; // it waits for its target
    bool cancelCurrentActiveSkill();     // false where none is in use
    void deactivateSkill();              // the level ends or begins anew

    StuffItem chargeItem(SkillKind skill) const; // in the shop, for the active hero
    // Buys a full charge. Where the coins don't reach, the coin shop opens first.
    void activateSkillInCredit(SkillKind skill, bool isFree = false);

private:
    // From the moment in which the player takes a skill in hand until it has acted or is put back.
    struct Use {
        HeroSkillUse skill;
        std::shared_ptr<ISkillCommand> command;
        Listener listener;
        bool isAimed;
    };

    int addCharge(SkillKind skill, int matchedGems); // how many of them counted
    void heard(ISkillCommand::News news);
    void onHeroSkillCommandApply();
    void spendCharge(SkillKind skill);
    void bought(int skillID, int charge);

    SystemManager& _systemManager;
    HeroesController& _heroes;
    SkillCharges& _charges;
    TQSwapGamePlayController& _play;
    std::optional<Use> _use;
    std::map<int, std::weak_ptr<char>> _orders; // of charges by the skills' ids, as long as the shop has them
    Listener _combinationListener;
    Alive _alive;
};
