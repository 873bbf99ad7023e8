/*
 * Fills in and shows the parts for buying moves, logging in and asking for friends. The price on
 * the first button comes from the shop's packs, chosen by the player's group, while the other two
 * parts need no data from here.
 */
#include "attic/results/HiddenMovesOffers.h"

#include "hud/friends/AskPermissionFriendPanel.h"
#include "hud/widgets/GameButtons.h"
#include "player/PlayerController.h"
#include "services/CurrentMobile.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

// Some groups of players are to be shown another price.
static CashShopModel::Pack movesForMoney(const CashShopModel& shop, const std::string& abMarker) {
    // The number is a place among the packs of the step type, in the shop's order: "2P" takes the
    // second. An unknown group, or a place past the end, gets the shop's usual step pack.
    static const std::map<std::string, size_t> PLACES = {{"2N", 0}, {"2O", 0}, {"2R", 0}, {"2S", 0},
                                                         {"2P", 1}, {"2T", 1}, {"2Q", 2}, {"2U", 2}};
    CashShopModel::Packs packs = shop.allCashItemVOVec();
    std::erase_if(packs, [&shop](const auto& pack) { return pack->type != shop.stepType(); });
    const auto place = PLACES.find(abMarker);
    return place != PLACES.end() && place->second < packs.size() ? packs[place->second]
                                                                 : shop.addStepCashItemVO();
}

void HiddenMovesOffers::assignView() {
    const std::string& group = getController<PlayerController>()->mePlayerModel().abMarker();
    auto& forMoney = attach<BuyForRealButton>("SocialBtn");
    // There may be no pack at all; the button is then shown without a price being set.
    if (const auto pack = movesForMoney(getController<ShopController>()->cashShopModel(), group)) {
        // Written as JSON, a price of 1.5 stays "1.5", where std::to_string would give "1.500000".
        forMoney.setPrice(Json(pack->price()).dump());
        forMoney.setCurrency(pack->currencyType());
    }
    attach<ZButton>("PanelEnterSocial.ButtonEnerSocial").click([] { mobile().socialLogIn("fb"); });
    attach<AskPermissionFriendPanel>("PermissionShowFriendsPrefail").setVisible(true);
    for (const char* name : {"SocialBtn", "PanelEnterSocial"})
        part(name).setVisible(true);
}

void HiddenMovesOffers::updateTexts() {
    translate("SocialBtn.txt", "continue_btn");
    translate("PanelEnterSocial.ButtonEnerSocial.tfEnter", "connect_btn");
    translate("PanelEnterSocial.tfFree", "free_text");
}
