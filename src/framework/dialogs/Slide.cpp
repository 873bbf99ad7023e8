/*
 * Makes the functions that tween a view in from beyond a screen edge and out past one, along the
 * axes that the direction names.
 */
#include "framework/dialogs/Slide.h"

#include "core/SystemManager.h"
#include "framework/layouts/ResizeManager.h"

namespace {

Point screenSize() {
    const ResizeManager& resize = *SystemManager::getInstance()->resizeManager();
    return {static_cast<float>(resize.stageWidth()), static_cast<float>(resize.stageHeight())};
}

}

Slide::Function Slide::in() const {
    // The function keeps a copy of the Slide, since SlideSettings builds a temporary one that is
    // gone before the function is called.
    return [slide = *this](const std::shared_ptr<DisplayObject>& view, std::function<void()> onComplete) {
        Tween& move = tween(SystemManager::getInstance()->clock(), view, slide.seconds, slide.ease)
                          .onComplete(std::move(onComplete));
        const auto [width, height] = screenSize();
        if (slide.direction.x != 0) {
            // The resting place is read before the view is moved away: at x 120.5 on a stage 800
            // wide, direction 1 slides from -800 to 120.
            move.to(X, std::trunc(view->x()));
            view->setX(slide.direction.x > 0 ? -width : width);
        }
        if (slide.direction.y != 0) {
            move.to(Y, std::trunc(view->y()));
            view->setY(slide.direction.y > 0 ? -height : height);
        }
    };
}

Slide::Function Slide::out() const {
    return [slide = *this](const std::shared_ptr<DisplayObject>& view, std::function<void()> onComplete) {
        if (!view)
            return onComplete();
        Tween& move = tween(SystemManager::getInstance()->clock(), view, slide.seconds, slide.ease)
                          .onComplete(std::move(onComplete));
        const auto [width, height] = screenSize();
        if (slide.direction.x != 0)
            move.to(X, slide.direction.x > 0 ? width + view->width() : -view->width());
        // With a stage 600 high and a view of 200, direction 1 ends at 800 and direction -1 at
        // -200.
        if (slide.direction.y != 0)
            move.to(Y, slide.direction.y > 0 ? height + view->height() : -view->height());
    };
}
