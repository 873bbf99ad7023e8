#include "game/tutorial/TutorialMask.h"

#include "framework/components/Component.h"
#include "framework/layouts/ResizeManager.h"
#include "match3/view/GemView.h"

Rect TutorialMask::areaOf(const DisplayObject& object, const DisplayObject* space) {
    if (!object.visible())
        return {};
    constexpr float CELL = BoardArt::CELL; // whatever the gem does just now
    if (dynamic_cast<const GemView*>(&object) && object.parent())
        return object.parent()->matrixTo(space).map(
            {object.x() - CELL / 2, object.y() - CELL / 2, CELL, CELL});
    const auto* container = dynamic_cast<const Container*>(&object);
    if (!container)
        return object.matrixTo(space).map(object.ownBounds());
    Rect area;
    for (const auto& child : container->children())
        area = area.united(areaOf(*child, space));
    return area;
}

// Small, and shown larger, so that the holes have soft edges.
static constexpr float PICTURE_SCALE = 0.2f;

static std::shared_ptr<Texture> darkPicture(const Container& layer, const TutorialMask::Objects& objects,
                                            float darkness) {
    const ResizeManager& screen = *SystemManager::getInstance()->resizeManager();
    const auto shrunk = [](int size) {
        return static_cast<int>(std::ceil(static_cast<float>(size) * PICTURE_SCALE));
    };
    Bitmap picture(shrunk(screen.stageWidth()), shrunk(screen.stageHeight()), 0, darkness);
    for (const auto& object : objects) {
        const Rect hole = TutorialMask::areaOf(*object, &layer);
        picture.erase({hole.x * PICTURE_SCALE, hole.y * PICTURE_SCALE, hole.width * PICTURE_SCALE,
                       hole.height * PICTURE_SCALE});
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

std::shared_ptr<DisplayObject> TutorialMask::hitTest(Point local, bool) {
    return isOnObject(toGlobal(local)) ? nullptr : shared_from_this();
}
