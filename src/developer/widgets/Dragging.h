// Moves the windows of the developer's tools, which stand right on the stage, and keeps them in sight.
#pragma once

#include "platform/display/DisplayObject.h"

void placeWithinStage(DisplayObject& window, Point position);
// A press on `handle` brings the window to the top, and it follows the finger.
[[nodiscard]] Listener dragBy(DisplayObject& handle, DisplayObject& window);
