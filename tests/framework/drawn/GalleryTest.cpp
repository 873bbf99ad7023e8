// Every widget on one screen, made of the game's own drawings, with a dialog over all of it. Its pictures lie
// beside the test program: look at them after a change of a widget or of the paper.
#include "framework/RealContent.h"
#include "framework/widgets/CheckBox.h"
#include "framework/widgets/ItemList.h"
#include "framework/widgets/Pager.h"
#include "framework/widgets/SearchText.h"
#include "platform/display/Image.h"

#include <numbers>

namespace {

constexpr Color CREAM = 0xfff3d6, BROWN = 0x5b2b1b, SAND = 0xd9b57c;
// The room one sheet takes before the whole gallery is scaled. Two columns and two rows make it
// 2000 by 1250 with the title's 170 on top, one column and four rows make it 1000 by 2330.
constexpr Point SHEET{1000, 540};

using Parts = std::vector<std::shared_ptr<DisplayObject>>;

// Hands back the part it was given, so that calls nest inside group(). A part placed without a
// name gets an empty one, whatever it was called before.
template <class Part>
std::shared_ptr<Part> at(Point place, std::shared_ptr<Part> part, const char* name = "") {
    part->setPosition(place);
    part->setName(name);
    return part;
}

// The order of the parts matters: later ones lie over earlier ones, which field() and the pictures
// in front of their cells rely on.
std::shared_ptr<Container> group(const Parts& parts) {
    auto made = std::make_shared<Container>();
    for (auto& part : parts)
        made->add(part);
    return made;
}

std::shared_ptr<Text> words(Point size, const std::string& text, float letters, Color color = BROWN,
                            const char* face = "Comfortaa Bold", AlignX align = AlignX::CENTER) {
    return std::make_shared<Text>(size.x, size.y, text, TextStyle{face, letters, color, false, align});
}

// A sunken strip to write on.
std::shared_ptr<Container> field(float width) {
    // The cream quad starts 5 lower and is 5 shorter, so both end at 84 and only a sand edge at
    // the top stays in sight.
    return group(
        {std::make_shared<Quad>(width, 84, SAND), at({0, 5}, std::make_shared<Quad>(width, 79, CREAM))});
}

// Has no view of its own. The list's onItemInitialize in addList() must give it one that holds a
// text called "name".
struct FriendRow : BaseItem<std::string> {
    void refreshData() override { text("name").setText(*dataProvider()); }
};

// Opens changeState to addButtons(), which puts each button into a state without any pointer on
// it.
struct ButtonInState : ZButton {
    using ZButton::changeState;
};

// Shows the spinner at a place of the caller's choice. The container has to be set before
// doShow().
struct Pinwheel : Spinner {
    Pinwheel() {
        setViewClassName("SpinnerAnimation");
        viewOptions.isScale = isCenter = isShowTweenEnabled = false;
    }
    void showIn(std::shared_ptr<Container> place) {
        setViewContainer(std::move(place));
        doShow();
    }
};

// Carries nothing: its type alone leads show() to the dialog that was bound for it.
struct Message {};
struct MessageDialog : DialogFor<Message> {
    MessageDialog() { setViewClassName("PopupsPack_2.PopupErrorServer"); }
    // Replaces the words that the drawing came with. A dot in a name leads into a part, so
    // "BtnOk.txt" is the text within the button.
    void assignView() override {
        attach<ZButton>("BtnOk").click([this] { hide(); });
        text("tfTitle").setText("A dialog");
        text("txt").setText("It lies over everything, and nothing beneath it can be touched.");
        text("BtnOk.txt").setText("OK");
    }
};

// Builds the whole scene in its constructor and keeps hold of what the test touches later: the
// buttons, the text input and the widgets behind the views.
struct Gallery : RealContent {
    Gallery(int width, int height) : RealContent(width, height) {
        room = load("ScreenGameBg");
        gems = load("GameFieldPack");
        auto background = room->getImage("ImageScreenGameBg");
        // The larger of the two ratios covers the window in both directions; the smaller would
        // leave a strip bare.
        background->setScale(
            std::max(float(width) / background->width(), float(height) / background->height()));
        systemManager.screensLayer()->add(background);
        systemManager.screensLayer()->add(all);

        // A wide window gets two columns and two rows, an upright or square one a single column of
        // four.
        const int columns = width > height ? 2 : 1, rows = 4 / columns;
        const Point size{SHEET.x * float(columns), 170 + SHEET.y * float(rows)};
        // The text box begins at 100 and is 760 wide, so its middle is at 480; taking that from
        // half the width centres the title.
        all->add(at({size.x / 2 - 480, 0},
                    group({picture("title_bg"), at({100, 20}, words({760, 120}, "The prop room", 64, CREAM,
                                                                    "Comfortaa Bold Red"))})));
        const std::function<void(Container&)> FILL[] = {
            [this](Container& sheet) { addButtons(sheet); }, [this](Container& sheet) { addPages(sheet); },
            [this](Container& sheet) { addFields(sheet); }, [this](Container& sheet) { addList(sheet); }};
        for (int index = 0; index < 4; ++index) {
            auto sheet = group({picture("SheetLow")});
            // Fills the grid row by row: with two columns, sheet 2 comes to column 0 of row 1, at
            // (0, 710).
            sheet->setPosition({SHEET.x * float(index % columns), 170 + SHEET.y * float(index / columns)});
            all->add(sheet);
            FILL[index](*sheet);
        }
        // The smaller ratio lets everything fit, and 0.97 leaves a margin. At 1024 by 768 that is
        // 0.512 * 0.97, about 0.497. The position is worked out from this scale, so it has to come
        // second.
        all->setScale(std::min(float(width) / size.x, float(height) / size.y) * 0.97f);
        all->setPosition((Point{float(width), float(height)} - size * all->scaleX()) * 0.5f);
    }

