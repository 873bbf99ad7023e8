// Every drawn dialog, panel and screen, in every language: words are not squeezed or cut off, buttons don't
// cover each other, and dialogs fit into every window. The words in a drawing are those of an English text,
// or of the longest where several may stand there; so its translations are known.
#include "framework/RealContent.h"
#include "platform/text/Text.h"
#include "platform/text/TextLayout.h"
#include "tools/Languages.h"

#include <fstream>
#include <pugixml.hpp>

namespace {

constexpr float SMALLEST = 0.6f; // of the drawn size of letters
constexpr float SHADOW = 0.1f;   // of a button's size; it may lie on others

using Texts = std::map<std::string, std::string>;

const Texts& textsOf(const std::string& language) {
    static std::map<std::string, Texts> read;
    const auto [found, isNew] = read.try_emplace(language);
    if (isNew) {
        std::ifstream file("content/texts/" + language + ".json");
        found->second = Json::parse(file).get<Texts>();
        if (language != "en") // whose words stand in for those that are missing
            found->second.insert(textsOf("en").begin(), textsOf("en").end());
    }
    return found->second;
}

// Numbers and counts such as "x5" are the same everywhere, and so are the short name of a language and a
// sticker that stays hidden.
bool isSameEverywhere(const std::string& words) {
    std::string number = words.substr(words.starts_with("x"));
    if (const size_t currency = number.find("USD"); currency != std::string::npos)
        number.erase(currency, 3);
    return words == "EN" || words == "SALE" || std::ranges::none_of(number, [](unsigned char letter) {
               return letter > 127 || std::isalpha(letter);
           });
}

// What stands for "{0}" or behind the text, such as the 12 of "Level 12". None where the words differ.
std::optional<std::string> valueIn(const std::string& words, const std::string& text) {
    const size_t place = std::min(text.find("{0}"), text.size());
    const std::string before = text.substr(0, place), after = text.substr(std::min(place + 3, text.size()));
    if (words.size() < before.size() + after.size() || !words.starts_with(before) || !words.ends_with(after))
        return std::nullopt;
    std::string value = words.substr(before.size(), words.size() - before.size() - after.size());
    return isSameEverywhere(value) ? std::optional(value) : std::nullopt;
}

// Two values side by side, such as a sign and its number, count as one.
std::string withOneValue(std::string text) {
    const size_t place = text.find("{0}{1}");
    return place == std::string::npos ? text : text.erase(place + 3, 3);
}

// The drawn words in another language; none where no text says them.
std::optional<std::string> translated(const std::string& words, const Texts& english, const Texts& texts) {
    if (isSameEverywhere(words))
        return words;
    for (auto& [key, text] : english) {
        auto value = valueIn(words, withOneValue(text));
        auto found = texts.find(key);
        if (!value || found == texts.end())
            continue;
        std::string result = withOneValue(found->second);
        const size_t place = result.find("{0}");
        return place == std::string::npos ? result + *value : result.replace(place, 3, *value);
    }
    return std::nullopt;
}

// One drawn view in one window and one language.
struct Look {
    std::string name, language;
    const Texts &english = textsOf("en"), &texts = textsOf(language);
    std::vector<std::string> faults;

    void fault(const std::string& part, const std::string& problem) {
        faults.push_back(name + ": " + part + " (" + language + ") " + problem);
    }

    // Hides what the drawing hides, and says its words.
    void dress(pugi::xml_node drawing, const GUIView& view, const std::string& around = "") {
        for (pugi::xml_node node : drawing.children()) {
            std::string id = node.attribute("id").value();
            const bool isText = std::string_view(node.name()) == "text";
            auto part = view.getChildByPath(around + id.substr(id.rfind('.') + 1));
            if (id.empty() || !part) {
                dress(node, view, around);
                continue;
            }
            id = around + id.substr(id.rfind('.') + 1);
            if (std::string_view(node.attribute("visibility").value()) == "hidden")
                part->setVisible(false);
            if (auto* text = isText ? dynamic_cast<Text*>(part.get()) : nullptr)
                say(*text, id, drawnWords(node));
            dress(node, view, id + ".");
        }
    }

    static std::string drawnWords(pugi::xml_node text) {
        std::string words = text.text().get();
        for (pugi::xml_node line : text.children("tspan"))
            words += (words.empty() ? "" : " ") + std::string(line.text().get());
        return words;
    }

