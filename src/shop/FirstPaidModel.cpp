/*
 * Holds the state of the first purchase offer and the row of buyers shown with it. The server's
 * section arrives in update(), which stores the pack's id, the end time and the buyers; the pack
 * itself is looked up in the shop whenever it is needed, so either may arrive first. tick()
 * announces the countdown each second, purchaseItem() starts the order, and orderPaid() closes the
 * offer once the shop reports a paid one. A change of player clears the state through forget().
 */
#include "shop/FirstPaidModel.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "server/Timestamp.h"
#include "services/StoreProducts.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

#include <algorithm>

static constexpr Event<Json> FIRST_PAY{"first_pay_change"};
static constexpr const char* PURCHASE_LOG = "FirstPaidController";

// A list that the section leaves out stays as it was.
static void readBuyers(const Json& section, const char* key, std::vector<std::string>& ids) {
    if (!section.contains(key))
        return;
    // A list that is present replaces the old one, even when it is empty.
    ids.clear();
    for (const Json& buyer : section[key])
        ids.push_back(ObjectUtil::text(buyer, "user_id"));
}

FirstPaidModel::FirstPaidModel(SystemManager& systemManager)
    : _players(*systemManager.getController<PlayerController>()),
      _shop(*systemManager.getController<ShopController>()) {
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("first_pay", FIRST_PAY);
    _listeners.push_back(server.on(FIRST_PAY, [this](const Json& section) { update(section); }));
    // Nothing is stored here: the offer may have become available, or changed its price, merely
    // because the packs did.
    _listeners.push_back(_shop.cashShopModel().on(CashShopModel::PACKS_DATA_UPDATED,
                                                  [this] { dispatch(UPDATE_FIRST_PAID_DATA); }));
    _listeners.push_back(_shop.on(ShopController::ORDER_PAID,
                                  [this](const StoreOrder& order) { orderPaid(order.productId); }));
    // Friends of whom none has played yet are loaded, but never sorted.
    for (const Event<> event :
         {PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE, PlayerController::CREATE_SHORTED_FRIENDS_LIST})
        _listeners.push_back(_players.on(event, [this] { chooseFriends(); }));
    _listeners.push_back(_players.on(PlayerController::PLAYER_CHANGED, [this] { forget(); }));
    _listeners.push_back(systemManager.on(SystemManager::TIMER_EVERY_SECOND, [this] { tick(); }));
}

// Another player has other offers.
void FirstPaidModel::forget() {
    // Clearing _isEnabled is enough to close the offer; the pack's id and the end time stay until
    // the next section.
    _isEnabled = _isAlreadyPayed = false;
    _friendIDs = _notFriendIDs = {};
    _friends.clear();
}

void FirstPaidModel::update(const Json& section) {
    if (!section.is_object())
        return;
    const auto number = [&](const char* key) {
        // -1 marks a missing number, both for the time and for the pack's id.
        return section.contains(key) ? ObjectUtil::integer(section, key) : -1;
    };
    // A JSON true equals neither the number 1 nor the string "1", so the text is compared as well.
    _isEnabled =
        ObjectUtil::valueOf(section, "enabled") == true || ObjectUtil::text(section, "enabled") == "1";
    const int seconds = number("time");
    // Kept as a point in time, so that nothing has to be counted down: at server time 1000, 60
    // seconds give 1060. A missing time stays -1, which means no end.
    _endsAt = seconds == -1 ? -1 : Timestamp::time() + seconds;
    _wasCounting = seconds > 0;
    _firstPayItemID = number("real_pack_id");
    readBuyers(section, "friends", _friendIDs);
    readBuyers(section, "random", _notFriendIDs);
    Log::log(LOG, this, "time:", seconds, "pack:", _firstPayItemID,
             paidItem() ? paidItem()->toString() : "null");
    // The row is chosen before the events, since their listeners may read it at once.
    chooseFriends();
    dispatch(UPDATE_FIRST_PAID_ID);
    dispatch(UPDATE_FIRST_PAID_DATA);
}

