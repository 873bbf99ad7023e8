// Offers a video before the first move, for more moves, more time, or more power against a villain. The
// videos' controller allows none on the game screen at present, so the player never sees this button.
#pragma once

#include "framework/widgets/ZButton.h"

class GameFieldModel;

class VideoContinueButton : public ZButton {
public:
    static constexpr const char* LOG = "GameScreen";

    VideoContinueButton(GameFieldModel& board, bool isAllowed);

    void checkForVideoAds();

private:
    void assignView() override;
    void updateTexts() override;
    void showVideo();
    static void reward();

    GameFieldModel& _board;
    const bool _isAllowed;
    bool _isAvailable = false;
};
