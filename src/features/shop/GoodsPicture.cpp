/*
 * Replaces the picture in a holder, which it finds again by a fixed name.
 */
#include "features/shop/GoodsPicture.h"

#include "platform/display/Container.h"
#include "platform/display/Image.h"

#include <algorithm>

void showGoodsPicture(const AssetManagerExt& pack, const std::string& name, Container& holder) {
    constexpr const char* PICTURE = "GoodsPicture";
    // Removed before the name is looked at, so an empty or unknown name also clears the holder.
    if (const auto last = holder.find(PICTURE))
        last->removeFromParent(true);
    const auto picture = name.empty() ? nullptr : pack.getImage(name);
    if (!picture)
        return;
    const Rect room = holder.ownBounds();
    picture->setName(PICTURE);
    picture->setPivot({picture->width() / 2, picture->height() / 2});
    picture->setPosition(room.center());
    // The smaller ratio keeps the proportions and fits both sides: 200x100 in a room of 100x80
    // gets 0.5 and becomes 100x50.
    picture->setScale(std::min(room.width / picture->width(), room.height / picture->height()));
    holder.add(picture);
}
