/*
 * Keeps the shop's table as four lists, one for each kind, and asks the game server to sell. A
 * table goes through update(): it is checked as a whole, sorted into new lists, put in place list
 * by list, passed on to the save, and then told with CHANGE. Lookups hand out shared items, so
 * whoever holds one may keep an item that a later table has replaced. That is why priceOf() looks
 * each one up anew by id and type.
 */
#include "shop/StuffShopModel.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "player/HeroIDs.h"
#include "published/PublishedFile.h"
#include "server/GameServerManager.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace {

constexpr Event<Json> TABLE{"shop_items_change"};

// The first of several items with the same id wins. Each caller searches the list of one kind, so
// ids need to differ only within it.
StuffItem find(const StuffShopModel::Items& items, int id) {
    const auto found = std::ranges::find(items, id, &StuffItemVO::id);
    return found == items.end() ? nullptr : *found;
}

StuffItem find(const StuffShopModel::Items& items, std::string_view name) {
    const auto found = std::ranges::find(items, name, &StuffItemVO::name);
    return found == items.end() ? nullptr : *found;
}

}

StuffShopModel::StuffShopModel(SystemManager& systemManager)
    : _systemManager(systemManager),
      _server(*systemManager.getController<ServerConnection>()) {
    _server.registerServiceEvent("shop_items", TABLE);
    _tableListener = _server.on(TABLE, [this](const Json& records) { update(records); });
}

void StuffShopModel::update(const Json& records) {
    if (!records.is_array())
        return;
    // Checked before anything is built, so a refused table leaves the lists, the flags and the
    // save as they were.
    if (const std::string problem = findPriceProblem(records); !problem.empty())
        return Log::error(LOG, this, "the new goods are refused:", problem);
    Items boosters, services, resources, skills;
    for (const Json& record : records) {
        auto item = std::make_shared<const StuffItemVO>(record);
        // Once set it stays set, whatever later tables bring. A hidden item or one of an unknown
        // type counts too, as this comes before the sorting.
        _isSaleEnabled = _isSaleEnabled || item->oldPrice > 0;
        // Skills are kept even when hidden, the other kinds only when visible. An item of another
        // type goes into no list.
        if (item->type == StuffItemVO::TYPE_SKILLS)
            skills.push_back(std::move(item));
        else if (item->isVisible && item->isBooster())
            boosters.push_back(std::move(item));
        else if (item->isVisible && item->isService())
            services.push_back(std::move(item));
        else if (item->isVisible && item->isResource())
            resources.push_back(std::move(item));
    }
    // The lists must be in place before tellSave(), which looks up what is shown now.
    replace(_services, std::move(services), EVENT_CHANGE_SERVICE_LIST);
    replace(_boosters, std::move(boosters), EVENT_CHANGE_BOOSTER_LIST);
    replace(_resources, std::move(resources), EVENT_CHANGE_RESOURCE_LIST);
    replace(_skills, std::move(skills), EVENT_CHANGE_SKILL_LIST);
    tellSave(records);
    // Set before CHANGE, so its listeners find the table loaded, while those of the first list
    // events don't yet.
    _isLoaded = true;
    dispatch(CHANGE);
}

// Offline the save sells, for the price that is shown. Hidden items are there as prizes.
void StuffShopModel::tellSave(const Json& records) {
    Json items = Json::array();
    for (const Json& record : records) {
        const StuffItemVO item(record);
        // A hidden record is left out while a visible item with its id and type is still shown. If
        // the only booster in the records, id 3, is hidden, the old boosters stay, and with them a
        // visible 3.
        const StuffItem shown = getStuffItemVOByIDFromArrayByType(item.id, item.type);
        if (item.isVisible || !shown || !shown->isVisible)
            items.push_back(record);
    }
    _server.gameServerManager().setShopItems(items);
}

void StuffShopModel::replace(Items& list, Items items, const Event<>& event) {
    if (items.empty())
        return;
    list = std::move(items);
    dispatch(event);
}

StuffItem StuffShopModel::getBoosterStuffItemVOByID(int id) const {
    return find(_boosters, id);
}

StuffItem StuffShopModel::getStuffItemVOByNameFromServiceArray(std::string_view name) const {
    return find(_services, name);
}

StuffItem StuffShopModel::getStuffByNameFromSkillList(std::string_view name) const {
    return find(_skills, name);
}

StuffItem StuffShopModel::getViralResourceStuffItemVO() const {
    return find(_resources, HeroTypes::VIRAL_RESOURCE_ID);
}

StuffItem StuffShopModel::getStuffItemVOByIDFromArrayByType(int id, std::string_view type) const {
    static const Items NONE;
    return find(type == StuffItemVO::TYPE_BOOSTER    ? _boosters
                : type == StuffItemVO::TYPE_SERVICE  ? _services
                : type == StuffItemVO::TYPE_RESOURCE ? _resources
                : type == StuffItemVO::TYPE_SKILLS   ? _skills
                                                     : NONE,
                id);
}

// ---- Buying

int64_t StuffShopModel::priceOf(const std::vector<Wanted>& items) const {
    int64_t price = 0;
    for (const auto& [item, count] : items) {
        const StuffItem known = getStuffItemVOByIDFromArrayByType(item->id, item->type);
        const StuffItemVO& latest = known ? *known : *item;
        // Several entries cost the full price, with a count below 1 taken as 1, as buyMultiple()
        // sends it: at a price of 50, counts 2 and 0 make 100 + 50 = 150. A single entry takes
        // priceNow() and its count as it is, so 0 costs nothing.
        price += items.size() == 1 ? int64_t{latest.priceNow()} * count
                                   : int64_t{latest.price} * std::max(1, count);
    }
    return price;
}

void StuffShopModel::buy(const StuffItemVO& item, int count, PurchasePlace place, Done done,
                         const std::string& level) {
    Log::log(LOG, this, "StuffShopModel.buy item.type:", item.type, "id:", item.id, "count:", count,
             "level:", level);
    _server.apiRequest("shop/buy",
                       {{"type", item.type},
                        {"id", item.id},
                        {"in_level", static_cast<int>(place)},
                        {"count", count},
                        {"level", level}},
                       std::move(done));
}

void StuffShopModel::buyMultiple(const std::vector<Wanted>& items, PurchasePlace place, Done done,
                                 const std::string& level) {
    Json list = Json::array();
    for (const Wanted& wanted : items)
        list.push_back(
            {{"type", wanted.item->type}, {"count", std::max(1, wanted.count)}, {"id", wanted.item->id}});
    _server.apiRequest("shop/buymultiple",
                       {{"in_level", static_cast<int>(place)}, {"items", toText(list)}, {"level", level}},
                       std::move(done));
}