    // With a size, the longer side gets that length and the proportions stay; 0 leaves the picture
    // as it was drawn.
    std::shared_ptr<Image> picture(const char* name, float size = 0) {
        auto image = gems->getImage(name);
        EXPECT_TRUE(image) << name;
        if (size > 0)
            image->setScale(size / std::max(image->width(), image->height()));
        return image;
    }

    template <class Widget>
    Widget& show(Container& sheet, Point place, const std::shared_ptr<DisplayObject>& view) {
        sheet.add(at(place, view));
        auto widget = makeComponent<Widget>();
        widget->setViewObject(view);
        // Keeps the widget alive after this call, as the caller gets only a reference to it.
        widgets.push_back(widget);
        return *widget;
    }

    // The label starts out empty; addButtons() fills it through the button's setText().
    std::shared_ptr<Container> button(const char* paper, const char* face) {
        return group({picture(paper), at({50, 16}, words({320, 104}, "", 46, CREAM, face), "label")});
    }

    void addButtons(Container& sheet) {
        const struct {
            const char *paper, *face, *label;
        } BUTTONS[] = {{"ButtonGreen", "Comfortaa Bold Green", "Play"},
                       {"ButtonGreen", "Comfortaa Bold Green", "Pointed at"},
                       {"ButtonBlue", "Comfortaa Bold Blue", "Pressed"},
                       {"ButtonRed", "Comfortaa Bold Red", "Not now"}};
        // The number of a state is also its row in BUTTONS, so there must be a row for each state.
        // State 3 stands at (505, 270), the lower right.
        for (int state = 0; state < ZButton::STATES; ++state) {
            auto& [paper, face, label] = BUTTONS[state];
            auto& made = show<ButtonInState>(sheet, {75.0f + 430 * (state % 2), 90.0f + 180 * (state / 2)},
                                             button(paper, face));
            made.setText(label);
            made.changeState(state);
            buttons.push_back(made.viewObject());
        }
    }

    void addPages(Container& sheet) {
        auto arrow = [&](float turned) {
            auto icon = picture("IconPlay", 60);
            // The pivot moves to the icon's middle first, so that half a turn flips the arrow on
            // the spot instead of swinging it round a corner.
            icon->setPivot(icon->ownBounds().center());
            icon->setRotation(turned);
            return group({picture("ButtonBlue", 200), at({100, 32}, icon)});
        };
        auto dots = group({});
        // Each dot holds both stars at the same place; setDots() below is told their names. There
        // are as many dots as pages.
        for (int dot = 0; dot < 3; ++dot)
            dots->add(at({float(dot) * 70, 0}, group({at({0, 0}, picture("IconStar", 60), "on"),
                                                      at({0, 0}, picture("IconStarEmpty", 60), "off")})));
        auto pages = group({std::make_shared<Quad>(540, 180, 0xf3dcae)});
        auto& pager = show<Pager>(sheet, {0, 0},
                                  group({at({230, 90}, pages, "container"),
                                         at({100, 360}, arrow(std::numbers::pi_v<float>), "prev"),
                                         at({700, 360}, arrow(0), "next"), at({400, 370}, dots)}));
        pager.container().setPageFactory([this](int page, const Rect&) {
            auto made = group({});
            for (int gem = 0; gem < 3; ++gem) {
                // Six pictures serve all pages: page 1 takes 3 to 5, and page 2 begins again at 0.
                // Three cells of 180 fill the 540 of the quad behind them.
                const std::string name = "entity_" + std::to_string((page * 3 + gem) % 6);
                made->add(at({180.0f * float(gem), 0}, picture("cell_1", 180)));
                made->add(at({180.0f * float(gem) + 10, 10}, picture(name.c_str(), 160)));
            }
            return made;
        });
        pager.container().setPagesCount(3);
        pager.container().refreshPages();
        pager.setDots(dots, "on", "off");
        pager.container().changePage(2, true);
    }

