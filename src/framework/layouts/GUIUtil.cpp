/*
 * Finds display objects by a dotted path, stepping from a view into the puppet it shows, and
 * shortens the names in puppet data. Nothing here keeps state.
 */
#include "framework/layouts/GUIUtil.h"

#include "framework/layouts/GUIView.h"
#include "platform/motion/Skeleton.h"

namespace {

// The parts of a puppet are found like those of the view that shows it.
std::shared_ptr<DisplayObject> findChild(const DisplayObject* parent, std::string_view name) {
    // A null parent fails the cast as well, so a missing root just means not found.
    auto container = dynamic_cast<const Container*>(parent);
    if (!container)
        return nullptr;
    // The view's own child wins over a puppet's part of the same name.
    if (auto child = container->find(name))
        return child;
    auto view = dynamic_cast<const GUIView*>(parent);
    return view && view->armature() ? view->armature()->display()->find(name) : nullptr;
}

}

std::shared_ptr<DisplayObject> GUIUtil::getChildByPath(std::string_view path, const DisplayObject* root) {
    std::shared_ptr<DisplayObject> found;
    // For "A.B" the rounds start at 0 and 2, and 4 ends the loop. An empty path still looks once,
    // for an empty name.
    for (size_t start = 0; start <= path.size();) {
        size_t end = std::min(path.find('.', start), path.size());
        found = findChild(found ? found.get() : root, path.substr(start, end - start));
        if (!found)
            return nullptr;
        start = end + 1;
    }
    return found;
}

SkeletonData GUIUtil::convertSkeletonData(SkeletonData data) {
    for (SkeletonData::Puppet& puppet : data.puppets) {
        const size_t slash = puppet.name.rfind('/');
        if (slash == std::string::npos)
            continue;
        puppet.name.erase(0, slash + 1);
        // Pictures and parts match by index, so a skin may not list more parts than the puppet
        // has.
        for (auto& skin : puppet.skins)
            for (size_t part = 0; part < skin.pictures.size(); ++part)
                std::ranges::fill(skin.pictures[part], puppet.parts[part].name);
    }
    return data;
}
