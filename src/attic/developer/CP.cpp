/*
 * Builds a panel of tabs, each with a list of buttons, toggles, inputs and line breaks. The lists
 * are the lasting state; the items on screen are made from them anew whenever `showTab` runs. A
 * click goes by name through `run`, which stores the new value in the element and then calls its
 * callback or the default one. Since `run` uses `shared_from_this`, the panel must be owned by a
 * shared pointer before anything is clicked.
 */
#include "attic/developer/CP.h"

#include "developer/widgets/Dragging.h"
#include "platform/text/TextInput.h"

namespace {

// Places things from left to right, and on in the next row where the width is used up.
struct Flow {
    float width;
    float x = 0, y = 0, rowHeight = 0;

    void place(DisplayObject& item) {
        rowHeight = std::max(rowHeight, item.height());
        if (x + item.width() > width) {
            breakLine();
            rowHeight = item.height();
        }
        item.setPosition({x, y});
        x += item.width() + CP::MARGIN;
    }
    void breakLine() {
        x = 0;
        // Takes the row's height and resets it in one step, so a second break in a row moves down
        // by the margin alone.
        y += std::exchange(rowHeight, 0) + CP::MARGIN;
    }
};

std::string toggleLabel(const CP::Element& toggle) {
    return (toggle.isOn ? "[+]" : "[-]") + toggle.name;
}

}

// `_ground` must be initialised before `_drag`, which dereferences it. `setSize` comes last
// because it draws the tabs into the containers.
CP::CP(Callback defaultCallback)
    : _defaultCallback(std::move(defaultCallback)),
      _tabs{{COMMON}},
      _ground(std::make_shared<Quad>(1, 1, BG_COLOR)),
      _tabBar(std::make_shared<Container>()),
      _elementArea(std::make_shared<Container>()),
      _drag(dragBy(*_ground, *this)) {
    _ground->setAlpha(0.7F);
    add(_ground);
    add(_tabBar);
    add(_elementArea);
    setSize(100, 100);
}

std::shared_ptr<LabelButton> CP::buttonFactory(std::string label, Color color, std::function<void()> clicked,
                                               float inset) {
    return std::make_shared<LabelButton>(
        std::move(label), ButtonLook{.color = color, .inset = inset, .cornerRadius = 2}, std::move(clicked));
}

void CP::setSize(float width, float height) {
    // The ground is resized first, because the rows are wrapped at its width.
    _ground->resize(width, height);
    showTab(_currentTab);
}

// ---- Tabs

CP::Tab* CP::findTab(const std::string& name) {
    const auto found = std::ranges::find(_tabs, name, &Tab::name);
    return found == _tabs.end() ? nullptr : &*found;
}

void CP::addTab(const std::string& tab) {
    if (findTab(tab))
        return;
    _tabs.push_back({tab});
    drawTabBar();
}

// Empties the list without redrawing. Items still on screen find no element in `run`, so clicking
// them does nothing until the tab is shown again.
void CP::clearTab(const std::string& tab) {
    if (Tab* found = findTab(tab))
        found->commands.clear();
}

void CP::removeTab(const std::string& tab) {
    if (tab == COMMON || !findTab(tab))
        return;
    // `COMMON` cannot be removed, so it is there to fall back on when the open tab goes.
    const std::string next = tab == _currentTab ? COMMON : _currentTab;
    _tabs.erase(std::ranges::find(_tabs, tab, &Tab::name));
    showTab(next);
}

void CP::drawTabBar() {
    constexpr float GAP_BELOW = 4;
    _tabBar->removeAll(true);
    Flow flow{_ground->width()};
    for (const Tab& tab : _tabs) {
        // The name is captured as a copy, since the button outlives the loop and perhaps the tab.
        const auto button = buttonFactory(tab.name, 0x446688, [this, name = tab.name] { showTab(name); });
        button->setAlpha(tab.name == _currentTab ? 1 : 0.7F);
        flow.place(*button);
        _tabBar->add(button);
    }
    // `flow.y` is the top of the last row, so its height is added to get below all rows of tabs.
    _elementArea->setY(flow.y + flow.rowHeight + GAP_BELOW);
}

// Takes the name by value because `setSize` passes `_currentTab` itself. It is stored before the
// bar is drawn, which marks the open tab by it. An unknown name leaves the element area empty.
void CP::showTab(std::string tab) {
    _currentTab = std::move(tab);
    drawTabBar();
    _elementArea->removeAll(true);
    const Tab* shown = findTab(_currentTab);
    if (!shown)
        return;
    Flow flow{_ground->width()};
    for (const auto& element : shown->commands) {
        if (element->type == Type::LINE_BREAK) {
            flow.breakLine();
            continue;
        }
        const auto item = createItem(*element);
        item->setName(element->name);
        flow.place(*item);
        _elementArea->add(item);
    }
}

