/*
 * Scales and moves things so that they fit rectangles given in the coordinates of their parent. An
 * empty place is measured by its first child, and whatever comes after that is replaceable
 * content.
 */
#include "framework/layouts/Placement.h"

void Placement::fit(DisplayObject& thing, const Rect& place) {
    const Rect own = thing.ownBounds();
    if (own.width <= 0 || own.height <= 0)
        return;
    // The smaller ratio wins: 100 x 50 in a place of 200 x 200 gets 2, not 4.
    const float scale = std::min(place.width / own.width, place.height / own.height);
    thing.setScale(scale);
    // Own bounds need not start at the origin, so their scaled centre is taken off.
    thing.setPosition(place.center() - own.center() * scale);
}

void Placement::fill(Container& emptyPlace, const std::shared_ptr<DisplayObject>& thing) {
    while (emptyPlace.count() > 1) // the first child keeps its size
        emptyPlace.at(emptyPlace.count() - 1)->removeFromParent(true);
    if (!thing || emptyPlace.count() == 0)
        return;
    // Measured before the thing is added, or it would count towards its own place.
    fit(*thing, emptyPlace.ownBounds());
    emptyPlace.add(thing);
}

void Placement::stand(Container& emptyPlace, const std::shared_ptr<DisplayObject>& thing) {
    fill(emptyPlace, thing);
    if (thing && thing->parent())
        thing->setY(emptyPlace.at(0)->bounds(&emptyPlace).bottom() -
                    thing->ownBounds().bottom() * thing->scaleY());
}

float Placement::middleX(const DisplayObject& thing, const DisplayObject& other) {
    const DisplayObject* space = thing.parent();
    return thing.x() + other.bounds(space).center().x - thing.bounds(space).center().x;
}
