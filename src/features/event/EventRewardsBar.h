// Shows what the present phase of the event brings, in the items that its dialog has for it.
#pragma once

#include "features/event/EventLocationModel.h"
#include "framework/components/Component.h"
#include "resource/AssetManagerExt.h"

class EventRewardsBar : public Component {
public:
    static constexpr int ITEMS = 4;

    EventRewardsBar(std::shared_ptr<DisplayObject> dialog, Pack pictures);

    // Hours of endless lives come last, all in one item.
    struct Item {
        std::string picture; // empty where there is none
        bool isHours = false;
        std::string count;
    };
    static std::vector<Item> itemsOf(const EventLocationModel::Rewards& rewards);

private:
    void assignView() override;
    void updateTexts() override;
    void moveToMiddle(int count);

    const Pack _pictures;
    std::vector<Item> _items;
};
