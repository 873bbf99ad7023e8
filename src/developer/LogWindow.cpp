/*
 * Keeps the latest lines of the log whether or not the window is open, and draws a few of them
 * into a fixed set of text rows. write only stores a line and marks a change; the next frame
 * redraws once, however many lines came. Showing, hiding and resizing all go through setVisible,
 * which takes the old window down and builds a new one. The lines, the scrolled distance and the
 * hidden kinds live outside the window and so survive this.
 */
#include "developer/LogWindow.h"

#include "core/DateUtil.h"
#include "developer/LabelButton.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"

namespace {

constexpr float WINDOW_HEIGHT = 200, TOP = 20, MARGIN = 5, BAR = 22, ROW = 15;

struct Kind {
    const char* name;
    Color color;
};
// The index is the kind that kindOf returns and the place in _isKindHidden, so the three must keep
// the same order and length.
constexpr Kind KINDS[] = {
    {"info", 0xa0a0a0}, {"log", 0xffffff}, {"warnings", 0xffaa00}, {"errors", 0xff4040}};

// Asks for the highest priority first, since an error also passes the lower limits.
size_t kindOf(int priority) {
    return priority >= Log::ERROR_PRIORITY  ? 3
           : priority >= Log::WARN_PRIORITY ? 2
           : priority >= Log::LOG_PRIORITY  ? 1
                                            : 0;
}

}

LogWindow::LogWindow(Stage& stage) : _stage(stage) {}

LogWindow::~LogWindow() {
    setVisible(false);
}

void LogWindow::write(int priority, const std::string& line) {
    _lines.push_back({kindOf(priority), line});
    // The oldest line goes when the limit is passed.
    if (_lines.size() > MOST_LINES)
        _lines.pop_front();
    // Below 1 the window is at the end and follows new lines. Above it, a new line at the end
    // needs one more row skipped; lines of a hidden kind take no row and don't count.
    if (_scrolled >= 1 && !_isKindHidden[kindOf(priority)])
        ++_scrolled; // what the developer reads stays in place
    _isChanged = true;
}

std::string LogWindow::text() const {
    std::string text;
    for (const Line& line : _lines)
        text.append(line.text).append("\n");
    return text;
}

// Also called with true while the window is open, to build it anew in the stage's new width.
void LogWindow::setVisible(bool visible) {
    _frame.stop();
    _resize.stop();
    _listeners.clear();
    _rows.clear();
    // _window is emptied before the removal, so isVisible() already says no while it goes.
    if (_window)
        std::exchange(_window, nullptr)->removeFromParent(true);
    if (!visible)
        return;
    build();
    _frame = _stage.on(Stage::FRAME, [this] {
        if (std::exchange(_isChanged, false))
            showLines();
    });
    // Before the panel, which stays on top.
    _resize = _stage.on(
        Stage::RESIZED, [this] { setVisible(true); }, 1);
}

void LogWindow::build() {
    const float width = _stage.stageWidth() - 2 * MARGIN;
    _window = std::make_shared<Container>();
    _window->setName("LogWindow");
    auto ground = std::make_shared<Quad>(width, WINDOW_HEIGHT, 0);
    ground->setAlpha(0.9F);
    _window->add(ground);
    _listeners.push_back(ground->on(DisplayObject::TOUCH, [this](const Touch& touch) {
        if (touch.phase == TouchPhase::MOVED)
            scroll(touch.global.y - touch.previous.y);
    }));
    // Only whole rows fit: from 22 in steps of 15 that makes 11, the last one from 172 to 187.
    for (float y = BAR; y + ROW <= WINDOW_HEIGHT; y += ROW) {
        auto row = std::make_shared<Text>(width, ROW, "",
                                          TextStyle{.font = LabelButton::FONT,
                                                    .size = ROW * 0.8F,
                                                    .alignX = AlignX::LEFT,
                                                    .wrap = false,
                                                    .shrink = false});
        row->setY(y);
        row->setTouchable(false);
        _window->add(row);
        _rows.push_back(std::move(row));
    }
    _window->setClip(Rect{0, 0, width, WINDOW_HEIGHT});
    addBar(width);
    _stage.add(_window);
    placeOnStage({MARGIN, TOP});
    showLines();
}

