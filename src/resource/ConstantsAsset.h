// The names of the packs that many screens and dialogs share.
#pragma once

namespace ConstantsAsset {

inline constexpr const char *TUTORIAL = "Tutorial", *COMMON_ELEMENTS = "CommonElements",
                            *COMMON_ELEMENTS_BOX = "CommonElementsBox";

}
