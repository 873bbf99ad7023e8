/*
 * Lets the player start the level again through replayLevel() or leave it by the close button,
 * hiding itself first in both cases.
 */
#include "features/results/OverCombinationsDialog.h"

#include "features/results/Replay.h"
#include "framework/widgets/ZButton.h"
#include "game/GameController.h"
#include "hud/motion/DialogTweenHelper.h"

void OverCombinationsDialog::assignView() {
    attach<ZButton>("BtnRestart").click([this] {
        hide();
        replayLevel(getController<GameController>()->currentLevel());
    });
    // The drawing may lack this button, so its presence is checked first.
    if (hasPart("BtnExit"))
        part("BtnExit").setVisible(false);
}

void OverCombinationsDialog::onShowComplete() {
    DialogTweenHelper::animateButton(part("BtnRestart").shared_from_this());
}

void OverCombinationsDialog::baseCloseButton_onClick() {
    hide();
    getController<GameController>()->exitGame();
}
