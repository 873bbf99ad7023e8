/*
 * Answers separate questions about the shop's table and the server's packs, and passes a few
 * orders on to the page, the table and the server connection. The lookups give null where nothing
 * fits, so callers must check. StarterPackRecord is the one type with state, and it reads the
 * packs once, when it is made.
 */
#include "attic/shop/ShopQuestions.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/MathUtil.h"
#include "core/utils/ObjectUtil.h"
#include "features/shop/VipTopMenuControllerJS.h"
#include "platform/machine/Machine.h"
#include "resource/ResourceManager.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

#include <algorithm>

static StuffItem findItem(const StuffShopModel::Items& items, std::string_view name) {
    // The name is read through each pointer, so the list must hold no null ones. The first match
    // wins.
    const auto found = std::ranges::find(items, name, &StuffItemVO::name);
    return found == items.end() ? nullptr : *found;
}

StuffItem getRandomBoosterItemVO(const StuffShopModel& table) {
    const auto& boosters = table.boosterStuffItemVOArray();
    if (boosters.size() < 2)
        return boosters.empty() ? nullptr : boosters.front();
    // If both bounds can be drawn, three boosters give 1 to 4, halved to 0, 1, 1 and 2, so the
    // inner ones come up twice as often as the first and the last. A single booster is returned
    // earlier, as its range would be 1 to 0.
    const int halfSteps = MathUtil::random.between(1, 2 * (static_cast<int>(boosters.size()) - 1));
    return boosters[halfSteps / 2];
}

StuffItem getStuffItemVOByNameFromBoosterArray(const StuffShopModel& table, std::string_view name) {
    return findItem(table.boosterStuffItemVOArray(), name);
}

StuffItem getStuffByNameFromResourceList(const StuffShopModel& table, std::string_view name) {
    return findItem(table.resourceStuffItemVOArray(), name);
}

StuffItem getInfiniteLife120hStuffItemVO(const StuffShopModel& table) {
    return table.getStuffItemVOByNameFromServiceArray("infinite_life_120");
}

bool checkIsVip(const StuffItemVO& item) {
    return item.name == StuffShopModel::VIP_3_DAY_NAME || item.name == StuffShopModel::VIP_30_DAY_NAME;
}

void loadSharedItems(SystemManager& systemManager, StuffShopModel& table) {
    const Pack pack = systemManager.resourceManager()->getAssetManagerByPackName("mobile_shop");
    // The callback holds the table by reference, so the table must still exist when the loading
    // ends. A pack without "items" leaves it unchanged.
    pack->load([&table, pack] {
        if (const Json* items = pack->getObject("items"))
            for (const char* list : {"booster", "service"})
                table.update(ObjectUtil::valueOf(*items, list));
    });
}

void setEnabledVip(bool isEnabled) {
    const PageBridge& page = Machine::current().page;
    if (page.isAvailable() && !page.call("TovuHelper.setMenuButtonState", Json::array({"vip", isEnabled})))
        Log::error(VipTopMenuControllerJS::LOG, TypeKey::of<VipTopMenuControllerJS>(),
                   "VipTopMenuControllerJS.setEnabledVip value:", isEnabled);
}

// The loop doesn't stop at a match, so the last one-purchase pack counts. With none the record
// stays null and the getters give their defaults.
StarterPackRecord::StarterPackRecord(const CashShopModel& packs) {
    for (const auto& pack : packs.allCashItemVOVec())
        if (pack->isOnePurchase)
            _cashItem = pack;
}

void updatePaidData(SystemManager& systemManager, const Json& answer) {
    // The packs are only the sign of a whole answer. The offer's section alone is sent on.
    if (answer.contains("first_pay") && answer.contains("real_packs"))
        systemManager.getController<ServerConnection>()->dispatchSections(
            {{"first_pay", answer["first_pay"]}});
}
