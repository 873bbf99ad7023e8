// What can be seen of an object. Its own bounds also count the parts that are hidden.
#pragma once

#include "platform/display/Container.h"

// In the coordinates of `space`; without one, in those of the stage.
inline Rect visibleBounds(const DisplayObject& object, const DisplayObject* space) {
    if (!object.visible())
        return {};
    const auto* container = dynamic_cast<const Container*>(&object);
    if (!container)
        return object.matrixTo(space).map(object.ownBounds());
    Rect area;
    for (const auto& child : container->children())
        area = area.united(visibleBounds(*child, space));
    return area;
}
