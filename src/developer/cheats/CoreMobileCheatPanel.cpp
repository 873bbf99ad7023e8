/*
 * Draws a developer's panel over the running game and keeps it in step with the log, the
 * connection and the size of the stage. The constructor only begins to count log lines; init()
 * then builds the widgets and subscribes to resizes, touches and changes of the connection, and
 * each resize builds the overlay anew. The buttons come from the subclass through buttonsConfig(),
 * which is why they can't be made in the constructor. Presses, clicks and the dialog share one
 * cover over the game and one timer that changes it.
 */
#include "developer/cheats/CoreMobileCheatPanel.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/net/InternetChecker.h"
#include "core/utils/ObjectUtil.h"
#include "developer/widgets/LabelButton.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "platform/text/TextInput.h"

#include <nlohmann/json.hpp>

namespace {

constexpr float CENTIMETRES_PER_INCH = 2.54F;
constexpr Color LABEL_COLOR = 0xcccccc;
constexpr const char *OPENED_MENU = "openedmenu", *VISIBLE = "visible";
constexpr double AFTER_PRESS = 2, AFTER_CLICK = 0.5; // the game takes no touches for so long

// DialogEnterValue keeps its texts in the same group, so its keys must differ from the two above.
ValueGroup& settings() {
    return Machine::current().store.group("debug");
}

void remember(const char* key, bool isOn) {
    settings().set(key, isOn ? 1 : 0);
    settings().flush();
}

}

// The callback is a single static slot with a bare `this`: a second panel would take the counting
// from the first, and the end of either stops it for both.
CoreMobileCheatPanel::CoreMobileCheatPanel(Stage& stage, Layout layout) : _stage(stage), _layout(layout) {
    Log::priorityCounterCallback = [this](int priorityClass) { count(priorityClass); };
}

CoreMobileCheatPanel::~CoreMobileCheatPanel() {
    // A log line after this would otherwise call a panel that is gone.
    Log::priorityCounterCallback = nullptr;
    closeDialog();
    // closeDialog() only schedules the uncovering; this call cancels that timer and uncovers the
    // game now.
    toggleGameOverlay(false);
    if (_overlay)
        _overlay->removeFromParent(true);
}

void CoreMobileCheatPanel::init(SystemManager& systemManager) {
    if (_overlay)
        return;
    _systemManager = &systemManager;
    _isVisible = ObjectUtil::isTrue(settings().get(VISIBLE));
    // Before the listeners, since showNetwork() uses `_network` without a check.
    build();
    _listeners.push_back(_stage.on(Stage::RESIZED, [this] { build(); }));
    _listeners.push_back(_stage.on(DisplayObject::TOUCH, [this](const Touch& touch) { swiped(touch); }));
    _listeners.push_back(
        InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, [this] { showNetwork(); }));
}

// Doesn't store the choice, which swiped() does itself; build() reads `_isVisible`, so the choice
// outlives a resize.
void CoreMobileCheatPanel::setVisible(bool visible) {
    _isVisible = visible;
    if (_overlay)
        _overlay->setVisible(visible);
}

// ---- The overlay

// A desktop's window stands for the whole screen of a tablet.
float CoreMobileCheatPanel::centimetre() const {
    // Compares the longer sides, so that orientation doesn't matter. With 254 dpi, a screen of
    // 2000 pixels and a stage of 1000, a centimetre is 254 / 2.54 * 1000 / 2000 = 50 points of the
    // stage.
    const PhoneFacts& facts = Machine::current().phone.facts;
    const float screen = static_cast<float>(std::max(facts.screenWidth, facts.screenHeight));
    return static_cast<float>(facts.screenDpi) / CENTIMETRES_PER_INCH *
           std::max(_stage.stageWidth(), _stage.stageHeight()) / screen;
}

float CoreMobileCheatPanel::fontSize(float printersPoints) const {
    constexpr float POINTS_PER_INCH = 72;
    return printersPoints / POINTS_PER_INCH * CENTIMETRES_PER_INCH * centimetre();
}

float CoreMobileCheatPanel::fromEdge(float distance, float width) const {
    return _layout.alignToRight ? _stage.stageWidth() - distance - width : distance;
}

