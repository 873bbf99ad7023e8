// The packs that the store sells for money, as the game server lists them.
#pragma once

#include "platform/basics/Event.h"
#include "shop/CashItemVO.h"

#include <functional>

class ServerConnection;

class CashShopModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "cashshopmodel";
    static constexpr Event<> PACKS_DATA_UPDATED{"packs_data_updated"};
    static constexpr int STEP_TYPE = 3, TIME_TYPE = 4; // hidden packs with more moves, or more time

    using Pack = std::shared_ptr<CashItemVO>;
    using Packs = std::vector<Pack>;

    explicit CashShopModel(ServerConnection& server);

    const Packs& allCashItemVOVec() const { return _all; } // in the server's order
    Packs visibleCashItemVOVec() const;
    Packs shortedVisibleCashItemVOVec() const; // the cheapest first

    // Each is none where the server has not sent it.
    Pack getCashItemVOById(int id) const;
    Pack getCashItemVOByParamName(std::string_view tag) const;
    Pack addStepCashItemVO() const { return _addStep; }
    Pack addTimeCashItemVO() const { return _addTime; }

    void setUserCurrency(const std::string& currency, double rate);

    // What comes with a product of the store beside its coins.
    std::vector<BonusCashItemVO> getRealPackBunusByPack(const std::string& productId) const;

private:
    void update(const Json& records);
    void updateBonuses(const Json& table);
    Pack find(const std::function<bool(const CashItemVO&)>& isWanted) const;

    Packs _all;
    Pack _addStep, _addTime;
    std::map<std::string, std::vector<BonusCashItemVO>> _bonuses;
    std::vector<Listener> _listeners;
};
