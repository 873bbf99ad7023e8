// The game's log over the game, in every build. Typing 909 on a keyboard shows and hides it; in a
// developer's build so does Alt or Shift with D or L. Its menu hides kinds of lines, saves them and opens the
// list of dialogs; the square in its corner resizes it.
#pragma once

#include "core/Log.h"
#include "developer/console/DialogsList.h"

#include <array>
#include <deque>

class LogView;
class Quad;
class Stage;
struct Key;

class DebugConsole : public Log::Console {
public:
    static constexpr size_t MOST_LINES = 2000; // the latest

    struct Style {
        float menuFontSize = 14, traceFontSize = 12;
        float controlSize = 10; // the scroll bar's width
        float scalerSize = 10;
    };

    DebugConsole(Stage& stage, std::string toggleKeys);
    ~DebugConsole() override { setVisible(false); }

    bool allowsDialogsList = true;

    void write(int priority, const std::string& line) override;
    std::string text() const override;
    void setVisible(bool visible) override;
    bool isVisible() const { return _panel->parent() != nullptr; }

    void setStyle(const Style& style);
    void place(const Rect& area);
    void addMenu(std::string label, std::function<void()> action, std::string tooltip);
    DialogsList& dialogsList() { return *_dialogsList; }

private:
    struct Line {
        size_t kind;
        std::string text;
    };
    struct MenuEntry {
        std::string label;
        std::function<void()> action;
        std::string tooltip;
    };

    void keyDown(const Key& key);
    void buildMenu();
    void layOut(float width, float height);
    void showLines();
    void toggleDialogsList();

    Stage& _stage;
    std::string _toggleKeys, _typed;
    std::deque<Line> _lines;
    std::array<bool, 4> _isKindHidden{};
    bool _hasNewLines = false;
    Style _style;
    std::vector<MenuEntry> _addedEntries;
    std::shared_ptr<Container> _panel, _menu;
    std::shared_ptr<Quad> _ground, _scaler;
    std::shared_ptr<LogView> _view;
    std::shared_ptr<DialogsList> _dialogsList;
    std::vector<Listener> _listeners;
    Listener _frames; // only while it is shown
};
