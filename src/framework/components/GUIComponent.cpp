/*
 * Builds a component's view from a pack, at once or over later frames, and puts it into a
 * container. Both ways end in take(), which hands the view to setViewObject(). If the pack isn't
 * loaded at initialize(), no view is made, and one of the two checks has to be called again later.
 */
#include "framework/components/GUIComponent.h"

#include "core/utils/DisplayTreeUtil.h"
#include "core/utils/ObjectUtil.h"
#include "platform/motion/Skeleton.h"

void GUIComponent::initialize(Pack pack, std::shared_ptr<Container> container) {
    Log::info(LOG, this, "(initialize) args:", pack.get(), container.get());
    _assetManager = std::move(pack);
    _viewContainer = std::move(container);
    checkCreateView();
}

void GUIComponent::dispose() {
    disposeView();
    _viewContainer.reset();
    _assetManager.reset();
    Component::dispose();
}

std::string GUIComponent::viewClassName() const {
    // typeid gives the class of the actual object, so a subclass without a set name looks for a
    // view called after itself.
    return _viewClassName.empty() ? ObjectUtil::treatClassName(typeid(*this)) : _viewClassName;
}

std::shared_ptr<GUIView> GUIComponent::guiView() const {
    return std::dynamic_pointer_cast<GUIView>(viewObject());
}

std::shared_ptr<Armature> GUIComponent::guiArmature() const {
    auto view = guiView();
    return view ? view->armature() : nullptr;
}

bool GUIComponent::canCreateView() const {
    return _assetManager && _assetManager->isLoaded() && !viewObject() && !viewClassName().empty();
}

bool GUIComponent::checkCreateView() {
    return canCreateView() && take(GUIView::create(_assetManager, viewClassName(), viewOptions));
}

void GUIComponent::asyncCheckCreateView(std::function<void(bool)> callback) {
    // Until the next frame, `_building` only tells whether the view is still wanted.
    _building = std::make_shared<bool>();
    // A second call or disposeView() replaces or drops `_building`; the earlier request then ends
    // without calling its callback.
    DisplayUtil::doInNextFrame([this, wanted = std::weak_ptr(_building), callback = std::move(callback)] {
        if (wanted.expired())
            return;
        // Checked only now, because the pack or the view may have changed since the request.
        if (!canCreateView())
            return callback(false);
        _building = GUIView::asyncCreate(_assetManager, viewClassName(), viewOptions,
                                         [this, callback](std::shared_ptr<GUIView> view) {
                                             // Moved to a local, so it lives until the callback
                                             // returns, even if that disposes the view or starts
                                             // another build.
                                             auto done = std::move(_building);
                                             callback(take(view));
                                         });
    });
}

bool GUIComponent::take(const std::shared_ptr<GUIView>& view) {
    if (!view)
        return false;
    // Added first, so assignView() already finds the view in its container.
    if (_viewContainer)
        _viewContainer->add(view);
    setViewObject(view);
    return true;
}

void GUIComponent::disposeView() {
    _building.reset();
    // This copy keeps the view alive after the component lets go, for the removal below.
    auto view = viewObject();
    if (!view)
        return;
    setViewObject(nullptr);
    view->removeFromParent(true);
}
