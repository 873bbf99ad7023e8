// Leads the player through buying a charge: the skill's button opens the dialog, coins are given as a
// present, and the dialog's button buys the charge with them.
#pragma once

#include "core/Lock.h"
#include "platform/basics/Event.h"

#include <memory>

class DisplayObject;
class GameScreen;

class PurchaseLesson {
public:
    // Each step ends with `next`. Where there is nothing left to learn, `finish` ends the whole lesson.
    PurchaseLesson(GameScreen& screen, std::function<void()> next, std::function<void()> finish);
    ~PurchaseLesson();

    // The steps, in their order
    void waitForDialog(std::function<void()> onOpening);
    void showCoins(); // in the place of the settings, until the lesson ends
    void showPresent();
    void waitForPurchase();
    void stopWaiting() { _listeners.clear(); }

    std::shared_ptr<DisplayObject> dialog() const { return _dialog.lock(); } // none before and after it

private:
    void bought();
    void use();

    GameScreen& _screen;
    const std::function<void()> _next, _finish;
    std::weak_ptr<DisplayObject> _dialog;
    bool _areCoinsShown = false;
    Hold _backHold;
    std::vector<Listener> _listeners;
};
