// The packs that the store sells for money, as the game server lists them, and the boxes in which they
// are ordered.
#pragma once

#include "platform/basics/Event.h"
#include "shop/CashItemVO.h"

#include <functional>

class Social;
class SystemManager;

class CashShopModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "cashshopmodel";
    static constexpr Event<> PACKS_DATA_UPDATED{"packs_data_updated"},
        BONUS_PACKS_UPDATED{"bonus_packs_updated"};
    // An order box has opened; it has answered, with a success or a failure.
    static constexpr Event<> PURCHASE_BEGIN{"purchaseBegin"},
        PURCHASE_COMPLETE_CLIENT{"purchaseCompleteClient"}, PURCHASE_COMPLETE_FULL{"purchaseCompleteFull"};
    // Ends the wait for the store. Nothing sends it yet, because a failure comes as the order box's answer.
    static constexpr Event<> PURCHASE_ERROR{"purchaseError"};

    using Pack = std::shared_ptr<CashItemVO>;
    using Packs = std::vector<Pack>;

    explicit CashShopModel(SystemManager& systemManager);

    const Packs& allCashItemVOVec() const { return _all; } // in the server's order
    Packs visibleCashItemVOVec() const;
    Packs shortedVisibleCashItemVOVec() const; // the cheapest first
    Packs bonusCashItemVOVec() const;
    bool isHasBonus() const { return _hasBonus; } // some pack has had one in this run
    const std::string& currencyType() const { return _currencyType; }

    // Each is none where the server has not sent it.
    Pack getCashItemVOById(int id) const;
    Pack getCashItemVOByParamName(std::string_view tag) const;
    Pack addStepCashItemVO() const { return _addStep; }
    int stepType() const { return _stepType; }
    Pack addTimeCashItemVO() const { return _addTime; }

    // The types of the hidden packs with more moves and with more time.
    void setStepAndTimeType(int step, int time) {
        _stepType = step;
        _timeType = time;
    }

    // What comes with a product of the store beside its coins.
    std::vector<BonusCashItemVO> getRealPackBunusByPack(const std::string& productId) const;

    using OrderAnswered = std::function<void(const Json& answer)>;
    void buyInOrderBox(const std::string& productId, const std::string& placeName, OrderAnswered answered);
    // For any other order box: tells that it opens, and later that it has answered.
    OrderAnswered beginOrder(OrderAnswered answered);
    static bool isResponseSuccess(const Json& answer);

private:
    Social& social() const;
    void update(const Json& records);
    void updateBonuses(const Json& table);
    Pack find(const std::function<bool(const CashItemVO&)>& isWanted) const;

    SystemManager& _systemManager;
    Packs _all;
    int _stepType = 3, _timeType = 4;
    bool _hasBonus = false;
    std::string _currencyType;
    Pack _addStep, _addTime;
    std::map<std::string, std::vector<BonusCashItemVO>> _bonuses;
    std::vector<Listener> _listeners;
    Alive _alive;
};
