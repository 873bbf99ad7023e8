// The chest of a location: closed, ready to be opened, or open with the time until it can be opened again.
#pragma once

#include "framework/components/GUIComponent.h"
#include "map/chests/TreasureChestModel.h"

class TreasureChest : public GUIComponent {
public:
    explicit TreasureChest(int location);

    bool isOpened() const { return _isOpened; }
    void open(const ChestVO& record); // closed and marked again where the record's time is over
    void close();
    void showExclamationMark() { part("ChestExclamationMark").setVisible(true); }
    void setTimeContainerInvert(); // for a chest that stands mirrored

private:
    void assignView() override;
    void show(bool isOpened);
    void showTimer(int seconds);

    const int _location;
    bool _isOpened = false;
};
