// What the game sells for money, by the ids that it has in the store.
#pragma once

#include <algorithm>
#include <charconv>
#include <string>

namespace StoreProducts {

enum class Kind : uint8_t {
    COINS,     // of the coin shop
    OFFER,     // coins for less, for a first purchase
    OLD_PRICE, // never sold: its price is shown crossed out
    WHEEL_SPIN,
    STARTER,
};

struct Product {
    const char* id;
    Kind kind;
    double priceUSD; // shown until the store has told its own
    int coins = 0;   // without any bonus
};

inline constexpr const char *WHEEL = "wheel", *STARTER_PACK = "starter_pack", *OLD_PRICE_SUFFIX = "_old";
inline constexpr int STARTER_PACK_BOOSTERS = 2; // of each kind

inline constexpr Product ALL[] = {
    {"coins_pack_25", Kind::COINS, 0.99, 25},
    {"coins_pack_135", Kind::COINS, 4.99, 135},
    {"coins_pack_275", Kind::COINS, 9.99, 275},
    {"coins_pack_575", Kind::COINS, 19.99, 575},
    {"coins_pack_1475", Kind::COINS, 49.99, 1475},
    {"coins_pack_3125", Kind::COINS, 99.99, 3125},
    {"coins_pack_14", Kind::OFFER, 0.99, 50},
    {"coins_pack_15", Kind::OFFER, 2.49, 135},
    {"coins_pack_16", Kind::OFFER, 4.99, 275},
    {"coins_pack_17", Kind::OFFER, 9.99, 575},
    {"coins_pack_14_old", Kind::OLD_PRICE, 1.99},
    {"coins_pack_15_old", Kind::OLD_PRICE, 4.99},
    {"coins_pack_16_old", Kind::OLD_PRICE, 9.99},
    {"coins_pack_17_old", Kind::OLD_PRICE, 19.99},
    {WHEEL, Kind::WHEEL_SPIN, 0.99},
    {STARTER_PACK, Kind::STARTER, 9.99, 135},
    {"starter_pack_old", Kind::OLD_PRICE, 19.99},
};

inline const Product* find(std::string_view id) {
    const Product* found = std::ranges::find(ALL, id, &Product::id);
    return found == std::end(ALL) ? nullptr : found;
}

// The product that sells so many coins for less; "" where there is none.
inline std::string offerOf(int coins) {
    for (const Product& product : ALL)
        if (product.kind == Kind::OFFER && product.coins == coins)
            return product.id;
    return "";
}

// The number in a name such as "coins_pack_135"; 0 without one.
inline int numberIn(std::string_view id) {
    id.remove_prefix(std::min(id.size(), id.find_first_of("0123456789")));
    int number = 0;
    std::from_chars(id.data(), id.data() + id.size(), number);
    return number;
}

}
