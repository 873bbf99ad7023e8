#include "shop/StuffShopModel.h"

#include "core/Log.h"
#include "core/ObjectUtil.h"
#include "core/SystemManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "server/Timestamp.h"
#include "server/offline/MobileServerManager.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace {

constexpr Event<Json> TABLE{"shop_items_change"};

StuffItem find(const StuffShopModel::Items& items, int id) {
    const auto found = std::ranges::find(items, id, &StuffItemVO::id);
    return found == items.end() ? nullptr : *found;
}

StuffItem find(const StuffShopModel::Items& items, std::string_view name) {
    const auto found = std::ranges::find(items, name, &StuffItemVO::name);
    return found == items.end() ? nullptr : *found;
}

// How much a full charge of the skill is. Each hero has two skills, and their ids go on from hero to hero.
int fullCharge(const Json& save, int skill) {
    const std::string id = std::to_string(skill);
    const auto heroes = JsonReader(save, "heroes").list("heroes");
    const size_t hero = static_cast<size_t>(skill - 1) / 2;
    return skill < 1 || hero >= heroes.size()
               ? 0
               : heroes[hero].object("skills").object("active").object(id).integer("count", 0);
}

}

StuffShopModel::StuffShopModel(SystemManager& systemManager)
    : _systemManager(systemManager),
      _server(*systemManager.getController<ServerConnection>()) {
    _server.registerServiceEvent("shop_items", TABLE);
    _tableListener = _server.on(TABLE, [this](const Json& records) { update(records); });

    // Without the server the game sells from the save.
    auto& offline = *systemManager.getController<MobileServerManager>();
    offline.answerOffline("shop/buy", [this](const Json& parameters, Json& save) {
        const JsonReader request(parameters, "shop/buy");
        return sell(request.integer("id"), request.text("type"), request.integer("count", 1), save);
    });
    offline.answerOffline("shop/buymultiple", [this](const Json& parameters, Json& save) {
        const JsonReader request(parameters, "shop/buymultiple");
        Json after = save; // all or nothing
        for (const JsonReader& item : request.list("items"))
            if (Json answer = sell(item.integer("id"), item.text("type"), item.integer("count", 1), after);
                answer.contains("error"))
                return answer;
        save = std::move(after);
        return Json{{"data",
                     {{saveSections::PROFILE, save[saveSections::PROFILE]},
                      {"resources", save.value("resources", Json::object())}}}};
    });
}

void StuffShopModel::update(const Json& records) {
    if (!records.is_array())
        return;
    Items boosters, services, resources, skills;
    for (const Json& record : records) {
        auto item = std::make_shared<const StuffItemVO>(record);
        _isSaleEnabled = _isSaleEnabled || item->oldPrice > 0;
        if (item->type == StuffItemVO::TYPE_SKILLS)
            skills.push_back(std::move(item));
        else if (item->isVisible && item->isBooster())
            boosters.push_back(std::move(item));
        else if (item->isVisible && item->isService())
            services.push_back(std::move(item));
        else if (item->isVisible && item->isResource())
            resources.push_back(std::move(item));
    }
    replace(_services, std::move(services), EVENT_CHANGE_SERVICE_LIST);
    replace(_boosters, std::move(boosters), EVENT_CHANGE_BOOSTER_LIST);
    replace(_resources, std::move(resources), EVENT_CHANGE_RESOURCE_LIST);
    replace(_skills, std::move(skills), EVENT_CHANGE_SKILL_LIST);
    dispatch(CHANGE);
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
    return find(_resources, VIRAL_RESOURCE);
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

// Buying

void StuffShopModel::buy(const StuffItemVO& item, int count, PurchasePlace place, Done done) {
    Log::log(LOG, "buy", item.type, item.name, "count:", count);
    _server.apiRequest("shop/buy",
                       {{"type", item.type},
                        {"id", item.id},
                        {"in_level", static_cast<int>(place)},
                        {"count", count},
                        {"level", ""}},
                       std::move(done));
}

void StuffShopModel::buyMultiple(const std::vector<Wanted>& items, PurchasePlace place, Done done) {
    Json list = Json::array();
    for (const Wanted& wanted : items)
        list.push_back(
            {{"type", wanted.item->type}, {"count", std::max(1, wanted.count)}, {"id", wanted.item->id}});
    _server.apiRequest("shop/buymultiple",
                       {{"in_level", static_cast<int>(place)}, {"items", std::move(list)}, {"level", ""}},
                       std::move(done));
}

// From the save

Json StuffShopModel::sell(int id, const std::string& type, int count, Json& save) const {
    const StuffItem item = getStuffItemVOByIDFromArrayByType(id, type);
    if (!item || count < 0)
        return {{"error", "no such item"}};
    Json& profile = saveSections::object(save, saveSections::PROFILE);
    const int64_t coins = ObjectUtil::integer(profile, "coins"), price = int64_t{item->priceNow()} * count;
    if (coins < price)
        return {{"error", "not enough coins"}};
    if (!grant(*item, count, save))
        return {{"error", "nothing to sell"}};
    profile["coins"] = coins - price;
    if (type != StuffItemVO::TYPE_SKILLS)
        return {{"data", save}};
    return {{"data", {{"updated_color_skill", fullCharge(save, id)}, {saveSections::PROFILE, profile}}}};
}

// What is used at once, such as a booster or more moves, leaves no trace in the save.
bool StuffShopModel::grant(const StuffItemVO& item, int count, Json& save) const {
    using namespace saveSections;
    Json& profile = object(save, PROFILE);
    if (item.type == StuffItemVO::TYPE_SKILLS) {
        const int charge = fullCharge(save, item.id);
        object(save, "color_skills")[std::to_string(item.id)] = charge;
        return charge > 0;
    }
    if (item.isResource()) {
        Json& resources = object(save, "resources");
        const std::string id = std::to_string(item.id);
        resources[id] = ObjectUtil::integer(resources, id) + count;
    } else if (item.name == "add_life") {
        profile["life"] = profile["max_life"];
        setNextLife(save, 0);
    } else if (item.name == "infinite_life_30") {
        profile["infinite_life_expires"] = Timestamp::time() + item.durationSec;
    } else if (item.name == VIP_3_DAY_NAME || item.name == VIP_30_DAY_NAME) {
        profile["vip_type"] = item.vipType;
        profile["vip_expires"] = Timestamp::time() + item.durationSec;
    }
    return true;
}
