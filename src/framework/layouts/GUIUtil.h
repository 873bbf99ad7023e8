// Finds the parts of a view and of its puppets.
#pragma once

#include "platform/display/Container.h"

struct SkeletonData;

namespace GUIUtil {

// The one that the dotted path of names leads to, "Boosters.BtnBow"; none where a name is missing.
std::shared_ptr<DisplayObject> getChildByPath(std::string_view path, const DisplayObject* root);

// An animation program exports a puppet as "folder/Name". Such a one loses its folders, and its pictures take
// the names of their parts, as the atlas has them.
SkeletonData convertSkeletonData(SkeletonData data);

}
