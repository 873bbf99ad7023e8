// Puts what code makes into the places that a drawing has for it.
#pragma once

#include "platform/display/Container.h"

namespace Placement {

// Puts something into the middle of a place, as large as it fits.
void fit(DisplayObject& thing, const Rect& place);
// The same with a place that the drawing left empty, instead of what stands there. None only empties it.
void fill(Container& emptyPlace, const std::shared_ptr<DisplayObject>& thing);
void stand(Container& emptyPlace, const std::shared_ptr<DisplayObject>& thing); // on its lower edge

// The x at which `thing` stands centred above `other`.
float middleX(const DisplayObject& thing, const DisplayObject& other);

}
