/*
 * Pictures the current stage and changes display objects in place. Without a stage there is no
 * screenshot, and its Base64 form is an empty text. The pivot functions all go through setToPoint,
 * which changes position and pivot together.
 */
#include "core/DisplayUtil.h"

#include "platform/basics/Codec.h"
#include "platform/display/Stage.h"

namespace DisplayUtil {

std::optional<Bitmap> getScreenShot(float scale) {
    Stage* stage = Stage::current();
    if (!stage)
        return std::nullopt;
    Bitmap picture = stage->picture();
    return picture.scaled(static_cast<int>(static_cast<float>(picture.width()) * scale),
                          static_cast<int>(static_cast<float>(picture.height()) * scale));
}

std::string getScreenShotBase64(float scale, int quality) {
    auto picture = getScreenShot(scale);
    return picture ? toBase64(picture->toJpeg(quality)) : "";
}

void makeAllContainersTouchable(Container& container) {
    container.setTouchable(true);
    // Children that are not containers keep their own setting.
    for (auto& child : container.children())
        if (auto* inner = dynamic_cast<Container*>(child.get()))
            makeAllContainersTouchable(*inner);
}

}

namespace PivotUtil {

void setToPoint(DisplayObject& object, Point point) {
    Point change = point - Point{object.pivotX(), object.pivotY()};
    // Makes up for the pivot's shift, scaled to the parent's units: from pivot 0 to 10 at scale 2,
    // x goes from 100 to 120.
    object.setPosition({object.x() + change.x * object.scaleX(), object.y() + change.y * object.scaleY()});
    object.setPivot(point);
}

void center(DisplayObject& object) {
    setToPoint(object, object.bounds().center());
}

void reset(DisplayObject& object) {
    setToPoint(object, {0, 0});
}

}
