// The filter and the mask of the few objects that have one, with the picture they led to.
#pragma once

#include "platform/DisplayObject.h"
#include "platform/Texture.h"

struct DisplayObject::Effects {
    std::shared_ptr<Filter> filter;
    std::shared_ptr<DisplayObject> mask;

    // The branch as the painter made it last, in the object's coordinates, and what it was made for.
    Texture picture;
    Point scale;
    Matrix maskPlace;
    unsigned epoch = 0;
};
