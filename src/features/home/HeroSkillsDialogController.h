// Helps a hero to the next level: what it costs, what the player lacks, and what that is worth in coins.
// The skills' dialog and that of missing resources share it.
#pragma once

#include "platform/basics/Event.h"
#include "shop/Offer.h"

class HeroesController;
class ResourcesModel;
struct HeroDataVO;

class HeroSkillsDialogController : public EventDispatcher {
public:
    static constexpr const char* LOG = "HeroSkillsDialogController";
    // Nothing has come of the wish for a new level, but the numbers may be others.
    static constexpr Event<> UPDATE_STATS{"updateStats"};
    static constexpr Event<> LEVEL_UP_HERO{"levelUpHero"};

    // Of one resource for the next level.
    struct Need {
        int id = 0, required = 0, owned = 0;
        int missing() const { return owned < required ? required - owned : 0; }
    };

    // The heroes, the resources and the shop must be registered before.
    explicit HeroSkillsDialogController(SystemManager& systemManager);

    void setHero(int id) { _heroID = id; }
    int heroID() const { return _heroID; }
    const HeroDataVO* hero() const; // none before the heroes are known
    bool isAtLastLevel() const;
    // A skill that opens at this level of the hero.
    bool isSkillLockedForHeroLevel(int level) const;

    Need heroResource() const;  // the hero's own
    Need viralResource() const; // that friends send
    bool hasEnough() const { return heroResource().missing() == 0 && viralResource().missing() == 0; }
    bool isOpen() const; // the player has come far enough for this hero

    Offer::Goods missing() const; // nothing where the shop can't sell it all
    // Buys what is missing, and then the hero learns. Without coins enough the coin shop opens, and
    // `cancelled` is called when it was closed in vain.
    void buySkillUp(Offer& offer, std::function<void()> cancelled);
    void levelUpHero();
    // The server has not answered yet, though a dialog may have been closed and opened again meanwhile.
    bool isBuying() const { return _isBuying; }
    bool isLevelingUp() const { return _isLevelingUp; }

private:
    Need need(int resource, int required) const;
    void bought(int heroID, const ServerAnswer& answer);
    void checkUpHero(int heroID);
    void levelAnswered(int heroID, bool isReached);

    SystemManager& _systemManager;
    HeroesController& _heroes;
    ResourcesModel& _resources;
    ShopController& _shop;
    int _heroID = 0;
    bool _isBuying = false, _isLevelingUp = false;
    bool _isSkillUpPaid = false; // resources were bought since the last level-up
    Listener _playerListener;
    Alive _alive; // for one player
};
