/*
 * A view is a container that remembers its pack, layout and options, and leaves building and
 * placing to the one GUIConstructor. It also ties puppets to the clock that all views share, so
 * they have to be taken off that clock before the view goes; both dispose and the destructor see
 * to it.
 */
#include "framework/layouts/GUIView.h"

#include "core/SystemManager.h"
#include "framework/layouts/GUIConstructor.h"
#include "framework/layouts/GUIUtil.h"
#include "framework/layouts/Layout.h"
#include "platform/motion/Skeleton.h"

namespace {

GUIConstructor& constructor() {
    return *SystemManager::getInstance()->getManager<GUIConstructor>();
}

}

// Starts with an empty layout, so that a view made of puppets alone can be measured and resized
// without a check for null.
GUIView::GUIView() : _layout(std::make_shared<Layout>()) {}

std::shared_ptr<GUIView> GUIView::create(const Pack& pack, std::string_view viewClassName,
                                         const ViewOptions& options) {
    Log::info(LOG, TypeKey::of<GUIView>(), "(createAndConstructGUIView) assetManager:", pack.get(),
              "viewClassName:", viewClassName, "isBySkeleton:", options.isCreateBySkeleton,
              "isFluid:", options.isFluidScaleMode, "isConvertSkeleton:", options.isConvertSkeletonData,
              "isScale:", options.isScale);
    return constructor().construct(pack, viewClassName, options);
}

GUIView::Building GUIView::asyncCreate(const Pack& pack, std::string_view viewClassName,
                                       const ViewOptions& options,
                                       std::function<void(std::shared_ptr<GUIView>)> callback) {
    return constructor().asyncConstruct(pack, viewClassName, options, std::move(callback));
}

std::shared_ptr<DisplayObject> GUIView::getChildByPath(std::string_view path) const {
    return GUIUtil::getChildByPath(path, this);
}

Point GUIView::size() const {
    // Without a layout width the drawn bounds count. Otherwise a layout 400 wide at scale 0.5 and
    // quality 2 gives 400, whatever its children do.
    if (_layout->width == 0)
        return {width(), height()};
    return Point{_layout->width * scaleX(), _layout->height * scaleY()} * _layout->quality();
}

void GUIView::onAppResize() {
    constructor().onAppResize(*this);
    // Sent after the parts are placed, so listeners can read or change the new positions.
    dispatch(PLACED);
}

Point GUIView::drawnPlace(std::string_view path) const {
    return constructor().drawnPlace(*this, path);
}

void GUIView::addArmature(const std::shared_ptr<Armature>& armature) {
    if (!armature)
        return;
    add(armature->display());
    // endPuppets knows only `_armature` and `_armatures`; any other puppet added here has to be
    // taken off with removeArmature.
    Armature::sharedClock().add(armature);
}

// Doesn't dispose the puppet, so it can be added again.
void GUIView::removeArmature(const std::shared_ptr<Armature>& armature) {
    if (!armature)
        return;
    armature->display()->removeFromParent();
    Armature::sharedClock().remove(armature.get());
}

GUIView::~GUIView() {
    // Covers views that are dropped without dispose; after dispose it finds nothing left.
    endPuppets();
}

void GUIView::dispose() {
    endPuppets();
    _pack.reset();
    Container::dispose();
}

void GUIView::endPuppets() {
    // Both members are emptied first, which makes a second call harmless. `_armature` may be null,
    // hence the checks in the loop.
    auto armatures = std::exchange(_armatures, {});
    armatures.push_back(std::exchange(_armature, nullptr));
    for (auto& armature : armatures) {
        removeArmature(armature);
        if (armature)
            armature->dispose();
    }
}
