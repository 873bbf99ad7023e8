/*
 * Turns the rewards of the present phase into items and fills the numbered parts of a dialog with
 * them. assignView() makes the items and sets their pictures; updateTexts() and placeParts() then
 * work from the same list. Items beyond the layout's count are not shown, and parts without an
 * item are hidden.
 */
#include "features/event/EventRewardsBar.h"

#include "features/event/EventLocationController.h"
#include "map/chests/FlyingResourceAnimator.h"
#include "match3/match/BoosterTypes.h"
#include "platform/display/Image.h"
#include "platform/text/Text.h"

EventRewardsBar::EventRewardsBar(std::shared_ptr<DisplayObject> dialog, Pack pictures,
                                 EventRewardsLayout layout)
    : _pictures(std::move(pictures)),
      _layout(std::move(layout)) {
    // The bar has no view of its own: it works on the dialog's, and finds the items there by name.
    setViewObject(std::move(dialog));
}

std::vector<EventRewardsBar::Item> EventRewardsBar::itemsOf(const EventLocationModel::Rewards& rewards) {
    std::vector<Item> items;
    int halfHours = 0;
    // Services only add to the half hours, and their count is not used. An unknown booster keeps
    // its count but has no picture, a resource gives one item for each of its icons, and any other
    // type is shown as a chest.
    for (const auto& [type, id, count] : rewards)
        if (type == "service")
            halfHours += id == "13" ? 4 : id == "6" ? 1 : 0;
        else if (type == "booster")
            items.push_back({BoosterTypes::find(id) ? BoosterTypes::find(id)->picture : "", false,
                             "x" + std::to_string(count)});
        else if (type == "resource")
            for (const auto& icon : FlyingResourceAnimator::iconsOf({{"resources", {{id, count}}}}))
                items.push_back({icon.picture, false, "x" + std::to_string(count)});
        else
            items.push_back({"ImageResourceChest", false, "x" + std::to_string(count)});
    // Counted in halves to stay with whole numbers: ids "13" and "6" together make 4 + 1 = 5,
    // shown as "x2.5", while two of "6" make "x1". Services with other ids add nothing, and then
    // no heart appears.
    if (halfHours > 0)
        items.push_back(
            {"ImageResourceHeart", true, "x" + std::to_string(halfHours / 2) + (halfHours % 2 ? ".5" : "")});
    return items;
}

void EventRewardsBar::assignView() {
    const auto& event = *getController<EventLocationController>();
    const auto* rewards = getModel<EventLocationModel>()->getRewardsForPhase(event.getCurrentPhase());
    // A phase without rewards gives an empty list, which hides every item below.
    _items = rewards ? itemsOf(*rewards) : std::vector<Item>{};
    for (int number = 0; number < _layout.totalItemsCount; ++number) {
        // A dialog may have fewer items than its layout says.
        if (!hasPart(nameOf(number)))
            continue;
        const bool isFilled = number < static_cast<int>(_items.size());
        part(nameOf(number)).setVisible(isFilled);
        const auto picture = isFilled && !_items[number].picture.empty()
                                 ? _pictures->getImage(_items[number].picture)
                                 : nullptr;
        if (!picture)
            continue;
        Container& box = container(nameOf(number) + "." + _layout.rewardImageContainerName);
        const Rect room = box.ownBounds();
        // A picture is made smaller to fit but never larger: one of 200 by 100 in a room of 100 by
        // 100 gets 0.5, and one of 50 by 50 stays at 1.
        picture->setScale(std::min({1.0f, room.width / picture->width(), room.height / picture->height()}));
        picture->setPosition(
            {room.center().x - picture->width() / 2, room.center().y - picture->height() / 2});
        box.add(picture);
    }
}

// Fewer rewards than there is room for stand in the middle.
void EventRewardsBar::placeParts() {
    const int count = std::min(_layout.totalItemsCount, static_cast<int>(_items.size()));
    // Both the last place and the last filled one are needed to measure the gap.
    if (count == 0 || !hasPart(nameOf(_layout.totalItemsCount - 1)) || !hasPart(nameOf(count - 1)))
        return;
    // Places at 0, 100, 200 and 300 with two rewards leave 300 - 100 = 200 free, so the two move
    // by 100, to 100 and 200. Reckoning from the drawn places keeps the shift from adding up when
    // this runs again.
    const float free = drawnPlace(nameOf(_layout.totalItemsCount - 1)).x - drawnPlace(nameOf(count - 1)).x;
    for (int number = 0; number < count; ++number)
        if (hasPart(nameOf(number)))
            part(nameOf(number)).setX(drawnPlace(nameOf(number)).x + free / 2);
}

void EventRewardsBar::updateTexts() {
    for (int number = 0; number < std::min<int>(_layout.totalItemsCount, static_cast<int>(_items.size()));
         ++number) {
        // Hours are put into a translated phrase; other counts are shown as they are.
        const auto& [picture, isHours, count] = _items[number];
        if (hasPart(nameOf(number)))
            text(nameOf(number) + "." + _layout.descriptionFieldName)
                .setText(isHours ? languageManager()->get(_layout.hoursTextKey, {count}) : count);
    }
}
