#include "shop/FirstPaidModel.h"

#include "core/Log.h"
#include "core/ObjectUtil.h"
#include "core/SystemManager.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace {

constexpr Event<Json> FIRST_PAY{"first_pay_change"};

// By the coins of the pack.
const std::map<int, const char*> PRODUCT_OF_COINS = {
    {50, "coins_pack_14"}, {135, "coins_pack_15"}, {275, "coins_pack_16"}, {575, "coins_pack_17"}};

}

FirstPaidModel::FirstPaidModel(SystemManager& systemManager)
    : _systemManager(systemManager),
      _shop(*systemManager.getController<ShopController>()) {
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("first_pay", FIRST_PAY);
    _listeners.push_back(server.on(FIRST_PAY, [this](const Json& section) { update(section); }));
    _listeners.push_back(_shop.cashShopModel().on(CashShopModel::PACKS_DATA_UPDATED,
                                                  [this] { dispatch(UPDATE_FIRST_PAID_DATA); }));
    _listeners.push_back(systemManager.on(SystemManager::TIMER_EVERY_SECOND, [this] { tick(); }));
}

void FirstPaidModel::update(const Json& section) {
    if (!section.is_object())
        return;
    const JsonReader offer(section, "first_pay");
    _isEnabled = offer.integer("enabled", 0) == 1;
    _firstPaidTime = offer.integer("time", -1);
    _firstPayItemID = offer.integer("real_pack_id", -1);
    if (!offer.ok())
        Log::error(LOG, offer.problem());
    if (section.contains("friends")) {
        _buyers.clear();
        for (const Json& buyer : section["friends"])
            _buyers.push_back(ObjectUtil::text(buyer, "user_id"));
    }
    dispatch(UPDATE_FIRST_PAID_DATA);
}

void FirstPaidModel::tick() {
    if (_firstPaidTime > 0 && isFirstPaidOfferAvailable())
        dispatch(UPDATE_ACTION_TIME, --_firstPaidTime);
}

bool FirstPaidModel::isFirstPaidOfferAvailable() const {
    const auto pack = paidItem();
    return _isEnabled && !_isAlreadyPayed && pack && !productOf(*pack).empty();
}

CashShopModel::Pack FirstPaidModel::paidItem() const {
    return _shop.cashShopModel().getCashItemVOById(_firstPayItemID);
}

std::string FirstPaidModel::productOf(const CashItemVO& pack) {
    const auto product = PRODUCT_OF_COINS.find(pack.buingCount);
    return product == PRODUCT_OF_COINS.end() ? "" : product->second;
}

void FirstPaidModel::purchaseItem() {
    if (!isFirstPaidOfferAvailable())
        return;
    _shop.buyForCash(productOf(*paidItem()), _alive.guard([this](bool isBought) {
        if (!isBought)
            return;
        _isAlreadyPayed = true;
        dispatch(PAYED_STATE_CHANGED);
    }));
}

std::vector<PlayerModel*> FirstPaidModel::getFriends() const {
    auto& players = *_systemManager.getController<PlayerController>();
    std::vector<PlayerModel*> friends = players.getUsersByIDs(_buyers);
    for (const auto& other : players.friendPlayerModelVec())
        if (std::ranges::find(friends, other.get()) == friends.end())
            friends.push_back(other.get());
    if (!friends.empty())
        std::ranges::rotate(friends, friends.begin() + static_cast<long>(_firstFriend % friends.size()));
    friends.resize(std::min<size_t>(friends.size(), FRIEND_ITEM_COUNT));
    return friends;
}

std::vector<PlayerModel*> FirstPaidModel::nextFriends() {
    ++_firstFriend;
    return getFriends();
}
