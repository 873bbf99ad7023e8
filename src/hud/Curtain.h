// The curtain that every change of screens hides behind: it fades in over the old screen and out over the
// new.
#pragma once

#include "framework/Dialog.h"
#include "framework/TouchLock.h"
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
    void assignView() override;
    void unassignView() override;
    void centerDialog() override;
    void screenShown();

    BackKey::Hold _backHold;
    TouchLock::Hold _touchHold;
    bool _animCompleted = false, _delayedHide = false;
};
