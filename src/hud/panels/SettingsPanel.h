// Panels that drop down from a corner's button and remember whether they are open.
#pragma once

#include "framework/widgets/ZButton.h"

class CornerPanel : public Component {
public:
    bool isOpen() const { return _isOpen; }
    void open() { setOpen(true); }
    void close() { setOpen(false); }
    // The button opens and closes it, and a touch beside it closes it. It must have its view before.
    void opensWith(ZButton& button);

protected:
    void beginView() override { setOpen(_isOpen); } // a new view is as the old one was

private:
    void setOpen(bool isOpen);

    bool _isOpen = false;
};

// Music, sound, a word to support, and the way out.
class SettingsPanel : public CornerPanel {
public:
    explicit SettingsPanel(std::function<void()> onExit) : _onExit(std::move(onExit)) {}

    ZButton* exitButton() const { return _exit; } // none without a view

private:
    void assignView() override;
    void unassignView() override { _exit = nullptr; }

    std::function<void()> _onExit;
    ZButton* _exit = nullptr;
};

// The start screen's panel has no way out, but switches for the language and the notifications.
class StartScrceenSettingsPanel : public CornerPanel {
    void assignView() override;
};

// Opens the achievements and the gifts of the phone's games service.
class GooglePanel : public CornerPanel {
    void assignView() override;
};
