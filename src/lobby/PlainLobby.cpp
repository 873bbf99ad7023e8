/*
 * Runs a lobby with a play button in place of a map. Label and button both ask nextLevel, which
 * works from LevelsModel each time, so they agree after a win; UPDATE_MAP refreshes the label and
 * the stars. assignView fetches the background, but centerDialog puts it into the view, as its
 * size depends on the window.
 */
#include "lobby/PlainLobby.h"

#include "dialogs/entry/LevelEntryDialog.h"
#include "framework/AudioManager.h"
#include "framework/DialogManager.h"
#include "framework/ResizeManager.h"
#include "framework/ScreenManager.h"
#include "framework/SoundType.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "hud/Puppet.h"
#include "hud/SystemDialogs.h"
#include "hud/TopPanel.h"
#include "lobby/StartScreen.h"
#include "platform/Image.h"
#include "platform/Text.h"
#include "services/BackKey.h"

std::vector<std::string> PlainLobby::additionalPackNames() {
    return {"CommonElements", "CommonElementsBox", "ScreenGameBg", "AnimPersAndSkill_1"};
}

// The first of the main map that was not won yet, or the last one.
int PlainLobby::nextLevel() const {
    LevelsModel& levels = *getModel<LevelsModel>();
    int level = 1;
    // With levels 1 to 3, of which 1 and 2 are won, this stops at 3. When 3 is won too, there is
    // no level 4, so it stays at 3.
    while (levels.isLevelCompleted(level) && levels.getLevelById(level + 1))
        ++level;
    return level;
}

void PlainLobby::assignView() {
    attach<TopPanel>("TopPanelButtons");
    for (const char* name : {"TopPanelButtons.PanelCoins", "BtnHome"}) // nothing to buy, nowhere to go
        part(name).setVisible(false);
    // Takes the place of the hidden coins, since kernButtons isn't called on this screen.
    part("TopPanelButtons.PanelLifes").setX(0);
    attach<ZButton>("BtnPlay").click([this] { LevelEntryDialog::open(nextLevel()); });
    attach<ZButton>("SettingsButtons.BtnSettings").click([this] { _settings.switchState(); });
    _settings.setViewObject(getViewChildByPath("SettingsButtons.PanelSettings"));
    _settings.onExit = [] { dialogManager()->show(ExitGame{}); };
    keep(getController<GameController>()->on(GameController::UPDATE_MAP, [this] { updateTexts(); }));
    keep(getController<BackKey>()->on(BackKey::PRESSED, [] { screenManager()->show(Start{}); }));
    _background = assetManager()->getImage("ImageScreenGameBg");
    showCat();
}

void PlainLobby::showCat() {
    // Without a puppet the container stays empty, and unassignView checks for that.
    if (!(_cat = makePuppet(*assetManager(), "AnimPersAndSkill_1", "AnimPers_1")))
        return;
    container("ContainerCat").add(_cat->display());
    _cat->display()->setScale(0.9f);
    _cat->play(getController<GameController>()->isLastLevelWon() ? "happy" : "idle");
}

void PlainLobby::unassignView() {
    _settings.setViewObject(nullptr);
    if (_background)
        _background->removeFromParent(true);
    if (_cat)
        _cat->dispose();
}

void PlainLobby::centerDialog() {
    Screen::centerDialog();
    if (!_background)
        return;
    const auto width = static_cast<float>(resizeManager()->stageWidth()),
               height = static_cast<float>(resizeManager()->stageHeight());
    viewContainer()->insert(_background, 0);
    // Back to 1 first, so that the scale of the previous layout doesn't enter the measurement.
    _background->setScale(1);
    // The larger ratio covers the window: a picture of 1000 x 500 on a stage of 1200 x 800 gets
    // max(1.2, 1.6) = 1.6 and becomes 1600 x 800, cut off at the sides.
    _background->setScale(std::max(width / _background->width(), height / _background->height()));
}

void PlainLobby::updateTexts() {
    LevelsModel& levels = *getModel<LevelsModel>();
    int stars = 0;
    for (const LevelInfoVO& won : levels.passedLevelVOVec())
        stars += won.stars;
    translate("tfLevel", "level_text", {nextLevel()});
    // Three stars can be won per level: 2, 3 and 1 stars in a game of 20 levels read "6/60".
    text("PanelStars.tfCount").setText(std::to_string(stars) + "/" + std::to_string(3 * levels.ids().size()));
}

void PlainLobby::onShowComplete() {
    audioManager()->playMusic(AudioName::LOBBY_MUSIC, true);
}
