// The chest of a location: closed, ready to be opened, or open with the time until it can be opened again.
#pragma once

#include "framework/components/GUIComponent.h"
#include "map/chests/TreasureChestModel.h"

class TreasureChest : public GUIComponent {
public:
    using OnOpenComplete = std::function<void(const Json& drop)>;
    TreasureChest(int location, OnOpenComplete onOpenComplete);

    bool isOpened() const { return _isOpened; }
    void open(const ChestVO& record); // closed and marked again where the record's time is over
    void open(const ChestVO& record, const Json& drop); // and tells what was in it
    void close();
    void showExclamationMark() { part("ChestExclamationMark").setVisible(true); }
    void setTimeContainerInvert(); // for a chest that stands mirrored

private:
    void assignView() override;
    void show(bool isOpened);
    void showTimer(int seconds);

    const int _location;
    const OnOpenComplete _onOpenComplete;
    bool _isOpened = false;
};