void LogWindow::addBar(float width) {
    auto bar = std::make_shared<Quad>(width, BAR, 0x333333);
    _listeners.push_back(bar->on(DisplayObject::TOUCH, [this](const Touch& touch) {
        if (touch.phase == TouchPhase::MOVED)
            placeOnStage(_window->position() + touch.global - touch.previous);
    }));
    _window->add(bar);

    // Each button starts 4 to the right of the one before, as their widths depend on the labels.
    float x = 0;
    auto place = [&](const char* label, Color color, std::function<void()> clicked) {
        auto button = std::make_shared<LabelButton>(label, BAR, color, std::move(clicked));
        button->setX(x);
        x += button->width() + 4;
        _window->add(button);
        return button;
    };
    place("X", 0x880000, [this] { setVisible(false); });
    place("Save", 0x008800, [this] { save(); });
    for (size_t kind = 0; kind < _isKindHidden.size(); ++kind) {
        // Made without an action, because the action needs the button to colour it.
        const auto button = place(KINDS[kind].name, 0, nullptr);
        // A plain pointer, since the button keeps this function in its own clicked; a shared one
        // would make the button hold itself forever.
        auto showState = [this, kind, raw = button.get()] {
            raw->setColors(0, _isKindHidden[kind] ? 0x555555 : KINDS[kind].color);
        };
        showState();
        button->clicked = [this, kind, showState] {
            _isKindHidden[kind] = !_isKindHidden[kind];
            showState();
            showLines();
        };
    }
}

// Only the height follows the finger; sideways the window stays at the margin. On a stage 600 high
// y may be 0 to 400, and on one lower than the window the inner max keeps the limits in order,
// giving 0.
void LogWindow::placeOnStage(Point position) {
    _window->setPosition(
        {MARGIN, std::clamp(position.y, 0.0F, std::max(0.0F, _stage.stageHeight() - WINDOW_HEIGHT))});
}

void LogWindow::scroll(float distance) {
    // A drag of 30 downwards goes 2 rows back to older lines. Fractions are kept, so that slow
    // drags add up.
    _scrolled = std::clamp(_scrolled + distance / ROW, 0.0F, static_cast<float>(_lines.size()));
    showLines();
}

// From the last one up.
void LogWindow::showLines() {
    auto row = _rows.rbegin();
    // At 2.4 the two newest lines are passed over. Those of hidden kinds are left out before they
    // are counted.
    int skipped = static_cast<int>(_scrolled);
    // The rows fill from the bottom up, and of a text with several lines only the first is shown.
    for (auto line = _lines.rbegin(); line != _lines.rend() && row != _rows.rend(); ++line) {
        if (_isKindHidden[line->kind] || skipped-- > 0)
            continue;
        (*row)->setText(line->text.substr(0, line->text.find('\n')));
        (*row)->setColor(KINDS[line->kind].color);
        ++row;
    }
    // Rows above the oldest line may still hold text from the last drawing.
    for (; row != _rows.rend(); ++row)
        (*row)->setText("");
}

// Writes all lines that are kept, including the hidden kinds, into a new file named by date and
// time.
void LogWindow::save() const {
    const std::string name =
        "log_" + DateUtil::getCurrentDateString("_") + "_" + DateUtil::getCurrentTimeString("_") + ".txt";
    Folder& folder = Machine::current().storage;
    if (folder.write(name, text()))
        Log::log("cheats", "the log is kept in", (folder.root() / name).string());
    else
        Log::error("cheats", "the log can't be written into", (folder.root() / name).string());
}
