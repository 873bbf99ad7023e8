// The skills of the hero who plays a level: matched gems charge them, and the player fires them or buys a
// charge. `HeroesController` says who the hero is.
#pragma once

#include "heroes/HeroSkillEvent.h"
#include "heroes/HeroesController.h"
#include "heroes/ISkillCommand.h"

class ShopController;
class TQSwapGamePlayController;

// What the player can do with a skill.
enum class SkillState {
    NOT_LEARNT, // the hero must reach a higher level
    CHARGING,
    READY,
    AIMED, // it waits for its target
    ACTING,
};

class SkillsController : public EventDispatcher {
public:
    using SkillKind = HeroTypes::SkillKind;

    static constexpr const char* LOG = "SkillsController";

    // The heroes, the shop and the board's controller must be registered before.
    explicit SkillsController(SystemManager& systemManager);

    // A level begins with the charges that were told last, and the answer to its start corrects them.
    void beginLevel();
    void levelStarted(const Json& answer);
    void endLevel();
    void playerCame(); // in the middle of a level, which goes on with the new player's charges
    // By the skills' ids, for the server. A charge that is being bought is left to the purchase.
    std::map<int, int> chargesToKeep() const;

    int hero() const { return HeroTypes::getId(_heroes.getActivatedHero()); }
    SkillState stateOf(SkillKind skill) const;
    bool isReady(SkillKind skill) const { return stateOf(skill) == SkillState::READY; }
    const HeroSkillVO* dataOf(SkillKind skill) const; // price and full charge; none without a hero
    std::optional<int> charge(SkillKind skill) const; // none where the server said nothing of it
    void setCharge(SkillKind skill, int count);
    void fill(SkillKind skill); // a lesson makes a present of it
    void chargeWith(const GemCombinationModel& combination);
    void tellCharges(); // sends UPDATE_COUNT_ACTIVE_SKILL while a hero is active

    void fire(SkillKind skill); // where it is ready
    bool isInUse() const { return _use && !_use->command->isForgotten(); }
    bool cancelUse(); // false where none is in use
    void forgetUse(); // the level ends or begins anew

    // Buys a full charge. Where the coins don't reach, the coin shop opens first.
    void buyCharge(SkillKind skill, bool isFree = false);

private:
    // From the moment in which the player takes a skill in hand until it has acted or is put back.
    struct Use {
        HeroSkillUse skill;
        std::shared_ptr<ISkillCommand> command;
        Listener listener;
        bool isAimed;
    };

    bool isLearnt(SkillKind skill) const;
    int addCharge(SkillKind skill, int matchedGems); // how many of them counted
    void heard(ISkillCommand::News news);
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
