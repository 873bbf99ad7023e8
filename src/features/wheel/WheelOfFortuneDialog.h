// The wheel of fortune: a turn costs money, or a video where the last prize allows one.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"
#include "services/BackKey.h"

class WheelComponent;
class WheelModel;
class WheelOfFortuneController;

class WheelOfFortuneDialog : public DialogFor<WheelOfFortune> {
public:
    WheelOfFortuneDialog();

private:
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox", "AnimFortuneWheel"};
    }
    void assignView() override;
    void unassignView() override;
    void updateTexts() override;
    void callShowStart() override;
    void onShowComplete() override;
    void onAppResize() override;

    void showButtons(std::vector<std::string> names);
    void showReady();
    void arrangeButtons();
    void buySpin();
    void watchVideo();
    void roll();
    void spin();
    void spinEnded();
    void rollFailed();
    void takePrize();
    void connected();

    WheelModel& _model;
    WheelOfFortuneController& _controller;
    WheelComponent* _wheel = nullptr;
    std::vector<std::string> _buttons; // those that are seen, from left to right
    Hold _backHold;                    // while the wheel turns
};
