// Shows what the present phase of the event brings, in the items that its dialog has for it.
#pragma once

#include "features/event/EventLocationModel.h"
#include "framework/components/Component.h"
#include "resource/AssetManagerExt.h"

// What a dialog has for its rewards. The items are numbered from 1.
struct EventRewardsLayout {
    int totalItemsCount = 4;
    std::string hoursTextKey = "duration_hours";
    std::string rewardItemName = "Pack";
    std::string descriptionFieldName = "txt", rewardImageContainerName = "ContainerImage"; // in each item
};

class EventRewardsBar : public Component {
public:
    EventRewardsBar(std::shared_ptr<DisplayObject> dialog, Pack pictures, EventRewardsLayout layout = {});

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
    void placeParts() override;
    std::string nameOf(int item) const { return _layout.rewardItemName + std::to_string(item + 1); }

    const Pack _pictures;
    const EventRewardsLayout _layout;
    std::vector<Item> _items;
};
