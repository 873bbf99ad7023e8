// Lies over a screen during a lesson and keeps all touches from it but those on what the lesson is about.
#pragma once

#include "platform/display/Image.h"

class TutorialMask : public Image {
public:
    using Objects = std::vector<std::shared_ptr<DisplayObject>>;
    static constexpr float DARKNESS = 0.6f;

    // It will lie on top of `layer`. Without darkness it can't be seen.
    TutorialMask(const Container& layer, Objects objects, float darkness);

    // What can be seen of an object, in the coordinates of `space` or of the stage. A gem has its whole cell.
    static Rect areaOf(const DisplayObject& object, const DisplayObject* space = nullptr);
    const Objects& objects() const { return _objects; }
    bool isOnObject(Point global) const;
    void close() { _objects.clear(); } // no touch gets through any more

    std::shared_ptr<DisplayObject> hitTest(Point local, bool forTouch) override;

private:
    Objects _objects;
};
