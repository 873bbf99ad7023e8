/*
 * Registers the game's picture fonts and vector faces and answers which face a text is really set
 * in. registerEmbedFonts() loads the faces, adds aliases for names that are still unknown, and
 * then hooks GUIConstructor so that the fields it reports pass their font through
 * adaptFontNameOnCurrentPlatform(). That function looks first in the table for the language, then
 * in the one for the social network, and otherwise hands the name back. The faces of the device
 * are opened once, by whichever call needs them first.
 */
#include "framework/texts/FontProvider.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "framework/layouts/GUIConstructor.h"
#include "framework/texts/LanguageManager.h"
#include "framework/widgets/EmbeddedImage.h"
#include "platform/basics/Json.h"
#include "platform/display/Texture.h"
#include "platform/machine/Machine.h"
#include "platform/text/GlyphAtlas.h"
#include "platform/text/Text.h"

#include <nlohmann/json.hpp>
#include <set>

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
    {"Myriad Pro Regular", "Andika"},
    {"Myriad Pro Bold", "Andika Bold"},
    {"Myriad Pro Light", "Andika"},
    {"Myriad Pro Semibold", "Andika Bold"},
    {"_serif", "Andika"},
    {"_sans", "Andika"},
};

struct Substitute {
    const char* code; // of a network or a language
    const char* face; // * for every face
    const char* by;
};
constexpr Substitute BY_PLATFORM[] = {
    {"dr", "Dereza", "Myriad Pro"},
    {"dr", "Dereza Bold", "Myriad Pro"},
    {"dr", "Dereza Light", "Myriad Pro"},
    {"dr", "Dereza Semibold", "Myriad Pro Light"},
};
constexpr Substitute BY_LANGUAGE[] = {{"ja", "*", "_serif"}};

// Where Android and Linux keep faces with asian letters, from the root of the disk; the best one first.
constexpr std::pair<const char*, const char*> DEVICE_FACES[] = {
    {"_sans", "system/fonts/NotoSansCJK-Regular.ttc"},
    {"_sans", "usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc"},
    {"_sans", "usr/share/fonts/truetype/droid/DroidSansFallbackFull.ttf"},
    {"_serif", "system/fonts/NotoSerifCJK-Regular.ttc"},
    {"_serif", "usr/share/fonts/opentype/noto/NotoSerifCJK-Regular.ttc"},
    {"_serif", "usr/share/fonts/truetype/droid/DroidSansFallbackFull.ttf"},
};

std::vector<std::string> embeddedFaces;

// They are large, so they are opened only when first needed. Without them an embedded face stands in.
const std::set<std::string>& openDeviceFaces() {
    // The static runs its lambda at the first call and never again, so a disk without these files
    // is searched once and the empty set is kept.
    static const std::set<std::string> opened = [] {
        const Folder disk("/", Machine::current().clock);
        std::set<std::string> names;
        // A name is taken by the first of its rows that exists and registers; a row that fails
        // leaves the name free for the next one.
        for (const auto& [name, path] : DEVICE_FACES)
            if (!names.contains(name) && disk.exists(path) &&
                fonts::registerFace(name, disk.read(path).value_or(Bytes())))
                names.insert(name);
        return names;
    }();
    return opened;
}

const char* findSubstitute(std::span<const Substitute> table, const std::string& code,
                           const std::string& face) {
    // The first matching row wins, and names are compared exactly: for "dr", "Dereza Bold" gives
    // "Myriad Pro", but "dereza bold" gives nullptr.
    for (const Substitute& row : table)
        if (code == row.code && (std::string_view(row.face) == "*" || face == row.face))
            return row.by;
    return nullptr;
}

}

void registerBitmapFonts() {
    for (std::string name : {DEREZA_BOLD_FONT, DEREZA_BOLD_FIGURES_FONT}) {
        auto& folder = Machine::current().install;
        auto letters = folder.readText("embedded/" + name + ".fnt");
        auto texture = embeddedTexture(folder, name + ".png");
        if (!texture || !letters || !fonts::registerBitmapFont(name, texture, *letters))
            Log::error(LOG, "FontProvider", "the picture font", name, "can't be read");
    }
}

void registerEmbedFonts() {
    auto& folder = Machine::current().install;
    auto list = parseJson(folder.read("embedded/fonts.json").value_or(Bytes()), "embedded/fonts.json");
    // Without a readable list the function ends here, before the aliases and the hook are set.
    if (!list)
        return;
    embeddedFaces.clear();
    for (JsonReader face : JsonReader(*list, "embedded/fonts.json").list()) {
        std::string name = face.text("name");
        fonts::Rim rim{static_cast<float>(face.number("rimWidth", 0)),
                       static_cast<Color>(face.integer("rim", 0))};
        auto file = folder.read("embedded/" + face.text("file"));
        if (!file || !fonts::registerFace(name, std::move(*file), rim))
            Log::error(LOG, "FontProvider", "the face", name, "can't be read");
        else
            embeddedFaces.push_back(name);
    }
    // Aliases come after the faces, so a face from the list keeps its name and only names still
    // unknown are redirected.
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
    const LanguageManager* languages = SystemManager::getInstance()->languageManager();
    // Called for its effect alone: the device's faces have to be opened before a name such as
    // "_serif" is handed out for Japanese.
    if (languages && languages->isAsian())
        openDeviceFaces();
    // Only one step is taken, and the language goes first: on "dr", "Dereza" becomes "Myriad Pro"
    // in English but "_serif" in Japanese, whose row takes every face.
    const char* by =
        languages ? findSubstitute(BY_LANGUAGE, languages->currentLanguageCode(), name) : nullptr;
    if (!by)
        by = findSubstitute(BY_PLATFORM, AppConfig::socialNetwork(), name);
    return by ? by : name;
}

void setDefaultTextureFormat(const std::string& format) {
    GlyphAtlas::shared().packsPages = format == "bgraPacked4444";
}

std::vector<std::string> debugFontNameArray() {
    return embeddedFaces;
}

std::vector<std::string> debugDeviceFontNameArray() {
    // Asking for this list opens the device's faces if nothing has done so yet.
    std::vector<std::string> names = embeddedFaces;
    names.insert(names.end(), openDeviceFaces().begin(), openDeviceFaces().end());
    return names;
}

}
