// A dark patch at the bottom of the screen that shows and hides the console.
#pragma once

#include "developer/widgets/LabelButton.h"

class DebugConsole;

class DebugButton : public LabelButton {
public:
    DebugButton(DebugConsole& console, float appScale);

    void updatePosition(); // after the stage has changed its size

private:
    Listener _ownTouches;
};
