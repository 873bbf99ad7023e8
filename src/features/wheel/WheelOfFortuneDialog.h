// The wheel of fortune: a turn costs money, or a video where the last prize allows one.
#pragma once

#include "hud/dialogs/StoreDialog.h"
#include "player/DialogRequests.h"
#include "resource/ConstantsAsset.h"

#include <map>

class ImageLoader;
class WheelComponent;
class WheelModel;
class WheelOfFortuneController;
class ZButton;

class WheelOfFortuneDialog : public DialogFor<WheelOfFortune, StoreDialog> {
public:
    WheelOfFortuneDialog();

    // Offers a friend's help in place of a paid turn, where the last prize allows it. Nothing calls it yet.
    void setSpinForFriendStateIfPossible();

private:
    std::vector<std::string> additionalPackNames() override {
        return {ConstantsAsset::COMMON_ELEMENTS, ConstantsAsset::COMMON_ELEMENTS_BOX, "AnimFortuneWheel"};
    }
    void tellNoStore() override;
    void assignView() override;
    void hideStart() override;
    void unassignView() override;
    void updateTexts() override;
    void onShowComplete() override { rollIfOwed(); }
    void placeParts() override;

    void assignButtons();
    void listen();
    void showState(); // what the wheel does, in all that depends on it
    void showButtons(std::vector<std::string> names);
    void showReady();
    void arrangeButtons();
    void showNextFriend();
    void connected();

    void buySpin();
    void watchVideo();
    void askFriend();
    void rollIfOwed();
    void spin();
    void spinEnded();
    void take();

    WheelModel& _model;
    WheelOfFortuneController& _controller;
    WheelComponent* _wheel = nullptr;
    ImageLoader* _friendPicture = nullptr;
    std::map<std::string, ZButton*> _buttons;
    std::vector<std::string> _shownButtons; // from left to right
    Hold _spinner;                          // while the server draws
    Hold _backHold;                         // while a prize waits to be taken
};
