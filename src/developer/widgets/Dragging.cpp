/*
 * Keeps a window within the stage, both when it is placed and while a touch on its handle drags
 * it.
 */
#include "developer/widgets/Dragging.h"

#include "platform/display/Stage.h"

void placeWithinStage(DisplayObject& window, Point position) {
    const Stage& stage = *Stage::current();
    // The lower bound is applied last, so a window 1000 wide on a stage of 800 stands at 0 instead
    // of -200.
    window.setPosition({std::max(0.0F, std::min(position.x, stage.stageWidth() - window.width())),
                        std::max(0.0F, std::min(position.y, stage.stageHeight() - window.height()))});
}

Listener dragBy(DisplayObject& handle, DisplayObject& window) {
    return handle.on(DisplayObject::TOUCH, [&window](const Touch& touch) {
        if (touch.phase == TouchPhase::BEGAN && window.parent())
            window.parent()->add(window.shared_from_this());
        if (touch.phase == TouchPhase::MOVED)
            placeWithinStage(window, window.position() + touch.global - touch.previous);
    });
}