    void say(Text& text, const std::string& part, const std::string& words) {
        auto said = translated(words, english, texts);
        if (!said)
            fault(part, "says \"" + words + "\", which is no text of the game");
        text.setText(said.value_or(words));
        const TextLayout layout(text.text(), text.style(), text.boxWidth(), text.boxHeight());
        const int share = static_cast<int>(std::lround(100 * layout.size / text.style().size));
        if (layout.size < SMALLEST * text.style().size)
            fault(part, "shrinks to " + std::to_string(share) + " %: " + text.text());
        if (layout.bounds.width > text.boxWidth() + 2 || layout.bounds.height > text.boxHeight() * 1.2f + 2)
            fault(part, "is cut off: " + text.text());
    }

    struct Seen {
        std::string name;
        Rect bounds;        // on the stage
        std::string button; // that it belongs to
    };

    // Everything that is pressed or read.
    static void collect(const Container& container, std::vector<Seen>& seen, const std::string& button = "") {
        for (auto& child : container.children()) {
            if (!child->visible())
                continue;
            const std::string& name = child->name();
            const bool isButton = button.empty() && (name.starts_with("Btn") || name.starts_with("Button"));
            if (auto* text = dynamic_cast<Text*>(child.get()); text && !text->text().empty())
                seen.push_back({name, text->matrixTo(nullptr).map(text->textBounds()), button});
            if (isButton) {
                const Rect all = child->bounds(child->root());
                const Point shadow{all.width * SHADOW, all.height * SHADOW};
                seen.push_back({name,
                                {all.x + shadow.x, all.y + shadow.y, all.width - 2 * shadow.x,
                                 all.height - 2 * shadow.y},
                                name});
            }
            if (auto* inner = dynamic_cast<Container*>(child.get()))
                collect(*inner, seen, isButton ? name : button);
        }
    }

    void checkPlaces(const GUIView& view, const Rect& window, bool isWhole) {
        std::vector<Seen> seen;
        collect(view, seen);
        for (size_t first = 0; first < seen.size(); ++first) {
            auto& [name, bounds, button] = seen[first];
            if (isWhole && !(bounds.x >= window.x && bounds.y >= window.y &&
                             bounds.right() <= window.right() && bounds.bottom() <= window.bottom()))
                fault(name, "stands outside the window");
            for (size_t second = first + 1; second < seen.size(); ++second) {
                const bool isPart = !button.empty() && button == seen[second].button;
                if (!isPart && !bounds.intersected(seen[second].bounds).empty())
                    fault(name, "and " + seen[second].name + " cover each other");
            }
        }
    }
};

// Every view as it stands in a window of this size.
void lookAtViews(RealContent& game, int width, int height) {
    const bool isUpright = height > width;
    const std::string shape = std::to_string(width) + "x" + std::to_string(height);
    for (auto& entry : std::filesystem::recursive_directory_iterator("content/packs")) {
        const std::string name = entry.path().stem().string(), pack = entry.path().parent_path().filename();
        // A drawing for the other way of holding a phone.
        if (entry.path().extension() != ".svg" || !name.starts_with(pack) ||
            name.ends_with(isUpright ? 'H' : 'V'))
            continue;
        pugi::xml_document drawing;
        ASSERT_TRUE(drawing.load_file(entry.path().c_str()));
        auto view = game.build(name);
        ASSERT_TRUE(view) << name;
        // A layout that has a drawing of its own also holds those for a phone, which get their own turn.
        for (const char* way : {"H", "V"})
            if (const auto other = view->find(name + way))
                other->removeFromParent(true);
        for (const std::string& language : languagesOfTheGame()) {
            Look look{name + " in " + shape, language};
            look.dress(drawing.child("svg"), *view);
            // The places of screens are set by code, at the edges of the window.
            look.checkPlaces(*view, {0, 0, float(width), float(height)}, name.starts_with("Popup"));
            for (auto& fault : look.faults)
                ADD_FAILURE() << fault;
            if (!look.faults.empty())
                StageForTests::save(game.stage->picture(), name + "_" + shape + "_" + language);
        }
        view->removeFromParent(true);
    }
}

}

TEST(DrawnViews, HaveRoomForEveryLanguageInEveryWindow) {
    RealContent game(1024, 768);
    for (auto [width, height] : {std::pair(1024, 768), std::pair(1280, 720), std::pair(768, 1024)}) {
        game.stage->resizeWindow(width, height);
        game.stage.wait(0.5);
        ASSERT_EQ(game.systemManager.resizeManager()->stageWidth(), width);
        lookAtViews(game, width, height);
    }
}
