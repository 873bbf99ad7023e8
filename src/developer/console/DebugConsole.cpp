/*
 * Keeps the latest lines of the log and shows them in a panel that can be dragged and resized.
 * Writing a line stores it and raises a flag; while the panel is on the stage, a frame listener
 * sees the flag and refills the view. The panel counts as visible when it has a parent, and its
 * position and the size of its ground are remembered while it is hidden. setVisible(true) builds
 * the menu, lays everything out and shows the lines, so setStyle and addMenu call it again to
 * refresh an open panel.
 */
#include "developer/console/DebugConsole.h"

#include "core/config/AppConfig.h"
#include "core/utils/DateUtil.h"
#include "developer/widgets/Dragging.h"
#include "developer/widgets/LabelButton.h"
#include "developer/widgets/LogView.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/phone/SaveDialog.h"

namespace {

// A line belongs to the last kind whose fromPriority it reaches.
struct LineKind {
    int fromPriority;
    const char *label, *tooltip;
    Color color;
};
// The rows must rise in priority, because kindOf counts them, and their number must match the size
// of _isKindHidden.
constexpr LineKind LINE_KINDS[] = {{0, "I", "Info", 0xa0a0a0},
                                   {Log::LOG_PRIORITY, "L", "Log", 0xffffff},
                                   {Log::WARN_PRIORITY, "W", "Warnings", 0xffaa00},
                                   {Log::ERROR_PRIORITY, "E", "Errors", 0xff4040}};

// Counts the thresholds reached and takes one off: WARN_PRIORITY reaches the first three rows,
// which gives index 2. The priority must not be below 0, as a count of 0 has no valid index.
size_t kindOf(int priority) {
    return std::ranges::count_if(LINE_KINDS,
                                 [&](const LineKind& kind) { return priority >= kind.fromPriority; }) -
           1;
}

}

DebugConsole::DebugConsole(Stage& stage, std::string toggleKeys)
    : _stage(stage),
      _toggleKeys(std::move(toggleKeys)),
      _panel(std::make_shared<Container>()),
      _menu(std::make_shared<Container>()),
      _ground(std::make_shared<Quad>(stage.stageWidth(), 200, 0x000000)),
      _scaler(std::make_shared<Quad>(1, 1, 0x446688)),
      _view(std::make_shared<LogView>()),
      _dialogsList(std::make_shared<DialogsList>()) {
    _panel->setName("console");
    _scaler->setName("scaler");
    _ground->setAlpha(0.9F);
    // Added from back to front: the ground lies behind the text, and the corner square stays on
    // top to be grabbed.
    _panel->add(_ground);
    _panel->add(_view);
    _panel->add(_menu);
    _panel->add(_scaler);

    // It hears keys last, so that what is written into a field doesn't open it.
    constexpr int LAST = -1;
    _listeners.push_back(stage.on(
        Stage::KEY_DOWN, [this](const Key& key) { keyDown(key); }, LAST));
    // The view covers the ground below the menu, so the strip beside the menu is what remains to
    // drag by.
    _listeners.push_back(dragBy(*_ground, *_panel));
    // The finger holds the middle of the square, so the panel's corner lies half a square further:
    // with a square of 10, a touch at 400, 300 makes the panel 405 by 305.
    _listeners.push_back(_scaler->on(DisplayObject::TOUCH, [this](const Touch& touch) {
        if (touch.phase == TouchPhase::MOVED)
            layOut(touch.in(*_panel).x + _style.scalerSize / 2, touch.in(*_panel).y + _style.scalerSize / 2);
    }));
}

void DebugConsole::keyDown(const Key& key) {
    if (AppConfig::isDevVersion() && (key.alt || key.shift) && (key.code == 'd' || key.code == 'l'))
        return setVisible(!isVisible());
    _typed += key.typed;
    // Keeps as many of the last letters as the toggle keys have: for three keys, "1909" becomes
    // "909". Without toggle keys nothing is kept, and the check below stops two empty strings from
    // counting as a match.
    _typed.erase(0, _typed.size() - std::min(_typed.size(), _toggleKeys.size()));
    if (_toggleKeys.empty() || _typed != _toggleKeys)
        return;
    // Without this the end of one match could begin the next, and "90909" would toggle twice.
    _typed.clear();
    setVisible(!isVisible());
}

// ---- The lines

void DebugConsole::write(int priority, const std::string& line) {
    constexpr size_t LONGEST_LINE = 1000;
    _lines.push_back({kindOf(priority), line.substr(0, LONGEST_LINE)});
    // Each call adds one line, so dropping one is enough to keep the limit.
    if (_lines.size() > MOST_LINES)
        _lines.pop_front();
    // The view is refilled at the next frame, so a burst of lines costs one rebuild instead of one
    // for each line.
    _hasNewLines = true;
}

// Includes the lines of hidden kinds, so the saved log doesn't depend on the filter.
std::string DebugConsole::text() const {
    std::string text;
    for (const Line& line : _lines)
        text.append(line.text).append("\n");
    return text;
}

