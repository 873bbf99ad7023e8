/*
 * Runs the dialogs that end an attempt: victory, defeat and running out of moves. A click on the
 * main button just notes the choice in _isAccepted and hides the dialog; onHideComplete then acts
 * on it, so the game goes on after the dialog has gone. assignView clears the choice, and closing
 * in another way therefore counts as a refusal.
 */
#include "dialogs/PlainDialogs.h"

#include "framework/AudioManager.h"
#include "framework/DialogManager.h"
#include "framework/ResizeManager.h"
#include "framework/SoundType.h"
#include "framework/ZButton.h"
#include "game/GameController.h"
#include "hud/DialogTweenHelper.h"
#include "platform/Text.h"

void PlainVictory::assignView() {
    _isAccepted = false;
    attach<ZButton>("BtnNext").click([this] {
        _isAccepted = true;
        hide();
    });
    // The stars stay hidden until onShowComplete hands the ones that were won to the animation.
    for (int number = 1; number <= 3; ++number)
        star(number)->setVisible(false);
    part("ButtonTellSocial").setVisible(false);
    part("ButtonEnerSocial").setVisible(false);
    // Centres the button under the points: from the middle of their text it goes back half the
    // button's width.
    part("BtnNext").setX(part("tfPoints").bounds(viewObject().get()).center().x -
                         part("BtnNext").width() / 2);
    audioManager()->playSound(AudioName::WIN);
}

void PlainVictory::updateTexts() {
    translate("tfTitle", "win_lvl_title");
    text("tfPoints")
        .setText(languageManager()->get("score_win_lvl_text") + " " + std::to_string(arguments().points));
}

std::shared_ptr<DisplayObject> PlainVictory::star(int number) {
    return part("StarsPanel.Star_" + std::to_string(number) + "_popup").shared_from_this();
}

void PlainVictory::onShowComplete() {
    DialogTweenHelper::Stars won{.title = part("title_bg").shared_from_this()};
    // The view has three stars, so the result must not exceed 3.
    for (int number = 1; number <= arguments().stars; ++number)
        won.stars.push_back(star(number));
    DialogTweenHelper::animateStars(std::move(won), true);
}

void PlainVictory::onHideComplete() {
    // Accepting after level 4 starts level 5; otherwise no game is started here.
    if (_isAccepted)
        getController<GameController>()->startGame(arguments().level + 1);
}

void PlainDefeat::assignView() {
    _isAccepted = false;
    attach<ZButton>("BtnReplay").click([this] {
        _isAccepted = true;
        hide();
    });
    audioManager()->playSound(AudioName::LOSE);
}

void PlainDefeat::updateTexts() {
    translate("tfTitle", "lose_lvl_title");
    // The level is passed along with either text.
    translate("tfLevel", arguments().isOverCombination ? "no_comb_text" : "level_text", {arguments().level});
    translate("tfDescr", "ask_friend");
}

void PlainDefeat::onHideComplete() {
    // Whatever closes the dialog without the replay button leaves the game.
    if (_isAccepted)
        getController<GameController>()->restartGame();
    else
        getController<GameController>()->exitGame();
}

void PlainOutOfMoves::assignView() {
    _isAccepted = false;
    for (const char* name :
         {"BottomBg", "PanelAskMoves", "Prefail_2", "Prefail_3", "SocialBtn", "BtnBuy3.IconCoin"})
        if (hasPart(name))
            part(name).setVisible(false);
    // Centres the label's box in the button: a button 200 wide and a box of 120 put it at 40.
    part("BtnBuy3.txt").setX((part("BtnBuy3").ownBounds().width - text("BtnBuy3.txt").boxWidth()) / 2);
    attach<ZButton>("BtnBuy3").click([this] {
        _isAccepted = true;
        hide();
    });
}

// More moves can be had once for each attempt.
void PlainOutOfMoves::callShowStart() {
    // onHideComplete sets this flag when the offer is accepted; a later call in the same attempt
    // hides the dialog instead of showing it.
    if (getController<GameController>()->isAskedFriend)
        hide(true);
    else
        PlainDialog::callShowStart();
}

void PlainOutOfMoves::centerDialog() {
    PlainDialog::centerDialog();
    // Centres the sheet rather than the whole view: on a stage 800 wide, a sheet whose middle is
    // at 430 moves the view 30 to the left. The base class has to place the view first, as the
    // sheet is measured from there.
    const Rect sheet = part("SheetTall").bounds(viewObject()->parent());
    viewObject()->setX(viewObject()->x() + resizeManager()->stageWidth() / 2.0f - sheet.center().x);
}

void PlainOutOfMoves::updateTexts() {
    translate("tfTitle", "move_end_title1");
    translate("Prefail_1.txt", "add_move_text");
    translate("Prefail_1.tfContinue", "move_end_title2");
    translate("BtnBuy3.txt", "continue_btn");
}

void PlainOutOfMoves::onHideComplete() {
    GameController& game = *getController<GameController>();
    if (_isAccepted) {
        // Marks the offer as used before the game gets its 5 more.
        game.isAskedFriend = true;
        game.addGameCount(5);
    } else if (game.isGameWasLostByTimerOfBomb()) {
        game.explodeAvailableBombs();
    } else {
        // Defeat follows when the offer was refused and no bomb's timer had lost the game; in that
        // case the bombs explode instead.
        dialogManager()->show(Defeat{arguments().level});
    }
}
