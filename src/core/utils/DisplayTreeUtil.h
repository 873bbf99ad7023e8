// Small services around the display tree.
#pragma once

#include "platform/display/Bitmap.h"
#include "platform/display/Container.h"

#include <string>

namespace DisplayTreeUtil {

// The whole screen, larger or smaller. None without one.
std::optional<Bitmap> getScreenShot(float scale = 1);
// As the Base64 text of a JPEG, for support; "" without a screen.
std::string getScreenShotBase64(float scale = 1, int blur = 0, int quality = 80);
void makeAllContainersTouchable(Container& container); // itself included

}

namespace DisplayUtil {

void doInNextFrame(std::function<void()> function); // once, in the order of these calls
// One object, cut out and scaled.
Bitmap copyToBitmap(DisplayObject& object, float scaleX = 1, float scaleY = 1);
void stopAll(Container& container); // every animation of frames in it

}

// Move the point that an object turns and scales around, without moving the object.
namespace PivotUtil {

void setToPoint(DisplayObject& object, Point point);
void center(DisplayObject& object);
void reset(DisplayObject& object);

}