// Throws the old widgets away, so whatever must outlive a resize has to be kept outside them or
// carried over here, like the badge.
void CoreMobileCheatPanel::build() {
    if (_overlay)
        _overlay->removeFromParent(true);
    const float side = _layout.side * centimetre(), stripHeight = 0.33F * side;
    const ButtonLook look{.textColor = LABEL_COLOR,
                          .font = ButtonLook::BOLD,
                          .fontSize = fontSize(_layout.fontSizeMain),
                          .width = side,
                          .height = side};
    const std::string badge = _main ? _main->label() : "O"; // a turned phone keeps what it showed
    _main = std::make_shared<LabelButton>("O", look, [this] { toggleMenu(); });
    _main->setLabel(badge);
    _main->setX(fromEdge(0, side));
    _network = std::make_shared<Quad>(side, stripHeight);
    _network->setPosition({fromEdge(0, side), side});
    _buttons = std::make_shared<Container>();
    _buttons->setVisible(ObjectUtil::isTrue(settings().get(OPENED_MENU)));
    // Must be set before layOut(), which derives the lowest row from it.
    _buttons->setY(side + stripHeight);
    layOut();

    _overlay = std::make_shared<Container>();
    _overlay->setName("CheatPanel");
    _overlay->setVisible(_isVisible);
    _overlay->add(_main);
    _overlay->add(_network);
    _overlay->add(_buttons);
    _stage.add(_overlay);
    // Needs the new `_main` and `_overlay`: it gives the new button the colours that the old one
    // had.
    showCounts();
    showNetwork();
}

// In columns from the edge inwards, each as high as the screen.
void CoreMobileCheatPanel::layOut() {
    constexpr float SPACING = 2, GAP_ROWS = 0.2F;
    const float row = _layout.side * _layout.buttonsScale * centimetre();
    // The last y at which a whole row still fits. With 50 points to the centimetre and a stage 600
    // high, a row is 19.5 and this is 600 - 39.9 - 19.5 = 540.6, so without gaps the 29th button,
    // at 546, opens a new column.
    const float lowest = _stage.stageHeight() - _buttons->y() - row;
    float column = 0, widest = 0, y = 0;
    _presses.clear();
    for (const Button& config : buttonsConfig()) {
        if (config.label == GAP) {
            y += GAP_ROWS * row;
            continue;
        }
        if (y > lowest) {
            column += widest + SPACING;
            widest = y = 0;
        }
        const auto button = createButton(config, row - SPACING);
        button->setPosition({fromEdge(column, button->width()), y + SPACING / 2});
        _buttons->add(button);
        widest = std::max(widest, button->width());
        y += row;
    }
}

// It is green for a moment after a click, so that the developer sees that it was heard.
std::shared_ptr<LabelButton> CoreMobileCheatPanel::createButton(const Button& config, float height) {
    // The index is the place that the button is about to get, so layOut() must add each one before
    // it creates the next. Looking it up also spares the button from holding a pointer to itself.
    const auto clicked = [this, action = config.action, index = _buttons->count()] {
        const auto button = std::static_pointer_cast<LabelButton>(_buttons->at(index));
        // Shortens the two seconds that the press began. If the action opens a dialog, ask()
        // cancels this timer and the cover stays.
        toggleGameOverlay(false, AFTER_CLICK);
        button->setColors(0x00bb00, LABEL_COLOR);
        // Weak, because a resize may replace the buttons within that half second.
        _stage.clock().call(AFTER_CLICK, [weak = std::weak_ptr(button)] {
            if (const auto flashed = weak.lock())
                flashed->setColors(0, LABEL_COLOR);
        });
        // Goes through the clock instead of running inside the click, and is tied to `_alive`, as
        // the action uses the panel.
        _stage.clock().call(0, _alive.guard(action));
    };
    const ButtonLook look{.textColor = LABEL_COLOR,
                          .font = ButtonLook::BOLD,
                          .fontSize = fontSize(_layout.fontSizeButtons),
                          .height = height};
    auto button = std::make_shared<LabelButton>(std::string(config.label), look, clicked);
    _presses.push_back(button->on(LabelButton::PRESSED, [this] {
        // The second call only sets the timer, so the cover also goes when no click follows the
        // press.
        toggleGameOverlay(true);
        toggleGameOverlay(false, AFTER_PRESS);
    }));
    return button;
}

void CoreMobileCheatPanel::toggleMenu() {
    _buttons->setVisible(!_buttons->visible());
    remember(OPENED_MENU, _buttons->visible());
    _main->setLabel(_buttons->visible() ? "-" : "O");
    // Once errors are counted, their number replaces the sign just set.
    showCounts();
}

