// The chest of a location: closed, ready to be opened, or open with the time until it can be opened again.
#pragma once

#include "framework/components/GUIComponent.h"
#include "map/TreasureChestModel.h"

class TreasureChest : public GUIComponent {
public:
    explicit TreasureChest(int location);

    // Where what was in it begins to fly, on the stage.
    Point mouth() const;
    void open(); // where it is ready
    std::function<void(const Json& drop)> onOpened;

private:
    void assignView() override;
    void show(); // as the model says
    void showTime(int seconds);
    void touched();

    const int _location;
};
