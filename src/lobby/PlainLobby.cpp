#include "lobby/PlainLobby.h"

#include "framework/AudioManager.h"
#include "framework/ResizeManager.h"
#include "framework/SoundType.h"
#include "framework/ZButton.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "platform/Image.h"
#include "platform/Text.h"

PlainLobby::PlainLobby() {
    setViewClassName("PlainLobby");
}

// The first of the main map that was not won yet, or the last one.
int PlainLobby::nextLevel() const {
    LevelsModel& levels = *getModel<LevelsModel>();
    int level = 1;
    while (levels.isLevelCompleted(level) && levels.getLevelById(level + 1))
        ++level;
    return level;
}

void PlainLobby::assignView() {
    attach<ZButton>("BtnPlay").click([this] { getController<GameController>()->startGame(nextLevel()); });
    keep(getController<GameController>()->on(GameController::UPDATE_MAP, [this] { updateTexts(); }));
    _background = assetManager()->getImage("ImageScreenGameBg");
    if (_background)
        viewContainer()->insert(_background, 0);
}

void PlainLobby::unassignView() {
    if (_background)
        _background->removeFromParent(true);
}

void PlainLobby::centerDialog() {
    Screen::centerDialog();
    if (!_background)
        return;
    const float width = resizeManager()->stageWidth(), height = resizeManager()->stageHeight();
    _background->setScale(1);
    _background->setScale(std::max(width / _background->width(), height / _background->height()));
}

void PlainLobby::updateTexts() {
    LevelsModel& levels = *getModel<LevelsModel>();
    int stars = 0;
    for (const LevelInfoVO& won : levels.passedLevelVOVec())
        stars += won.stars;
    translate("tfLevel", "level_text", {nextLevel()});
    text("tfStars").setText(std::to_string(stars) + "/" + std::to_string(3 * levels.ids().size()));
}

void PlainLobby::onShowComplete() {
    audioManager()->playMusic(AudioName::LOBBY_MUSIC, true);
}
