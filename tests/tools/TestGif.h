// A picture as a GIF. The game only reads them, so just tests need this.
#pragma once

#include "platform/display/Bitmap.h"

// In at most 255 colours. Pixels without any alpha become its clear colour.
Bytes toGif(const Bitmap& picture, bool isInterlaced = false);
