// The frame of the developer's panel over the game: a small button in the top right corner that counts the
// errors in the log, a strip below it that is green while the game is online, and the buttons of whoever
// inherits it. A swipe that begins in the top right corner of the screen brings it, one from the top left
// corner takes it away.
#pragma once

#include "developer/DialogEnterValue.h"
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
    static constexpr const char* LOG = "cheats";

    explicit CoreMobileCheatPanel(Stage& stage); // from now on it counts
    CoreMobileCheatPanel(const CoreMobileCheatPanel&) = delete;
    virtual ~CoreMobileCheatPanel();

    void init(SystemManager& systemManager); // builds it
    void setVisible(bool visible);           // until the next start

protected:
    // Without an action it only keeps a gap between others.
    struct Button {
        const char* label;
        std::function<void()> action = {};
    };
    virtual std::vector<Button> buttonsConfig() = 0;
    void build(); // anew, after a change of the buttons

    // The game is covered, so that it takes no touches, while the developer is asked. `text` stands there
    // instead of the last one.
    void ask(const std::string& title, const char* storeKey, DialogEnterValue::Done done,
             std::optional<std::string> text = {});
    void toggleGameOverlay(bool isShown, double delay = 0);
    SystemManager& systemManager() const { return *_systemManager; }
    Stage& stage() const { return _stage; }

private:
    void count(int priorityClass);
    void showCounts();
    void showNetwork();
    void layOut();
    void toggleMenu();
    std::shared_ptr<LabelButton> createButton(const Button& config, float height);
    void swiped(const Touch& touch);
    void closeDialog();
    float centimetre() const; // in points of the stage

    Stage& _stage;
    SystemManager* _systemManager = nullptr;
    std::array<int, 5> _counts{}; // of log lines by their class
    std::shared_ptr<Container> _overlay, _buttons;
    std::shared_ptr<LabelButton> _main;
    std::shared_ptr<Quad> _network, _cover;
    std::shared_ptr<DialogEnterValue> _dialog;
    CallId _coverTimer = 0;
    std::optional<Point> _swipeStart;
    std::vector<Listener> _listeners;
    Alive _alive;
};
