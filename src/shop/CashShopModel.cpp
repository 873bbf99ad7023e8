/*
 * Keeps the store's packs and the bonuses of its products as the game server sends them, and
 * announces the start and the answer of each order box. Two server events feed it: update()
 * replaces the pack list and tells listeners, while updateBonuses() replaces the bonus table
 * silently. The queries filter or search the list and hand out shared pointers, so a pack that a
 * caller holds survives the next update.
 */
#include "shop/CashShopModel.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "server/GameServerManager.h"
#include "server/ServerConnection.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace {

constexpr Event<Json> PACKS{"real_packs_change"};

}

CashShopModel::CashShopModel(SystemManager& systemManager) : _systemManager(systemManager) {
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("real_packs", PACKS);
    _listeners.push_back(server.on(PACKS, [this](const Json& records) { update(records); }));
    _listeners.push_back(server.gameServerManager().on(GameServerManager::REAL_PACK_BONUS,
                                                       [this](const Json& table) { updateBonuses(table); }));
}

void CashShopModel::update(const Json& records) {
    // A null section changes nothing, and one that is neither array nor object is only logged;
    // both leave the earlier packs in place.
    if (records.is_null())
        return;
    if (!records.is_structured())
        return Log::error(LOG, this, "CashShopModel.updateRealPrices ERROR");
    _all.clear();
    for (const Json& record : records) {
        const auto pack = _all.emplace_back(std::make_shared<CashItemVO>(record));
        if (pack->isVisible)
            continue;
        // The first hidden pack of the step type is kept, also over later updates, whereas a later
        // one of the time type replaces the earlier. Both types must therefore be set before the
        // packs arrive.
        if (pack->type == _stepType && !_addStep)
            _addStep = pack;
        else if (pack->type == _timeType)
            _addTime = pack;
    }
    Log::log(LOG, this, "packs:", _all.size());
    // The last pack speaks for the whole list; an empty list leaves the earlier currency.
    if (!_all.empty())
        _currencyType = _all.back()->currencyType();
    // _hasBonus is never taken back here. Listeners for bonuses hear of the new list before those
    // for packs.
    if (!bonusCashItemVOVec().empty()) {
        _hasBonus = true;
        dispatch(BONUS_PACKS_UPDATED);
        Log::log(LOG, this, "isHasBonus:", _hasBonus);
    }
    dispatch(PACKS_DATA_UPDATED);
}

void CashShopModel::updateBonuses(const Json& table) {
    _bonuses.clear();
    // A product with an empty list gets no key, so it reads the same as an unknown one.
    for (auto& [product, entries] : table.items())
        for (const Json& entry : entries)
            _bonuses[product].emplace_back(entry);
}

CashShopModel::Packs CashShopModel::visibleCashItemVOVec() const {
    // Only the pointers are copied; erasing from the copy leaves _all as it is.
    Packs packs = _all;
    std::erase_if(packs, [](const Pack& pack) { return !pack->isVisible; });
    return packs;
}

CashShopModel::Packs CashShopModel::shortedVisibleCashItemVOVec() const {
    Packs packs = visibleCashItemVOVec();
    // Sorts by the price in the current currency. Packs of equal price keep the server's order,
    // because the sort is stable.
    std::ranges::stable_sort(packs, {}, [](const Pack& pack) { return pack->price(); });
    return packs;
}

CashShopModel::Packs CashShopModel::bonusCashItemVOVec() const {
    Packs packs = _all;
    std::erase_if(packs, [](const Pack& pack) { return !pack->isHasBonus(); });
    return packs;
}

CashShopModel::Pack CashShopModel::find(const std::function<bool(const CashItemVO&)>& isWanted) const {
    const auto found = std::ranges::find_if(_all, [&](const Pack& pack) { return isWanted(*pack); });
    return found == _all.end() ? nullptr : *found;
}

CashShopModel::Pack CashShopModel::getCashItemVOById(int id) const {
    return find([id](const CashItemVO& pack) { return pack.id == id; });
}

CashShopModel::Pack CashShopModel::getCashItemVOByParamName(std::string_view tag) const {
    return find([tag](const CashItemVO& pack) { return pack.hasTag(tag); });
}

std::vector<BonusCashItemVO> CashShopModel::getRealPackBunusByPack(const std::string& productId) const {
    const auto found = _bonuses.find(productId);
    return found == _bonuses.end() ? std::vector<BonusCashItemVO>() : found->second;
}

// ---- Order boxes

Social& CashShopModel::social() const {
    return _systemManager.getController<MobileController>()->mobile().social();
}

CashShopModel::OrderAnswered CashShopModel::beginOrder(OrderAnswered answered) {
    dispatch(PURCHASE_BEGIN);
    // The callback uses the model, hence the guard. Both events go out before the caller gets the
    // answer, so their listeners are done by then.
    return _alive.guard([this, answered = std::move(answered)](const Json& answer) {
        dispatch(PURCHASE_COMPLETE_CLIENT);
        dispatch(PURCHASE_COMPLETE_FULL);
        answered(answer);
    });
}

void CashShopModel::buyInOrderBox(const std::string& productId, const std::string& placeName,
                                  OrderAnswered answered) {
    // beginOrder() runs while the arguments are evaluated, so PURCHASE_BEGIN is out before the box
    // is asked to open.
    social().showOrderBox(productId, placeName, beginOrder(std::move(answered)));
}

bool CashShopModel::isResponseSuccess(const Json& answer) {
    // The mere presence of "error" means failure, even beside an id. An answer that is no object
    // contains no key and so fails too.
    return !answer.contains("error") && (answer.contains("orderID") || answer.contains("id"));
}