// Where strangers have bought too, a few more friends fill the row. Where nobody has, all friends stand
// there.
void FirstPaidModel::chooseFriends() {
    const auto append = [this](const PlayerController::Friends& friends, size_t most) {
        // The row borrows the players and doesn't own them, which is why forget() empties it.
        for (size_t index = 0; index < std::min(most, friends.size()); ++index)
            _friends.push_back(friends[index].get());
    };
    _friends = _players.getUsersByIDs(_friendIDs);
    // With no buyers known at all, all friends are taken. With strangers among the buyers and at
    // most 3 friends, up to 3 sorted friends are added: 2 friends can become 5. With friends as
    // the only buyers, they stand alone.
    if (_friendIDs.empty() && _notFriendIDs.empty())
        append(_players.friendPlayerModelVec(), SIZE_MAX);
    else if (_friends.size() <= FRIEND_ITEM_COUNT && !_notFriendIDs.empty())
        append(_players.sortedFriendsPlayerModelVec(), FRIEND_ITEM_COUNT);
}

int FirstPaidModel::firstPaidTime() const {
    return _endsAt == -1 ? -1 : Timestamp::secondsUntil(_endsAt);
}

void FirstPaidModel::tick() {
    const int left = firstPaidTime();
    // The exchange comes first so that it runs on each tick. It lets the final 0 through once: 2,
    // 1 and 0 are announced, then nothing more. An offer without an end, at -1, never counts.
    const bool hasMoved = std::exchange(_wasCounting, left > 0) || left > 0;
    if (hasMoved && isFirstPaidOfferAvailable())
        dispatch(UPDATE_ACTION_TIME, left);
}

bool FirstPaidModel::isFirstPaidOfferAvailable() const {
    const auto pack = paidItem();
    // The pack must have arrived, and the store must have an offer product for its number of
    // coins.
    return _isEnabled && !_isAlreadyPayed && pack && !StoreProducts::offerOf(pack->buingCount).empty();
}

CashShopModel::Pack FirstPaidModel::paidItem() const {
    return _shop.cashShopModel().getCashItemVOById(_firstPayItemID);
}

void FirstPaidModel::purchaseItem() {
    if (!isFirstPaidOfferAvailable())
        return;
    // The check above guarantees that paidItem() is not null here.
    const std::string product = StoreProducts::offerOf(paidItem()->buingCount);
    Log::log(PURCHASE_LOG, this, "FirstPaidControlleronBuyButtonClick --> cashID =", product);
    // The answer is only logged, and the callback holds no pointer to the model. The paid state
    // comes from ORDER_PAID instead.
    _shop.buyCoinsForCash(product, [](bool isBought) {
        Log::log(PURCHASE_LOG, TypeKey::of<FirstPaidModel>(),
                 isBought ? "FirstPaidController.shopController_purchaseForRealCashSuccessHandler"
                          : "FirstPaidController.shopController_purchaseForRealCashCancelHandler");
    });
}

void FirstPaidModel::orderPaid(const std::string& productId) {
    const StoreProducts::Product* product = StoreProducts::find(productId);
    // Any product of the offer kind counts, whichever pack is offered now. The exchange lets only
    // the first order dispatch the event.
    if (product && product->kind == StoreProducts::Kind::OFFER && !std::exchange(_isAlreadyPayed, true))
        dispatch(PAYED_STATE_CHANGED);
}

std::vector<PlayerModel*> FirstPaidModel::getFriends() const {
    return {_friends.begin(),
            _friends.begin() + std::min<ptrdiff_t>(std::ssize(_friends), FRIEND_ITEM_COUNT)};
}

std::vector<PlayerModel*> FirstPaidModel::nextFriends() {
    // The first moves to the end: A B C D becomes B C D A, and B C D are shown. An empty row has
    // no second place to rotate to.
    if (!_friends.empty())
        std::ranges::rotate(_friends, _friends.begin() + 1);
    return getFriends();
}
