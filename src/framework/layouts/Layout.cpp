/*
 * Turns the JSON of a drawing into a tree of parts that is constant once it is handed out. Reading
 * starts at the root and goes down by recursion, and for each part the small readers fill in its
 * matrix, its words and their filters. A key that is absent leaves a default, so a sparse drawing
 * is still a valid one. The reader at the root is asked for its verdict only after the whole tree
 * has been read, and then either the complete layout is returned or none.
 */
#include "framework/layouts/Layout.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "platform/basics/Json.h"

#include <nlohmann/json.hpp>

#include <numbers>

namespace {

constexpr float DEGREES = std::numbers::pi_v<float> / 180;
// Each level of parts is one more nested call of read, so this bounds the stack that a file can
// use up.
constexpr int DEEPEST = 64;

float number(const JsonReader& node, std::string_view key, double otherwise = 0) {
    return static_cast<float>(node.number(key, otherwise));
}

AlignX readAlign(const JsonReader& node) {
    std::string align = node.text("hAlign", "center");
    return align == "left" ? AlignX::LEFT : align == "right" ? AlignX::RIGHT : AlignX::CENTER;
}

// Text of nothing but blanks must be caught before substr, which throws for a start at npos. In "
// Arial\n" the first letter is at 1 and the last at 5, which gives a length of 5.
std::string withoutBorders(const std::string& text) {
    constexpr const char* SPACES = " \t\r\n";
    size_t first = text.find_first_not_of(SPACES);
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(SPACES) - first + 1);
}

// Only these two can lie under letters.
void readFilter(const JsonReader& node, Layout::Words& words) {
    // Only the end of the name is compared, so a package in front of it makes no difference.
    std::string kind = node.text("cn");
    bool isShadow = kind.ends_with("DropShadowFilter");
    if (!isShadow && !kind.ends_with("GlowFilter"))
        return;
    Layout::Glow glow{static_cast<Color>(node.integer("color", 0)), number(node, "alpha", 1),
                      number(node, "blurX", 6), number(node, "blurY", 6)};
    // Stays unset when the drawing is silent, so that a strength of 0 can be told from none.
    if (node.has("strength"))
        glow.strength = number(node, "strength");
    // Clamped while it is still a float, since converting a float that is too large for an int is
    // undefined. 2.7 becomes 2, and 40 becomes 15.
    glow.quality = static_cast<int>(std::clamp(number(node, "quality", 1), 0.0f, 15.0f));
    glow.overlap = {node.flag("inner", false), node.flag("knockout", false),
                    isShadow && node.flag("hideObject", false)};
    if (isShadow) {
        float distance = number(node, "distance", 4), angle = number(node, "angle", 45) * DEGREES;
        // With the defaults, 4 pixels at 45 degrees, the offset is about 2.83 on both axes.
        glow.offset = Point{distance * std::cos(angle), distance * std::sin(angle)};
    }
    words.filters.push_back(glow);
}

Layout::Words readWords(const JsonReader& node) {
    Layout::Words words;
    words.style = {.font = withoutBorders(node.text("fontName")),
                   .size = number(node, "fontSize", 12),
                   .color = static_cast<Color>(node.integer("textColor", 0)),
                   .bold = node.flag("bold", false),
                   .alignX = readAlign(node),
                   .leading = number(node, "leading")};
    for (const JsonReader& filter : node.list("filters"))
        readFilter(filter, words);
    return words;
}

Matrix readMatrix(const JsonReader& node) {
    // The defaults make up the identity matrix, so a drawing needs to name only what differs from
    // it.
    return {number(node, "a", 1), number(node, "b"),  number(node, "c"),
            number(node, "d", 1), number(node, "tx"), number(node, "ty")};
}

Layout read(const JsonReader& node, int depth) {
    Layout layout;
    layout.name = node.text("name", "");
    // The file has percentages: an x of 50 becomes 0.5, the middle of the part around it.
    layout.at = {number(node, "x") / 100, number(node, "y") / 100};
    layout.width = number(node, "width");
    layout.height = number(node, "height");
    layout.rotation = number(node, "r") * DEGREES;
    layout.uniqueScale = number(node, "uniqueScale");
    layout.isFlatten = node.flag("isFlatten", false);
    const bool isContainer = node.text("cn", "") == "gui::Container"; // whose matrix is its author's business
    // A part named actionZone is an empty place too, but unlike a container it keeps its matrix.
    layout.isEmptyPlace = isContainer || layout.name == "actionZone";
    if (node.has("m") && !isContainer)
        layout.matrix = readMatrix(node.object("m"));
    if (node.has("inject"))
        layout.isSmooth = std::ranges::count(node.texts("inject"), "TextureSmoothingNone") == 0;
    // The font name is what makes a part words. Without it, size or colour are not looked at.
    if (node.has("fontName"))
        layout.words = readWords(node);
    if (!node.has("c"))
        return layout;
    // The root has depth 0, so parts may lie 64 levels below it, but those may not have a list of
    // their own.
    if (depth == DEEPEST) {
        node.refuse("c", "no more than " + std::to_string(DEEPEST) + " parts inside each other");
        return layout;
    }
    for (const JsonReader& part : node.list("c")) {
        if (part.json().is_null()) // the end of the list
            break;
        layout.parts.push_back(read(part, depth + 1));
    }
    return layout;
}

}

std::shared_ptr<const Layout> Layout::fromJson(const Json& json, std::string_view fileName) {
    JsonReader reader(json, fileName);
    auto layout = std::make_shared<Layout>(read(reader, 0));
    // The reader can be content with JSON that is no object, so that is checked separately and has
    // its own message.
    if (reader.ok() && json.is_object())
        return layout;
    Log::error("framework.display.guiconstructor", TypeKey::of<Layout>(),
               reader.ok() ? std::string(fileName) + ": expected an object" : reader.problem());
    return nullptr;
}

float Layout::quality() const {
    // 0 and negative values both fall back to the device.
    return uniqueScale > 0 ? uniqueScale : Device::qualityCoeff();
}
