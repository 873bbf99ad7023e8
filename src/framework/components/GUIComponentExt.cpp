/*
 * Picks the name of the view from the kind of device and the way it is held, and keeps the view in
 * step with the screen. Once a view begins, it listens for three changes. A turn or a change of
 * art can lead to recreateView(), a new size to onAppResize().
 */
#include "framework/components/GUIComponentExt.h"

#include "core/config/Device.h"
#include "framework/layouts/GUIConstructor.h"
#include "framework/layouts/ResizeManager.h"

std::string GUIComponentExt::viewClassName() const {
    if (!Device::isMobile() && !_desktop.empty())
        return _desktop;
    return resizeManager()->isPortraitOrientation() && Device::isMobile() && !_portrait.empty() ? _portrait
                                                                                                : _landscape;
}

void GUIComponentExt::setViewClassNames(std::string portrait, std::string landscape, std::string desktop) {
    _portrait = std::move(portrait);
    _landscape = std::move(landscape);
    _desktop = std::move(desktop);
}

void GUIComponentExt::beginView() {
    // `built` keeps the name from when the view began, so a turn that leads to the same name, as
    // where one serves both ways, rebuilds nothing.
    keep(resizeManager()->on(ResizeManager::ORIENTATION_CHANGE, [this, built = viewClassName()] {
        Log::info(LOG, this, "(resizeManager_orientationChangeHandler) viewObject:", viewObject().get(),
                  "isRotatable:", isRotatable, "mobilePortraitViewClassName:", _portrait,
                  "mobileLandscapeViewClassName:", _landscape);
        if (!isRotatable || built == viewClassName())
            return;
        Log::info(LOG, this, "(resizeManager_orientationChangeHandler) <isRotating=true>");
        recreateView();
        Log::info(LOG, this, "(resizeManager_orientationChangeHandler) after");
    }));
    keep(resizeManager()->on(ResizeManager::QUALITY_TYPE_CHANGE, [this] { recreateView(); }));
    keep(resizeManager()->on(ResizeManager::RESIZE, [this] { onAppResize(); }));
}

void GUIComponentExt::recreateView() {
    // The old view goes first, because checkCreateView() keeps one that is there.
    disposeView();
    checkCreateView();
}

void GUIComponentExt::onAppResize() {
    if (auto view = guiView())
        view->onAppResize();
}
