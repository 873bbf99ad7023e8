// A guest at level 20 with the game's own heroes and shop: the cat and the girl are open, the pigs are not.
#pragma once

#include "features/TestDialogs.h"

struct GuestWithHeroes : TestDialogs {
    GuestWithHeroes() {
        dialogs().bind<EmptyDialog<CashShop, 2>>();
        std::ifstream heroes("content/configs/hero_config.json"), shop("content/configs/mobile_shop.json");
        save(Json::parse(heroes));
        const Json table = Json::parse(shop);
        systemManager.getController<ShopController>()->stuffShopModel().update(table.begin().value());
        know(20, 100);
    }

    void know(int level, int coins, Json resources = {{"1", 0}, {"2", 0}, {"3", 0}, {"6", 0}}) {
        save({{"profile", {{"level", level}, {"coins", coins}, {"life", 5}, {"max_life", 5}}},
              {"resources", std::move(resources)}});
    }
    void look(const std::string& name) { StageForTests::save(stage->picture(), name); }
    int coins() { return players().mePlayerModel().coins(); }
};
