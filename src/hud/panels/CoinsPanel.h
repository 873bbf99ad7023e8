// The player's coins, with a button to get more.
#pragma once

#include "framework/components/GUIComponentExt.h"

class ZButton;

class CoinsPanel : public GUIComponentExt {
public:
    static constexpr const char* LOG = "CoinsPanel";

    CoinsPanel();

    // Counts up or down to a number that the player does not have; the next real change shows the truth.
    void animateCountTo(int target);
    void setEnabled(bool enabled);

private:
    void assignView() override;
    void unassignView() override { _buttonAdd = nullptr; }
    void updateCount();

    ZButton* _buttonAdd = nullptr;
};

// The same in the top right corner of the window, beside a dialog that sells something for coins.
class CornerCoins : public CoinsPanel {
public:
    CornerCoins() { viewOptions.isScale = true; }

private:
    void placeParts() override;
};
