// The filter of the few objects that have one, with the picture it led to.
#pragma once

#include "platform/display/DisplayObject.h"
#include "platform/display/Texture.h"

#include <utility>
#include <vector>

struct DisplayObject::Effects {
    std::shared_ptr<Filter> filter;

    // The branch as the painter made it last, in the object's coordinates, and what it was made for.
    Texture picture;
    Point scale;
    unsigned context = 0;
    // What can be seen in it, and how often that had been drawn on by then.
    std::vector<std::pair<std::shared_ptr<GpuTexture>, unsigned>> textures;

    bool madeFor(Point scale) const;
};
