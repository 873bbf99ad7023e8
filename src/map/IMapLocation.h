// One land of a map, whichever way the map scrolls.
#pragma once

#include "platform/display/DisplayObject.h"

class IMapLocation {
public:
    virtual ~IMapLocation() = default;

    virtual void update() = 0;                     // its points show the player's progress again
    virtual const DisplayObject* view() const = 0; // none while nothing stands for it
    float x() const { return view() ? view()->x() : 0; }
    float y() const { return view() ? view()->y() : 0; }

    int idLocation = 0;
};
