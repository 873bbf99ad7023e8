// Finds parts of a view, and puts others into them.
#pragma once

#include "platform/display/Container.h"

struct SkeletonData;

namespace GUIUtil {

// The one that the dotted path of names leads to, "Boosters.BtnBow"; none where a name is missing.
std::shared_ptr<DisplayObject> getChildByPath(std::string_view path, const DisplayObject* root);

// An animation program exports a puppet as "folder/Name". Such a one loses its folders, and its pictures take
// the names of their parts, as the atlas has them.
SkeletonData convertSkeletonData(SkeletonData data);

// Puts something into the middle of a place, as large as it fits.
void fit(DisplayObject& thing, const Rect& place);
// The same with a place that the drawing left empty, instead of what stands there. None only empties it.
void fill(Container& emptyPlace, const std::shared_ptr<DisplayObject>& thing);
void stand(Container& emptyPlace, const std::shared_ptr<DisplayObject>& thing); // on its lower edge

// Where a part of a view stands in the middle above another one.
float middleX(const DisplayObject& thing, const DisplayObject& other);

}
