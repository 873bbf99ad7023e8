// A command panel: tabs with buttons, toggles and input boxes that code registers by name, in a window that
// can be dragged. Whoever wants one adds it to the stage.
//
//     panel->addToggle(CP::COMMON, "slow motion", false, [](const CP::Element& toggle) { ... });
#pragma once

#include "developer/widgets/LabelButton.h"

class Quad;
class TextInput;

class CP : public Container {
public:
    static constexpr float MARGIN = 2;
    static constexpr Color COLOR = 0x888800, BG_COLOR = 0x000000;
    static constexpr const char *COMMON = "common", *DEBUG = "debug", *SHOP = "shop", *VIRAL = "viral",
                                *DIALOGS = "dialogs", *LEVEL = "level";

    struct Element;
    // Takes the element that was clicked, or nothing.
    struct Callback : std::function<void(const Element&)> {
        using function::function;
        template <std::invocable Plain>
        Callback(Plain plain) : function([plain](const Element&) { plain(); }) {}
    };
    enum class Type { BUTTON, TOGGLE, INPUT, LINE_BREAK };
    struct Element {
        std::string name;
        Type type = Type::BUTTON;
        bool isOn = false; // a toggle's value
        std::string text;  // an input's value
        int size = 4;      // an input's width in characters
        Color color = COLOR;
        Callback callback;
        std::string tab;
    };

    // `defaultCallback` serves the elements that have none.
    explicit CP(Callback defaultCallback = {});
    static std::shared_ptr<LabelButton> buttonFactory(std::string label, Color color,
                                                      std::function<void()> clicked, float inset = 0);

    void setSize(float width, float height);
    const std::string& currentTab() const { return _currentTab; }
    void addTab(const std::string& tab);
    void clearTab(const std::string& tab);  // what is shown stays until the tab is shown again
    void removeTab(const std::string& tab); // the common one stays
    void showTab(std::string tab);

    // Nothing happens for a tab or an element that isn't there. Of several with one name the first is found.
    void addElement(const std::string& tab, Element element);
    void updateElement(const std::string& tab, const std::string& name,
                       const std::function<void(Element&)>& change);
    std::shared_ptr<Element> getElement(const std::string& tab, const std::string& name);

    void nextLine(const std::string& tab) { addElement(tab, {.type = Type::LINE_BREAK}); }
    void addButton(const std::string& tab, std::string name, Callback callback = {}, Color color = COLOR);
    void addToggle(const std::string& tab, std::string name, bool isOn = false, Callback callback = {},
                   Color color = COLOR);
    void addInput(const std::string& tab, std::string name, std::string text, int size = 4,
                  Callback callback = {}, Color color = COLOR);

private:
    struct Tab {
        std::string name;
        std::vector<std::shared_ptr<Element>> commands;
    };

    Tab* findTab(const std::string& name);
    void drawTabBar();
    std::shared_ptr<DisplayObject> createItem(const Element& element);
    std::shared_ptr<DisplayObject> createInput(const Element& element);
    void run(const std::string& name, const std::function<void(Element&)>& takeValue);

    Callback _defaultCallback;
    std::vector<Tab> _tabs;
    std::string _currentTab = COMMON;
    std::shared_ptr<Quad> _ground;
    std::shared_ptr<Container> _tabBar, _elementArea;
    Listener _drag;
};
