// What was in a chest flies to where it is kept: coins to their counter, all else home.
#pragma once

#include "platform/basics/Geometry.h"
#include "platform/basics/Json.h"
#include "resource/AssetManagerExt.h"

// From and to places of the stage. Calls back when the last one has landed, at once where there is nothing.
void flyResources(const AssetManagerExt& pictures, const Json& drop, Point from, Point home, Point coins,
                  std::function<void()> onComplete);
