/*
 * Walks a dotted path down the view tree, one name per step, each part found being the parent of
 * the next.
 */
#include "framework/GUIUtil.h"

#include "framework/GUIView.h"
#include "platform/Skeleton.h"

namespace {

// The parts of a puppet are found like those of the view that shows it.
std::shared_ptr<DisplayObject> findChild(const DisplayObject* parent, std::string_view name) {
    auto container = dynamic_cast<const Container*>(parent);
    if (!container)
        return nullptr;
    if (auto child = container->find(name))
        return child;
    auto view = dynamic_cast<const GUIView*>(parent);
    return view && view->armature() ? view->armature()->display()->find(name) : nullptr;
}

}

std::shared_ptr<DisplayObject> GUIUtil::getChildByPath(std::string_view path, const DisplayObject* root) {
    std::shared_ptr<DisplayObject> found;
    // "Boosters.BtnBow" gives the steps 0 to 8 and 9 to 15; start is then 16, past the size of 15,
    // which ends the loop.
    for (size_t start = 0; start <= path.size();) {
        size_t end = std::min(path.find('.', start), path.size());
        found = findChild(found ? found.get() : root, path.substr(start, end - start));
        if (!found)
            return nullptr;
        start = end + 1;
    }
    return found;
}
