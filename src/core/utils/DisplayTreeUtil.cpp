/*
 * Takes pictures of the display tree, walks through it and shifts pivots. Pictures are drawn by
 * the current Stage; getScreenShotBase64 builds on getScreenShot and has the result drawn once
 * more if it is to be blurred. The walks call themselves for children that are containers, and the
 * pivot functions all end in setToPoint.
 */
#include "core/utils/DisplayTreeUtil.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "platform/basics/Codec.h"
#include "platform/display/Filter.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/display/Texture.h"

namespace DisplayTreeUtil {

std::optional<Bitmap> getScreenShot(float scale) {
    Stage* stage = Stage::current();
    if (!stage) {
        Log::log("displaytreeutil", "(getScreenShot) there is no screen");
        return std::nullopt;
    }
    Bitmap picture = stage->picture();
    // The casts cut off fractions: a width of 1001 at scale 0.5 becomes 500.
    return picture.scaled(static_cast<int>(static_cast<float>(picture.width()) * scale),
                          static_cast<int>(static_cast<float>(picture.height()) * scale));
}

std::string getScreenShotBase64(float scale, int blur, int quality) {
    auto picture = getScreenShot(scale);
    if (!picture)
        return "";
    // Blurs the picture after it was scaled and keeps its size. The stage needs no second check,
    // because without one there would be no picture.
    if (blur != 0) {
        const auto image = std::make_shared<Image>(Texture::fromBitmap(*picture));
        image->setFilter(Filter::blur(static_cast<float>(blur), static_cast<float>(blur)));
        const auto frame = std::make_shared<Container>();
        frame->add(image);
        picture = Stage::current()->picture(*frame, Matrix{}, picture->width(), picture->height());
    }
    return Base64Fast::encode(picture->toJpeg(quality));
}

void makeAllContainersTouchable(Container& container) {
    container.setTouchable(true);
    // Children that are no containers keep their own setting.
    for (auto& child : container.children())
        if (auto* inner = dynamic_cast<Container*>(child.get()))
            makeAllContainersTouchable(*inner);
}

}

namespace DisplayUtil {

void doInNextFrame(std::function<void()> function) {
    // The function moves into the stored call, since the parameter is gone by the time it runs.
    SystemManager::getInstance()->clock().call(0, [function = std::move(function)] {
        Log::info("t", "NEXT_FRAME_FUNCTION");
        function();
    });
}

Bitmap copyToBitmap(DisplayObject& object, float scaleX, float scaleY) {
    const Rect area = object.ownBounds();
    // Needs a current stage. The shift brings the corner of the object's area to the bitmap's
    // origin and is scaled as well, because it applies after the scaling: with x at 10 and scale
    // 2, 10 * 2 - 20 is 0.
    return Stage::current()->picture(object, {scaleX, 0, 0, scaleY, -area.x * scaleX, -area.y * scaleY},
                                     static_cast<int>(area.width * scaleX),
                                     static_cast<int>(area.height * scaleY));
}

void stopAll(Container& container) {
    for (auto& child : container.children())
        if (auto* clip = dynamic_cast<FrameClip*>(child.get()))
            clip->pause();
        else if (auto* inner = dynamic_cast<Container*>(child.get()))
            stopAll(*inner);
}

}

namespace PivotUtil {

void setToPoint(DisplayObject& object, Point point) {
    // The position says where the pivot lies in the parent, so it must move along with the pivot,
    // times the scale: a pivot that goes from 0 to 50 at scale 2 adds 100 to x. The difference has
    // to be taken before setPivot replaces the old pivot.
    Point change = point - Point{object.pivotX(), object.pivotY()};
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
