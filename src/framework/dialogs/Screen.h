// A full screen of the game: it lies beneath all dialogs, and stays in sight until the next screen is there.
#pragma once

#include "framework/dialogs/Dialog.h"

class Screen : public Dialog {
public:
    static constexpr const char* LOG = "framework.dialog.screen";

    int displayLevel() const final { return -1; }
    bool isModal() const final { return false; }
    bool isCloseable() const final { return false; } // only another screen takes its place
    void hide(bool force = false) override;

protected:
    Screen();

    std::vector<std::string> additionalPackNames() override { return {}; }
    void beginView() override;
    void endView() override;

    // For onShowComplete(). On a turned phone it plays on, unless it has gone with the old view's pack.
    void playMusic(const std::string& name);

private:
    Hold _sounds;
};

// class LobbyScreen : public ScreenFor<Lobby> { ... };
template <class Shown> using ScreenFor = DialogFor<Shown, Screen>;
