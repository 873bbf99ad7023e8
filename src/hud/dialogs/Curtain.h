// The curtain that every change of screens hides behind: it fades in over the old screen and out over the
// new.
#pragma once

#include "core/Lock.h"
#include "framework/dialogs/Dialog.h"
#include "services/BackKey.h"

struct Curtain {};

class BetweenScreensMediator : public DialogFor<Curtain> {
public:
    static constexpr int NUM_LAYER = 10;      // above all other dialogs
    static constexpr double HIDE_DELAY = 0.7; // after the new screen is there

    BetweenScreensMediator();
    int displayLevel() const override { return NUM_LAYER; }
    bool isModal() const override { return false; }
    bool isCloseable() const override { return false; }
    bool isSpinnerEnabled() const override { return false; }

private:
    std::vector<std::string> additionalPackNames() override { return {}; }
    void beginShowing() override;
    void endShowing() override;
    void assignView() override;
    void onShowComplete() override;
    void placeParts() override;
    void hideWhenDone();

    Hold _backHold;
    bool _isScreenShown = false;
};
