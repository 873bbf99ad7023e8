/*
 * Both buttons hide the dialog, but only the check button goes on to end the level through the
 * game controller.
 */
#include "features/results/ExitDialog.h"

#include "framework/widgets/ZButton.h"
#include "game/GameController.h"

void ExitDialog::assignView() {
    attach<ZButton>("BtnBack").click([this] { hide(); });
    attach<ZButton>("BtnCheck").click([this] {
        hide();
        getController<GameController>()->exitGame();
    });
}

void ExitDialog::updateTexts() {
    translate("tfTitle", "exit_title");
    translate("txt", "exit_text");
}