// The direction of a swipe doesn't matter, only its length and the corner in which it begins.
void CoreMobileCheatPanel::swiped(const Touch& touch) {
    const float width = _stage.stageWidth(), height = _stage.stageHeight();
    if (touch.phase == TouchPhase::BEGAN) {
        // On a stage of 1000 by 600 the corners are y below 120 with x below 250 or above 750.
        const bool isInCorner =
            touch.global.y < height / 5 && std::abs(touch.global.x - width / 2) > width / 4;
        _swipeStart = isInCorner ? std::optional(touch.global) : std::nullopt;
    } else if (_swipeStart && std::abs(touch.global.x - _swipeStart->x) >= width / 3) {
        const bool isShown = _swipeStart->x > width / 2;
        // Forgets the start, so that one touch switches the panel once, however far it goes on.
        _swipeStart.reset();
        setVisible(isShown);
        remember(VISIBLE, isShown);
    } else if (touch.phase == TouchPhase::ENDED) {
        _swipeStart.reset();
    }
}

// ---- What the main button and the strip tell

void CoreMobileCheatPanel::count(int priorityClass) {
    ++_counts.at(priorityClass);
    showCounts();
}

void CoreMobileCheatPanel::showCounts() {
    constexpr int ERRORS = 3, FATAL = 4, MOST = 99;
    if (!_overlay)
        return;
    // Fatal lines hide the errors: 2 fatal and 7 errors give a red 2, 150 errors alone a yellow
    // 99.
    const int count = _counts[FATAL] > 0 ? _counts[FATAL] : _counts[ERRORS];
    if (count == 0)
        return;
    _main->setLabel(std::to_string(std::min(MOST, count)));
    _main->setColors(_counts[FATAL] > 0 ? 0xff0000 : 0xffff00, 0);
}

void CoreMobileCheatPanel::showNetwork() {
    _network->setColor(InternetChecker::isInternetAvailable() ? 0x007f0e : 0xff0000);
}

// ---- What a subclass may use

void CoreMobileCheatPanel::airAlert(std::string message, std::string title) {
    Machine::current().phone.alert({.title = std::move(title), .text = std::move(message)});
}

void CoreMobileCheatPanel::toggleGameOverlay(bool isShown, double delay) {
    // The latest call wins, whatever was still pending. With a delay the cover stays as it is
    // until then.
    _stage.clock().cancel(std::exchange(_coverTimer, 0));
    if (delay > 0) {
        _coverTimer =
            _stage.clock().call(delay, _alive.guard([this, isShown] { toggleGameOverlay(isShown); }));
        return;
    }
    if (_cover)
        std::exchange(_cover, nullptr)->removeFromParent(true);
    if (!isShown)
        return;
    _cover = std::make_shared<Quad>(_stage.stageWidth(), _stage.stageHeight(), 0x0000ff);
    _cover->setAlpha(0.05F);
    // Needs init() to have run; taking the cover away doesn't.
    _systemManager->displayRoot()->add(_cover);
}

// There is at most one dialog: an open one is closed first, and neither of its callbacks is
// called.
void CoreMobileCheatPanel::ask(const std::string& title, const char* storeKey, DialogEnterValue::Done done,
                               std::optional<std::string> text) {
    closeDialog();
    _dialog = std::make_shared<DialogEnterValue>(
        title, storeKey,
        [this, done = std::move(done)](const std::string& text) {
            // Closed before `done`, which may ask again, as askResources() does; closing
            // afterwards would take the new dialog away.
            closeDialog();
            done(text);
        },
        [this] { closeDialog(); });
    _dialog->setPosition({(_stage.stageWidth() - DialogEnterValue::WIDTH) / 2,
                          (_stage.stageHeight() - DialogEnterValue::HEIGHT) / 2});
    if (text)
        _dialog->textInput().setText(*text);
    _stage.add(_dialog);
    // Also cancels the uncovering that closeDialog() may just have scheduled.
    toggleGameOverlay(true);
}

void CoreMobileCheatPanel::closeDialog() {
    if (!_dialog)
        return;
    std::exchange(_dialog, nullptr)->removeFromParent(true);
    toggleGameOverlay(false, AFTER_CLICK);
}
