/*
 * Chooses an item's picture and text keys from one table, searched by the item's name. The view
 * already holds every picture, so showing an item means leaving one of them visible.
 */
#include "features/shop/StuffItemView.h"

#include "platform/text/Text.h"

#include <algorithm>

namespace {

// The picture is the name of a part in the drawing; name and hint are keys of texts, not the texts
// themselves.
struct Look {
    std::string_view item;
    const char *picture, *name, *hint;
};

constexpr Look LOOKS[] = {
    {"bow", "ImagesBooster_1", "booster_magicbow_name", "booster_fireball_hint"},
    {"mirror", "ImagesBooster_2", "booster_mirror_name", "booster_lightning_hint"},
    {"lamp", "ImagesBooster_3", "booster_magiclamp_name", "booster_tornado_hint"},
    {"add_life", "IconHeart", "reset_life_text", "shop_item_hint"},
    {"infinite_life_30", "IconHeart", "unlim_life_text", "shop_item_hint"},
    {"vip_3", "IconCrown", "booster_vip_name", "subscr_time"},
    {"vip_30", "IconCrown", "booster_vip_name", "subscr_time"},
    {"", "IconGift", "shop_item_name", "shop_item_hint"}, // all others
};

const Look& lookOf(const StuffItemVO& item) {
    // An unlisted name such as "vip_7" ends the search behind the table, and the step back lands
    // on its last row. That row must therefore stay last.
    const auto found = std::ranges::find(LOOKS, item.name, &Look::item);
    return found == std::end(LOOKS) ? *std::prev(found) : *found;
}

}

void StuffItemView::setItem(const StuffItemVO& item) {
    const std::string_view picture = lookOf(item).picture;
    // A picture added to LOOKS must be added here too, or its item shows none. The comparison is
    // by content, as one side is a string_view.
    for (const char* name :
         {"ImagesBooster_1", "ImagesBooster_2", "ImagesBooster_3", "IconHeart", "IconCrown", "IconGift"})
        part(name).setVisible(name == picture);
    text("tfCount").setText("x" + std::to_string(item.buingCount));
}

const char* StuffItemView::nameOf(const StuffItemVO& item) {
    // Points to a literal of the table, so it stays valid after the item is gone.
    return lookOf(item).name;
}

const char* StuffItemView::hintOf(const StuffItemVO& item) {
    return lookOf(item).hint;
}
