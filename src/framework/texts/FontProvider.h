// The faces that all texts are set in, and which one stands in for another on some networks and in some
// languages.
#pragma once

#include <string>
#include <vector>

namespace FontProvider {

// The names of the two picture fonts, whose letters are cheap enough for numbers that fly.
inline constexpr const char* DEREZA_BOLD_FONT = "derezabold";
inline constexpr const char* DEREZA_BOLD_FIGURES_FONT = "derezaboldFigures";

void registerBitmapFonts();
// The vector faces; from now on the texts of drawings are set in the face that suits the language.
void registerEmbedFonts();

std::string adaptFontNameOnCurrentPlatform(const std::string& name);

// How the pictures of letters are kept from now on: "bgra", or "bgraPacked4444" in half the memory.
void setDefaultTextureFormat(const std::string& format);

// For developers: the faces that came with the game, and with them those of the device.
std::vector<std::string> debugFontNameArray();
std::vector<std::string> debugDeviceFontNameArray();

}
