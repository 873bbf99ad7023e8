#include "framework/layouts/GUIUtil.h"

#include "framework/layouts/GUIView.h"
#include "platform/motion/Skeleton.h"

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
        for (auto& skin : puppet.skins)
            for (size_t part = 0; part < skin.pictures.size(); ++part)
                std::ranges::fill(skin.pictures[part], puppet.parts[part].name);
    }
    return data;
}

void GUIUtil::fit(DisplayObject& thing, const Rect& place) {
    const Rect own = thing.ownBounds();
    if (own.width <= 0 || own.height <= 0)
        return;
    const float scale = std::min(place.width / own.width, place.height / own.height);
    thing.setScale(scale);
    thing.setPosition(place.center() - own.center() * scale);
}

void GUIUtil::fill(Container& emptyPlace, const std::shared_ptr<DisplayObject>& thing) {
    while (emptyPlace.count() > 1) // the first child keeps its size
        emptyPlace.at(emptyPlace.count() - 1)->removeFromParent(true);
    if (!thing || emptyPlace.count() == 0)
        return;
    fit(*thing, emptyPlace.ownBounds());
    emptyPlace.add(thing);
}

void GUIUtil::stand(Container& emptyPlace, const std::shared_ptr<DisplayObject>& thing) {
    fill(emptyPlace, thing);
    if (thing && thing->parent())
        thing->setY(emptyPlace.at(0)->bounds(&emptyPlace).bottom() -
                    thing->ownBounds().bottom() * thing->scaleY());
}

float GUIUtil::middleX(const DisplayObject& thing, const DisplayObject& other) {
    const DisplayObject* space = thing.parent();
    return thing.x() + other.bounds(space).center().x - thing.bounds(space).center().x;
}