// Lines are filtered here and not when they are written, so showing a kind again brings its older
// lines back.
void DebugConsole::showLines() {
    _hasNewLines = false;
    std::vector<ScreenLog::Line> shown;
    for (const Line& line : _lines)
        if (!_isKindHidden[line.kind])
            shown.push_back({LINE_KINDS[line.kind].color, line.text});
    _view->setLines(std::move(shown));
}

// ---- The panel

void DebugConsole::setVisible(bool visible) {
    // The destructor comes through here too; the frame listener has to stop then, as its callback
    // uses this object.
    if (!visible) {
        _frames.stop();
        _dialogsList->close();
        return _panel->removeFromParent();
    }
    // The order matters: place lays out just a panel that is on the stage, and layOut measures the
    // menu, which must be built by then.
    _stage.add(_panel);
    buildMenu();
    place({_panel->x(), _panel->y(), _ground->width(), _ground->height()});
    showLines();
    _frames = _stage.on(Stage::FRAME, [this] {
        if (_hasNewLines)
            showLines();
    });
}

void DebugConsole::setStyle(const Style& style) {
    _style = style;
    if (isVisible())
        setVisible(true);
}

void DebugConsole::place(const Rect& area) {
    _panel->setPosition({area.x, area.y});
    _ground->resize(area.width, area.height);
    if (isVisible())
        layOut(area.width, area.height);
}

// The menu shrinks in a narrow panel, and leaves some room at its right to drag the panel by.
void DebugConsole::layOut(float width, float height) {
    constexpr float NARROWEST = 300;
    width = std::max(width, NARROWEST);
    // A menu 500 wide in a panel of 300 with a square of 10 is scaled to 0.58. The height is read
    // after this, since it shrinks along.
    _menu->setScale(std::min(1.0F, (width - _style.scalerSize) / _menu->ownBounds().width));
    const float top = _menu->height();
    // Leaves room below the menu for at least twice the text size, however small the panel is
    // dragged.
    height = std::max(height, top + 2 * _style.traceFontSize);
    _ground->resize(width, height);
    _view->setY(top);
    _view->layOut(width, height - top, _style.traceFontSize, _style.controlSize);
    _scaler->resize(_style.scalerSize, _style.scalerSize);
    _scaler->setPosition({width - _style.scalerSize, height - _style.scalerSize});
}

void DebugConsole::addMenu(std::string label, std::function<void()> action, std::string tooltip) {
    _addedEntries.push_back({std::move(label), std::move(action), std::move(tooltip)});
    if (isVisible())
        setVisible(true);
}

void DebugConsole::buildMenu() {
    constexpr float GAP = 4;
    _menu->removeAll(true);
    float x = 0;
    const auto add = [&](const MenuEntry& entry, Color textColor = 0xffffff) {
        const ButtonLook look{.color = 0x333333,
                              .textColor = textColor,
                              .font = ButtonLook::PLAIN,
                              .fontSize = _style.menuFontSize,
                              .inset = _style.menuFontSize / 8,
                              .height = _style.menuFontSize * 1.2F};
        const auto button = std::make_shared<LabelButton>(entry.label, look, entry.action);
        button->setTooltip(entry.tooltip);
        // The button gets the old x while x moves on: after a first button 20 wide, the second
        // stands at 24.
        button->setX(std::exchange(x, x + button->width() + GAP));
        _menu->add(button);
    };

    add({"X", [this] { setVisible(false); }, "Close"});
    add({"S", [this] { offerToSave("log_" + DateUtil::getCurrentTimeString("_") + ".txt", text()); },
         "Save"});
    for (size_t kind = 0; kind < std::size(LINE_KINDS); ++kind) {
        // Runs inside the click of a button that buildMenu removes; LabelButton holds on to itself
        // until its handler returns. The labels stay the same, so no new layout is needed.
        const auto flip = [this, kind] {
            _isKindHidden[kind] = !_isKindHidden[kind];
            buildMenu();
            showLines();
        };
        add({LINE_KINDS[kind].label, flip, LINE_KINDS[kind].tooltip},
            _isKindHidden[kind] ? 0x111111 : LINE_KINDS[kind].color);
    }
    add({"Dialogs", [this] { toggleDialogsList(); }, "Opens any dialog"});
    for (const MenuEntry& entry : _addedEntries)
        add(entry);
}

void DebugConsole::toggleDialogsList() {
    constexpr Point FROM_TOP_RIGHT{-180, 55};
    if (_dialogsList->parent())
        _dialogsList->close();
    else if (!allowsDialogsList)
        write(Log::NONE_PRIORITY, "Display dialogs list is disabled in config.");
    else
        _dialogsList->open(_stage, _panel->toGlobal({_ground->width(), 0}) + FROM_TOP_RIGHT,
                           _style.traceFontSize);
}
