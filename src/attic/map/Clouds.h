// Clouds that lie over whatever else is in their container. No map of the game has them yet.
#pragma once

#include "framework/components/GUIComponent.h"

class HiddenLayer : public GUIComponent {
public:
    HiddenLayer() { setViewClassName("Clouds"); }
};
