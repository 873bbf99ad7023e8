// A button's states as pictures of their own, for a graphics processor that has no filters. No button of the
// game needs it yet.
#pragma once

#include "platform/display/Bitmap.h"
#include "platform/display/Container.h"
#include "platform/display/Filter.h"

class ButtonPictures {
public:
    static constexpr Filter::ColorMatrix overedStateColorMatrix{1.5, 0, 0,   0, -40, 0, 1.5, 0, 0, -40,
                                                                0,   0, 1.5, 0, -40, 0, 0,   0, 1, 0},
        downStateColorMatrix{1.5, 0, 0, 0, -10, 0, 1.5, 0, 0, -10, 0, 0, 1.5, 0, -10, 0, 0, 0, 1, 0},
        disableStateColorMatrix{0.5, 0.5, 0.5, 0, 0, 0.5, 0.5, 0.5, 0,    0,
                                0.5, 0.5, 0.5, 0, 0, 0,   0,   0,   0.75, 0};

    // The view's first child is the button at rest; the other pictures are made from it.
    explicit ButtonPictures(Container& view);
    ~ButtonPictures();

    void show(int state);
    static Bitmap displayToBitmap(DisplayObject& object);

private:
    Container& _view;
    std::vector<std::shared_ptr<DisplayObject>> _pictures; // by state
};
