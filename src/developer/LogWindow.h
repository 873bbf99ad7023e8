// The game's log over the game. The bar moves the window, hides kinds of lines and keeps the log in a file; a
// drag over the lines scrolls them. At its end it follows what is written.
#pragma once

#include "core/Log.h"
#include "platform/display/Container.h"

#include <array>
#include <deque>

class LabelButton;
class Quad;
class Stage;
class Text;

class LogWindow : public Log::Console {
public:
    static constexpr size_t MOST_LINES = 5000; // the latest

    explicit LogWindow(Stage& stage);
    ~LogWindow() override;

    void write(int priority, const std::string& line) override;
    std::string text() const override;
    void setVisible(bool visible) override;
    bool isVisible() const { return _window != nullptr; }

private:
    struct Line {
        size_t kind;
        std::string text;
    };

    void build();
    void addBar(float width);
    void placeOnStage(Point position);
    void showLines();
    void scroll(float distance);
    void save() const;

    Stage& _stage;
    std::deque<Line> _lines;
    std::array<bool, 4> _isKindHidden{};
    std::shared_ptr<Container> _window; // none while it is hidden
    std::vector<std::shared_ptr<Text>> _rows;
    float _scrolled = 0; // rows from the end
    bool _isChanged = false;
    std::vector<Listener> _listeners;
    Listener _frame, _resize;
};
