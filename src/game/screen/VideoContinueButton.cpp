/*
 * Shows a button if a video can be offered, plays the video and pays out the bonus. Availability
 * is worked out when the view is assigned or when `checkForVideoAds` is called, and `_isAvailable`
 * keeps the answer for the press. The first cascade hides the button. The reward is static and
 * looks up the current level itself, so it doesn't need the button to be alive when the video
 * ends.
 */
#include "game/screen/VideoContinueButton.h"

#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "game/VideoAdsController.h"
#include "heroes/HeroesController.h"
#include "match3/turn/GameScoreController.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"

VideoContinueButton::VideoContinueButton(GameFieldModel& board, bool isAllowed)
    : _board(board),
      _isAllowed(isAllowed) {
    setClickSound("click");
    click([this] { showVideo(); });
}

void VideoContinueButton::assignView() {
    keep(_board.on(BaseGameFieldEvent::CASCADE_BEGIN, [this] { viewObject()->setVisible(false); }));
    checkForVideoAds();
}

void VideoContinueButton::checkForVideoAds() {
    Log::log(LOG, this, "(checkForVideoAds) isLowerBoxEnabled=");
    const int age = getController<PlayerController>()->mePlayerModel().timeSinceRegistrationSec();
    // A player who registered less than VIDEO_ADS_TIMEOUT seconds ago gets no offer. The videos'
    // controller is asked last, only when the other conditions hold.
    _isAvailable = _isAllowed && age >= VideoAdsController::VIDEO_ADS_TIMEOUT &&
                   getController<VideoAdsController>()->checkAvailableVideo();
    viewObject()->setVisible(_isAvailable);
}

void VideoContinueButton::updateTexts() {
    const LanguageManager& words = *languageManager();
    // The boss is tested before the time, as in `reward`. The two orders must agree, or the button
    // would promise another bonus than the one paid.
    if (_board.checkIsBossLevel())
        text("txt").setText("+" + std::to_string(VideoAdsController::DAMAGE_BONUS) + "% " +
                            words.get("power_text"));
    else if (_board.levelType() == LevelType::TIME)
        text("txt").setText("+" + words.get("seconds", {VideoAdsController::TIME_BONUS}));
    else
        translate("txt", "add_move_text");
}

void VideoContinueButton::showVideo() {
    if (!_isAvailable)
        return Log::log(LOG, this, "GameScreen::videoButton_onClick, isVideoAdsAvailable =", _isAvailable);
    Log::log(LOG, this, "(askFriendForMovesOrTime) isVideoAdsAvailable:", _isAvailable);
    // The reward belongs to the level, so it also comes when a turned window has ended this button.
    auto disappear = forView([this] {
        // The flag is cleared as well as the button hidden, so a further press can't start a
        // second video.
        _isAvailable = false;
        viewObject()->setVisible(false);
    });
    getController<VideoAdsController>()->showVideo([disappear]() mutable {
        disappear();
        reward();
    });
}

void VideoContinueButton::reward() {
    Log::log(LOG, TypeKey::of<VideoContinueButton>(), "GameScreen::videoAdsController_onReward");
    // The session's board is asked for now, because the level may have ended during the video.
    // Then there is nothing to reward.
    const auto board = getModel<LevelsModel>()->gameSessionFieldModel();
    if (!board)
        return Log::log(LOG, TypeKey::of<VideoContinueButton>(),
                        "GameScreen::videoAdsController_onReward, gameController =",
                        TypeKey::of<GameController>(), ", gameFieldModel = null");
    getController<GameController>()->isAskedFriend = true;
    if (board->checkIsBossLevel()) {
        auto& heroes = *getController<HeroesController>();
        // The extra damage is set first, and the bonus points are read from the same controller
        // after it.
        heroes.setExtraBossDamage(VideoAdsController::DAMAGE_BONUS);
        return getController<GameScoreController>()->setBonusPoints(heroes.getCountAddingScorePoints());
    }
    const bool isTimed = board->levelType() == LevelType::TIME;
    board->addCount(isTimed ? VideoAdsController::TIME_BONUS : VideoAdsController::MOVES_BONUS);
    // The counter on the screen listens for this event and redraws the new count.
    board->dispatch(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE);
}
