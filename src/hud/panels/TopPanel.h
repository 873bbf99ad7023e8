// The bar across the top of the maps: coins, lives, the mail, and a chest that can be opened.
#pragma once

#include "framework/components/Component.h"

class TopPanel : public Component {
public:
    // Of this bar and of the buttons in a screen's corners. They grow with the window's longer side, as far
    // as they have room along its shorter one.
    static float screenScale();

    void kernButtons(); // spreads them over the width of the screen

private:
    void assignView() override;
    void showMail();
    void showChest();
    void openChest();
};