    void addFields(Container& sheet) {
        const char* LABELS[] = {"Music", "Sound", "Letters"};
        for (int index = 0; index < 3; ++index) {
            // The tick is 92 in size on a box of 84 and sits 8 higher, so it reaches over the
            // edge.
            auto box = group({std::make_shared<Quad>(84, 84, SAND),
                              at({5, 5}, std::make_shared<Quad>(74, 74, CREAM)),
                              at({2, -8}, picture("IconCheck", 92), "check")});
            auto& made = show<CheckBox>(sheet, {80, 80 + 130.0f * float(index)}, box);
            // The middle box stays empty, so that both looks are in the picture.
            made.setChecked(index != 1);
            sheet.add(at({190, 80 + 130.0f * float(index)},
                         words({230, 84}, LABELS[index], 44, BROWN, "Andika", AlignX::LEFT)));
        }
        sheet.add(at({450, 80}, field(470)));
        // 40 narrower than its field and placed 20 further in, which leaves the same margin on
        // both sides.
        auto name = std::make_shared<TextInput>(430, 74, TextStyle{"Andika", 44, BROWN, false, AlignX::LEFT});
        name->setText("Puss in Boots");
        sheet.add(at({470, 85}, name));
        input = name.get();
        sheet.add(at({450, 210}, field(470)));
        show<SearchText>(sheet, {470, 215}, words({430, 74}, "Search", 44, 0xa98a60, "Andika", AlignX::LEFT));
        auto place = at({620, 330}, group({}));
        sheet.add(place);
        pinwheel.showIn(place);
    }

    void addList(Container& sheet) {
        // Has to be set before the data, since it gives the rows their views. It runs after
        // addList() has returned too, if the list makes a row then, so it holds the sheet itself
        // and no local variable.
        list.onItemInitialize = [this, &sheet](FriendRow& row) {
            // Counts the rows made so far, which works because each call adds one at its end. Row
            // 0 gets entity_2 and one full star, row 2 gets entity_4 and three.
            const int index = static_cast<int>(rows.size());
            auto view =
                group({std::make_shared<Quad>(840, 104, SAND),
                       at({0, 4}, std::make_shared<Quad>(840, 100, 0xe5c58f)),
                       at({20, 9}, picture(("entity_" + std::to_string(index + 2)).c_str(), 86)),
                       at({130, 10}, words({470, 84}, "", 44, BROWN, "Andika", AlignX::LEFT), "name")});
            for (int star = 0; star < 3; ++star)
                view->add(at({610 + 74.0f * float(star), 17},
                             picture(star > index ? "IconStarEmpty" : "IconStar", 70)));
            sheet.add(view);
            row.setViewObject(view);
            rows.push_back(view);
        };
        // A step of 125 leaves 21 between rows that are 104 high; the third ends at 420, still on
        // the sheet of 540.
        list.isHorizontal = false;
        list.itemStartX = 80;
        list.itemStartY = 66;
        list.itemDeltaY = 125;
        list.setDataProvider({"Nif-Nif", "Little Red Riding Hood", "Puss in Boots"});
    }

    Pack room, gems;
    std::shared_ptr<Container> all = std::make_shared<Container>();
    std::vector<std::shared_ptr<Component>> widgets;
    std::vector<std::shared_ptr<DisplayObject>> buttons;
    std::vector<std::shared_ptr<Container>> rows;
    // Not owned: the sheet holds the input, and the test gives it the focus.
    TextInput* input = nullptr;
    Pinwheel pinwheel;
    // Declared after rows and thus destroyed before it, as its callback uses rows.
    ItemList<FriendRow, std::string> list;
};

class WidgetGallery : public testing::TestWithParam<std::pair<int, int>> {};

}

// Saves two pictures for a person to judge. What it checks by itself is that the dialog is up and
// that no warning or error was logged.
TEST_P(WidgetGallery, IsGoodToLookAt) {
    auto [width, height] = GetParam();
    const std::string shape = std::to_string(width) + "x" + std::to_string(height);
    Gallery game(width, height);
    game.dialogs().bind<MessageDialog>();
    game.settle();
    // A real pointer rests on the first button, besides the states that were set by hand.
    game.stage->touch(0, TouchPhase::HOVER, StageForTests::middle(*game.buttons[0]));
    game.stage.wait(0.6); // the pager's buttons rest for a moment
    game.input->focus();
    game.stage.wait(0.1);
    StageForTests::save(game.stage->picture(), "gallery_" + shape);

    game.dialogs().show(Message{});
    // Sixty steps of 0.05 give the dialog 3 seconds to load and to finish its entrance.
    for (int step = 0; step < 60; ++step) {
        game.settle();
        game.stage.wait(0.05);
    }
    StageForTests::save(game.stage->picture(), "gallery_" + shape + "_dialog");
    // Without a current dialog the first half is false, so the test fails here instead of reaching
    // through a null pointer.
    EXPECT_TRUE(game.dialogs().currentDialog() && game.dialogs().currentDialog()->isShown());
    for (auto& line : game.logged.lines)
        EXPECT_TRUE(line.find("[WARN]") == std::string::npos && line.find("[ERROR]") == std::string::npos)
            << line;
}

// The three windows cover both layouts, two columns and one. The names hold only letters and
// digits, as GoogleTest allows no signs such as a dash in them.
INSTANTIATE_TEST_SUITE_P(
    Windows, WidgetGallery, testing::Values(std::pair(1024, 768), std::pair(1280, 720), std::pair(768, 1024)),
    [](auto& info) { return std::to_string(info.param.first) + "x" + std::to_string(info.param.second); });