// ---- Elements

std::shared_ptr<DisplayObject> CP::createItem(const Element& element) {
    if (element.type == Type::INPUT)
        return createInput(element);
    // The button is alive for as long as its click runs, also when a callback redraws the tab.
    const auto self = std::make_shared<LabelButton*>();
    const auto flip = [self](Element& toggle) {
        // `run` hands over each element of that name, and one of them may be of another kind.
        if (toggle.type != Type::TOGGLE)
            return;
        toggle.isOn = !toggle.isOn;
        (*self)->setLabel(toggleLabel(toggle));
    };
    const auto button = buttonFactory(element.type == Type::TOGGLE ? toggleLabel(element) : element.name,
                                      element.color, [this, name = element.name, flip] { run(name, flip); });
    *self = button.get();
    return button;
}

std::shared_ptr<DisplayObject> CP::createInput(const Element& element) {
    // Is never shown; it measures the box. A size of 4 measures "0000", and a size of 0 or less
    // still gives room for one digit.
    const auto zeros = buttonFactory(std::string(std::max(1, element.size), '0'), 0, [] {});
    const auto box = std::make_shared<TextInput>(zeros->width(), zeros->height(),
                                                 TextStyle{.font = ButtonLook::MONOSPACE,
                                                           .size = ButtonLook().fontSize,
                                                           .color = 0xffffff,
                                                           .alignX = AlignX::LEFT});
    box->setText(element.text);
    const auto button = buttonFactory(element.name, element.color, [this, name = element.name, box] {
        // The text is read at the click, not when the box is made, and the same copy goes to each
        // input of that name.
        run(name, [text = box->text()](Element& input) {
            if (input.type == Type::INPUT)
                input.text = text;
        });
    });
    button->setX(zeros->width());
    const auto ground =
        std::make_shared<Quad>(zeros->width() + button->width(), button->height(), element.color);
    ground->setAlpha(0.5F);

    auto group = std::make_shared<Container>();
    group->add(ground);
    group->add(box);
    group->add(button);
    return group;
}

// Over a copy of the list, because a callback may clear or remove the tab.
void CP::run(const std::string& name, const std::function<void(Element&)>& takeValue) {
    // A callback may drop the last other reference to the panel while the loop still needs it.
    const auto keptAlive = shared_from_this();
    const Tab* shown = findTab(_currentTab);
    for (const auto& element : shown ? shown->commands : decltype(shown->commands)()) {
        if (element->name != name)
            continue;
        // The value is stored first, so the callback already sees the new state or text. Elements
        // that share a name are all run, in the order of the list.
        takeValue(*element);
        // Calls a copy of the callback, because the callback may replace the one in its own
        // element while it runs.
        if (const Callback callback = element->callback ? element->callback : _defaultCallback)
            callback(*element);
    }
}

// An element for an unknown tab is dropped, so call `addTab` first. Adding to the open tab redraws
// it, which makes its items anew.
void CP::addElement(const std::string& tab, Element element) {
    Tab* found = findTab(tab);
    if (!found)
        return;
    element.tab = tab;
    found->commands.push_back(std::make_shared<Element>(std::move(element)));
    if (tab == _currentTab)
        showTab(tab);
}

// Changes the first element of that name and redraws if its tab is open. A change made directly
// through `getElement` is not drawn until the tab is next shown.
void CP::updateElement(const std::string& tab, const std::string& name,
                       const std::function<void(Element&)>& change) {
    const auto element = getElement(tab, name);
    if (!element)
        return;
    change(*element);
    if (tab == _currentTab)
        showTab(tab);
}

std::shared_ptr<CP::Element> CP::getElement(const std::string& tab, const std::string& name) {
    if (const Tab* found = findTab(tab))
        for (const auto& element : found->commands)
            if (element->name == name)
                return element;
    return nullptr;
}

// With an empty callback, here and in the two methods below, a click goes to the default callback.
void CP::addButton(const std::string& tab, std::string name, Callback callback, Color color) {
    addElement(tab, {.name = std::move(name), .color = color, .callback = std::move(callback)});
}

void CP::addToggle(const std::string& tab, std::string name, bool isOn, Callback callback, Color color) {
    addElement(tab, {.name = std::move(name),
                     .type = Type::TOGGLE,
                     .isOn = isOn,
                     .color = color,
                     .callback = std::move(callback)});
}

void CP::addInput(const std::string& tab, std::string name, std::string text, int size, Callback callback,
                  Color color) {
    addElement(tab, {.name = std::move(name),
                     .type = Type::INPUT,
                     .text = std::move(text),
                     .size = size,
                     .color = color,
                     .callback = std::move(callback)});
}
