// Finds parts of a view.
#pragma once

#include "platform/Container.h"

namespace GUIUtil {

// The one that the dotted path of names leads to, "Boosters.BtnBow"; none where a name is missing.
std::shared_ptr<DisplayObject> getChildByPath(std::string_view path, const DisplayObject* root);

}
