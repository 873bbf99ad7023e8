/*
 * Darkens a screen around the objects of a lesson and decides which touches may pass to what lies
 * below. The dark picture is painted once, when the mask is created, while each hit test measures
 * the objects anew. Both take their areas from `areaOf`, so an object that moves later takes its
 * touches along but not its painted hole.
 */
#include "game/tutorial/TutorialMask.h"

#include "framework/components/Component.h"
#include "framework/layouts/GUIView.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/layouts/VisibleBounds.h"
#include "match3/view/GemView.h"

Rect TutorialMask::areaOf(const DisplayObject& object, const DisplayObject* space) {
    // A screen that is still coming in is hidden as a whole, so only what is hidden inside it counts.
    for (const DisplayObject* part = &object; part && !dynamic_cast<const GUIView*>(part);
         part = part->parent())
        if (!part->visible())
            return {};
    // The cell is centred on the gem's position and mapped through the parent, which leaves the
    // gem's own scale and rotation out.
    constexpr float CELL = BoardArt::CELL; // whatever the gem does just now
    if (dynamic_cast<const GemView*>(&object) && object.parent())
        return object.parent()->matrixTo(space).map(
            {object.x() - CELL / 2, object.y() - CELL / 2, CELL, CELL});
    return visibleBounds(object, space);
}

// The picture is small and shown larger, since it has no sharp edges.
static constexpr float PICTURE_SCALE = 0.2f;

// From 0 inside a hole to 1 well outside it, with round corners.
static float shadeAround(const Rect& hole, Point place) {
    // A hole of 100 by 100 has a softness of 30: straight out from a side the shade is 0 up to the
    // edge, 0.5 at 15 beyond it and 1 from 30 on. The floor of 1 keeps an empty area from dividing
    // by zero.
    const float softness = std::max(1.0f, std::min(hole.width, hole.height) * 0.3f);
    const Point outside{std::max(0.0f, std::abs(place.x - hole.center().x) - (hole.width - softness) / 2),
                        std::max(0.0f, std::abs(place.y - hole.center().y) - (hole.height - softness) / 2)};
    const float share = std::clamp(std::hypot(outside.x, outside.y) / softness - 0.5f, 0.0f, 1.0f);
    return share * share * (3 - 2 * share);
}

static std::shared_ptr<Texture> darkPicture(const Container& layer, const TutorialMask::Objects& objects,
                                            float darkness) {
    constexpr Color PLUM = 0x2a1238;
    const ResizeManager& screen = *SystemManager::getInstance()->resizeManager();
    const auto shrunk = [](int size) {
        // Rounding up makes the enlarged picture reach the far edges of the stage.
        return static_cast<int>(std::ceil(static_cast<float>(size) * PICTURE_SCALE));
    };
    Bitmap picture(shrunk(screen.stageWidth()), shrunk(screen.stageHeight()), PLUM, darkness);
    for (const auto& object : objects) {
        const Rect hole = TutorialMask::areaOf(*object, &layer);
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x) {
                // The middle of the pixel in stage units: pixel 0 stands for 2.5.
                const Point place = Point{float(x) + 0.5f, float(y) + 0.5f} * (1 / PICTURE_SCALE);
                uint8_t& alpha = picture.pixels()[(y * picture.width() + x) * 4 + 3];
                // Multiplying keeps a place clear that an earlier hole has cleared, so holes may
                // overlap.
                alpha = static_cast<uint8_t>(alpha * shadeAround(hole, place));
            }
    }
    return Texture::fromBitmap(std::move(picture));
}

TutorialMask::TutorialMask(const Container& layer, Objects objects, float darkness)
    : Image(darkness > 0 ? darkPicture(layer, objects, darkness) : nullptr),
      _objects(std::move(objects)) {
    setScale(1 / PICTURE_SCALE);
}

bool TutorialMask::isOnObject(Point global) const {
    return std::ranges::any_of(
        _objects, [global](const auto& object) { return areaOf(*object, nullptr).contains(global); });
}

// Null lets the touch go on to what is below; returning itself keeps it here.
std::shared_ptr<DisplayObject> TutorialMask::hitTest(Point local, bool) {
    return isOnObject(toGlobal(local)) ? nullptr : shared_from_this();
}
