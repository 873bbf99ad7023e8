// The frame of the developer's panel over the game: a small button in the top right corner that counts the
// errors in the log, a strip below it that is green while the game is online, and the buttons of whoever
// inherits it. A swipe that begins in the top right corner of the screen brings it, one from the top left
// corner takes it away.
#pragma once

#include "developer/cheats/DialogEnterValue.h"
#include "platform/display/Container.h"
#include "platform/motion/Clock.h"

#include <array>
#include <optional>

class LabelButton;
class Quad;
class Stage;
class SystemManager;

class CoreMobileCheatPanel {
public:
    struct Layout {
        bool alignToRight = true;                     // else it hangs from the left edge
        float side = 0.6F;                            // of the main button, in centimetres
        float buttonsScale = 0.65F;                   // a row's height, in sides of the main button
        float fontSizeMain = 10, fontSizeButtons = 7; // in printer's points
    };

    CoreMobileCheatPanel(Stage& stage, Layout layout); // from now on it counts
    CoreMobileCheatPanel(const CoreMobileCheatPanel&) = delete;
    virtual ~CoreMobileCheatPanel();

    void init(SystemManager& systemManager); // builds it
    void setVisible(bool visible);           // until the next start

protected:
    static constexpr std::string_view GAP = "-"; // as a label: a little room instead of a button
    struct Button {
        std::string_view label;
        std::function<void()> action = {};
    };
    virtual std::vector<Button> buttonsConfig() = 0;

    static void airAlert(std::string message, std::string title = "error");
    // The game is covered, so that it takes no touches, while the developer is asked. `text` stands there
    // instead of the last one.
    void ask(const std::string& title, const char* storeKey, DialogEnterValue::Done done,
             std::optional<std::string> text = {});
    void toggleGameOverlay(bool isShown, double delay = 0);
    SystemManager& systemManager() const { return *_systemManager; }
    Stage& stage() const { return _stage; }

private:
    void build();
    void count(int priorityClass);
    void showCounts();
    void showNetwork();
    void layOut();
    void toggleMenu();
    std::shared_ptr<LabelButton> createButton(const Button& config, float height);
    void swiped(const Touch& touch);
    void closeDialog();
    float centimetre() const; // in points of the stage
    float fontSize(float printersPoints) const;
    float fromEdge(float distance, float width) const; // the x of something so far from the panel's edge

    Stage& _stage;
    const Layout _layout;
    bool _isVisible = true;
    SystemManager* _systemManager = nullptr;
    std::array<int, 5> _counts{}; // of log lines by their class
    std::shared_ptr<Container> _overlay, _buttons;
    std::shared_ptr<LabelButton> _main;
    std::shared_ptr<Quad> _network, _cover;
    std::shared_ptr<DialogEnterValue> _dialog;
    CallId _coverTimer = 0;
    std::optional<Point> _swipeStart;
    std::vector<Listener> _listeners, _presses;
    Alive _alive;
};
