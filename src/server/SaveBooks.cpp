#include "server/SaveBooks.h"

#include "core/config/AppConfig.h"
#include "core/utils/ObjectUtil.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"
#include "server/SaveChange.h"
#include "server/SaveSections.h"

#include <nlohmann/json.hpp>

using namespace saveSections;
using ObjectUtil::valueOf;

namespace {

// In the guest's save: what is on its way to an account, and what that account's server has not confirmed.
constexpr const char *PARCEL = "parcel", *ARRIVED = "arrived_parcels";

// Each time when an account takes all along, that is noted among the guest's orders. Their server keeps
// these, so a phone that was put back from a backup knows it as well.
constexpr const char* TAKEN_BY = "taken-by-";
std::string takenBy(const PlayerID& player) {
    return TAKEN_BY + player.network + "-" + md5(player.socialID);
}

int64_t timesTaken(const Json& guest, std::string_view by = TAKEN_BY) {
    return std::ranges::count_if(valueOf(guest, STORE_ORDERS), [=](const Json& order) {
        return ObjectUtil::toText(order).starts_with(by);
    });
}

PlayerID ownerOf(const Json& parcel) {
    return {ObjectUtil::text(parcel, "network"), ObjectUtil::text(parcel, "social_id")};
}

// Presents that the guest has had are no news to the account, so they come along.
void addParcel(SaveEditor& guest, SaveBook& account, const std::string& once, Json belongings) {
    saveChange::postpone(belongings, account.time() - guest.now());
    guest.sections()[PARCEL] = {{"network", account.player().network},
                                {"social_id", account.player().socialID},
                                {"once", once},
                                {"change", std::move(belongings)},
                                {"had", valueOf(guest.sections(), STORE_ORDERS)}};
}

}

SaveBooks::SaveBooks(std::string salt)
    : _files(Machine::current().storage, Machine::current().clock, std::move(salt)),
      _shopItems(std::make_unique<Json>(Json::array())) {}

void SaveBooks::setShopItems(const Json& records) {
    auto keyOf = [](const Json& item) {
        return std::pair(ObjectUtil::text(item, "type"), ObjectUtil::integer(item, "id"));
    };
    Json items = records;
    for (const Json& known : *_shopItems)
        if (std::ranges::find(records, keyOf(known), keyOf) == records.end())
            items.push_back(known);
    *_shopItems = std::move(items);
}

SaveBook& SaveBooks::of(const PlayerID& player) {
    std::unique_ptr<SaveBook>& book = _books[player];
    if (!book)
        book = std::make_unique<SaveBook>(_files, player, *_shopItems);
    return *book;
}

void SaveBooks::open(const PlayerID& player) {
    current().holdBack("");
    _current = &of(player);
    deliverParcel();
}

// ---- From the guest to an account

bool SaveBooks::isParcelOnItsWay() {
    return valueOf(_files.loadSave(SaveBook::GUEST), PARCEL).is_object();
}

bool SaveBooks::give(const std::string& once, const SaveBook::Edit& edit, const PlayerID& player) {
    SaveBook &book = of(player), &account = current();
    const bool hasMoved = book.isGuest() && !account.isGuest() && !isParcelOnItsWay() &&
                          timesTaken(book.save(), takenBy(account.player())) > 0;
    if (!hasMoved)
        return book.give(once, edit);
    const auto pack = [&](SaveEditor& guest) {
        const Json before = guest.sections();
        edit(guest);
        const Json change = saveChange::between(before, guest.sections());
        guest.sections() = before;
        addParcel(guest, account, once, change);
    };
    if (!book.give(once, pack))
        return false;
    deliverParcel();
    return true;
}

bool SaveBooks::isConfirmed(const std::string& once, const PlayerID& player) {
    SaveBook& account = current();
    const bool isHereToo = account.hasGot(once); // it may have come along
    return !isParcelOnItsWay() && (isHereToo ? account : of(player)).isConfirmed(once);
}

void SaveBooks::bringGuestsBelongings() {
    SaveBook& account = current();
    const Json& save = account.save();
    const bool hasWon =
        ObjectUtil::integer(valueOf(save, PROFILE), "level") > 1 || !valueOf(save, USER_LEVELS).empty();
    Json guests = _files.loadSave(SaveBook::GUEST);
    // Each time has its number, so that a phone which was put back from a backup brings nothing twice.
    const int64_t times = timesTaken(guests);
    const std::string number = times > 0 ? "-" + std::to_string(times + 1) : "";
    const std::string once = "guest-" + Machine::current().phone.facts.deviceId + number;
    if (account.isGuest() || hasWon || account.hasGot(once) || isParcelOnItsWay() ||
        saveChange::takeBelongings(guests).empty())
        return;
    guest().give(takenBy(account.player()) + number, [&](SaveEditor& guest) {
        Json belongings = saveChange::takeBelongings(guest.sections());
        addParcel(guest, account, once, std::move(belongings));
    });
    deliverParcel();
}

// The game may be killed when the guest has given all away, and the account has not got it yet.
void SaveBooks::deliverParcel() {
    if (!isParcelOnItsWay())
        return;
    const Json parcel = _files.loadSave(SaveBook::GUEST).at(PARCEL);
    const auto unpack = [&](SaveEditor& save) {
        Json change = parcel["change"];
        change[STORE_ORDERS] = valueOf(parcel, "had");
        saveChange::apply({{"time", save.now()}, {"change", std::move(change)}}, save.sections(),
                          AppConfig::lifeRecover());
    };
    if (!of(ownerOf(parcel)).give(ObjectUtil::text(parcel, "once"), unpack))
        return;
    Json guest = _files.loadSave(SaveBook::GUEST);
    guest.erase(PARCEL);
    Json arrived = Json::array({parcel});
    arrived[0]["time"] = this->guest().time();
    arrived[0].erase("change");
    arrived[0].erase("had");
    std::ranges::copy_if(valueOf(guest, ARRIVED), std::back_inserter(arrived),
                         [this](const Json& earlier) { return isUntold(earlier); });
    guest[ARRIVED] = std::move(arrived);
    _files.store(SaveBook::GUEST, std::move(guest), true);
}

bool SaveBooks::isMoving() {
    constexpr int64_t DAY = 86400;
    const Json arrived = valueOf(_files.loadSave(SaveBook::GUEST), ARRIVED);
    return isParcelOnItsWay() || std::ranges::any_of(arrived, [&](const Json& parcel) {
               const int64_t since = JsonReader(parcel, PARCEL).longInteger("time", int64_t{0});
               return isUntold(parcel) && guest().time() < since + DAY;
           });
}

bool SaveBooks::isUntold(const Json& parcel) {
    SaveBook& account = of(ownerOf(parcel));
    const std::string once = ObjectUtil::text(parcel, "once");
    return account.hasGot(once) && !account.isConfirmed(once);
}
