// What backstage's store sells, and its server lists as packs.
#pragma once

#include <string_view>

namespace backstage {

struct Product {
    const char* id;
    int cents;
    int coins;
    int pack; // the number of its record in "real_packs"; 0 without one
    const char* textKey = "rehearsal_coins";
};

inline constexpr int FIRST_PURCHASE_PACK = 7, WHEEL_PACK = 17, STARTER_PACK = 18;

inline constexpr Product PRODUCTS[] = {
    {"coins_pack_25", 99, 25, 1},
    {"coins_pack_135", 499, 135, 2},
    {"coins_pack_275", 999, 275, 3},
    {"coins_pack_575", 1999, 575, 4},
    {"coins_pack_1475", 4999, 1475, 5},
    {"coins_pack_3125", 9999, 3125, 6},
    {"coins_pack_14", 99, 50, FIRST_PURCHASE_PACK},
    {"coins_pack_15", 299, 135, 0},
    {"coins_pack_16", 499, 275, 0},
    {"coins_pack_17", 999, 575, 0},
    {"coins_pack_14_old", 199, 50, 0},
    {"coins_pack_15_old", 499, 135, 0},
    {"coins_pack_16_old", 999, 275, 0},
    {"coins_pack_17_old", 1999, 575, 0},
    {"wheel", 99, 0, WHEEL_PACK, "rehearsal_spin"},
    {"starter_pack", 299, 135, STARTER_PACK, "rehearsal_starter_pack"},
    {"starter_pack_old", 1499, 135, 0, "rehearsal_starter_pack"},
};

// The store's prefix, which ends in a dot, may stand before the id.
constexpr const Product* findProduct(std::string_view id) {
    for (const Product& product : PRODUCTS)
        if (id.substr(id.rfind('.') + 1) == product.id)
            return &product;
    return nullptr;
}

}
