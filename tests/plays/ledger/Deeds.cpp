#include "plays/ledger/Deeds.h"

namespace {

std::function<void(Bookkeeper&)> buyForCoins(const char* type, int id) {
    return [type, id](Bookkeeper& robot) {
        const StuffShopModel& shop = robot.shop().stuffShopModel();
        robot.shop().buyStuff({.item = shop.getStuffItemVOByIDFromArrayByType(id, type)});
    };
}

std::function<void(Bookkeeper&)> buyForMoney(const char* product) {
    return [product](Bookkeeper& robot) {
        robot.shop().buyForCash(product);
        robot.payInStore();
    };
}

}

const std::vector<Deed>& allDeeds() {
    static const std::vector<Deed> DEEDS = {
        {"Lose", "level/end", {{"lives", -1}}, [](Bookkeeper& robot) { robot.game().exitGame(true); },
         Deed::NOTHING, true, [](Bookkeeper& robot) { robot.enter(5); }},
        {"BuyMirror", "shop/buy", {{"coins", -59}, {"booster 2", 1}}, buyForCoins("booster", 2)},
        {"PayCoins", "payment/pay", {{"coins", 25}}, buyForMoney("coins_pack_25"), Deed::CONNECTION, true},
    };
    return DEEDS;
}
