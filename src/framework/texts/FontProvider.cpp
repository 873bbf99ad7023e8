#include "framework/texts/FontProvider.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/layouts/GUIConstructor.h"
#include "framework/texts/LanguageManager.h"
#include "platform/basics/Json.h"
#include "platform/display/Texture.h"
#include "platform/machine/Machine.h"
#include "platform/text/Text.h"

#include <nlohmann/json.hpp>

namespace FontProvider {

namespace {

constexpr const char* LOG = "framework.text.fontprovider";

// Faces that code asks for under names of their own.
constexpr std::pair<const char*, const char*> ALIASES[] = {
    {"Dereza Bold", "Comfortaa Bold"},
    {"Dereza Semibold", "Comfortaa Bold"},
    {"Dereza Regular", "Comfortaa Bold"},
    {"Dereza Light", "Comfortaa Bold"},
    {"Dom BoldC BT", "Comfortaa Bold"},
    {"Myriad Pro", "Andika"},
    {"Myriad Pro Light", "Andika"},
    {"Myriad Pro Semibold", "Andika Bold"},
    {"_serif", "Andika"},
};

struct Substitute {
    const char* language;
    const char* face; // * for every face
    const char* by;
};
constexpr Substitute SUBSTITUTES[] = {{"ja", "*", "_serif"}};

}

void registerBitmapFonts() {
    for (std::string name : {DEREZA_BOLD_FONT, DEREZA_BOLD_FIGURES_FONT}) {
        auto& folder = Machine::current().install;
        auto picture = folder.read("embedded/" + name + ".png");
        auto letters = folder.readText("embedded/" + name + ".fnt");
        auto texture = picture ? Texture::fromBytes(*picture, name) : nullptr;
        if (!texture || !letters || !fonts::registerBitmapFont(name, texture, *letters))
            Log::error(LOG, "the picture font", name, "can't be read");
    }
}

void registerEmbedFonts() {
    auto& folder = Machine::current().install;
    auto list = parseJson(folder.read("embedded/fonts.json").value_or(Bytes()), "embedded/fonts.json");
    if (!list)
        return;
    for (JsonReader face : JsonReader(*list, "embedded/fonts.json").list()) {
        std::string name = face.text("name");
        fonts::Rim rim{static_cast<float>(face.number("rimWidth", 0)),
                       static_cast<Color>(face.integer("rim", 0))};
        auto file = folder.read("embedded/" + face.text("file"));
        if (!file || !fonts::registerFace(name, *file, rim))
            Log::error(LOG, "the face", name, "can't be read");
    }
    for (auto [name, face] : ALIASES)
        if (!fonts::known(name))
            fonts::registerAlias(name, face);

    SystemManager::getInstance()->getManager<GUIConstructor>()->onCreateTextField = [](Text& text) {
        TextStyle style = text.style();
        style.font = adaptFontNameOnCurrentPlatform(style.font);
        text.setStyle(std::move(style));
    };
}

std::string adaptFontNameOnCurrentPlatform(const std::string& name) {
    auto* languages = SystemManager::getInstance()->languageManager();
    for (auto& [language, face, by] : SUBSTITUTES)
        if (languages && languages->currentLanguageCode() == language &&
            (std::string_view(face) == "*" || name == face))
            return by;
    return name;
}

}
