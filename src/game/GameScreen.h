// The screen on which a level is played. It stays while the level is played again, and while the phone is
// turned.
#pragma once

#include "framework/dialogs/Screen.h"
#include "game/GameBoard.h"
#include "player/DialogRequests.h"

class BoardControls;
class CoinsPanel;
class GameFieldProgressBar;
class Image;
class LevelFigures;
class SettingsPanel;
class UICounterPanel;
class VideoContinueButton;
class ZButton;

class GameScreen : public ScreenFor<PlayLevel> {
public:
    static constexpr const char* LOG = "GameScreen";

    GameScreen();

    bool isSpinnerEnabled() const override { return false; }

    GameBoard* board() const { return _board.get(); } // none while no level is played
    BoardControls& controls() const { return *_controls; }
    // The coins are seen only in the lesson that makes a present of some.
    CoinsPanel& coinsPanel() const { return *_coins; }
    void showCoinsInsteadOfSettings(bool areCoinsShown);

private:
    std::vector<std::string> additionalPackNames() override;
    std::vector<std::string> postLoadPackNames() override { return {"sound"}; }
    void beginShowing() override;
    void assignView() override;
    void unassignView() override;
    void endShowing() override;
    void endLevel();
    void recreateView() override;
    void doWhatIsDue();
    void showStart() override;
    void onShowComplete() override;
    void placeParts() override;

    void createGameField();
    void showGameField();
    void showFriendsScores();
    void hideGameField();
    void showTutorial();
    bool hasLesson() const;
    void restartGame();
    void gameWon();

    void addButtons();
    void enableButtons(bool isEnabled);
    void followTouches();
    void exit();

    void showBackground();
    void centreButtons();
    void fitBoard();

    std::shared_ptr<const Json> _levelTop;
    bool _isRebuildDue = false, _isExitDue = false; // as soon as the board rests
    std::unique_ptr<GameBoard> _board;
    std::vector<Listener> _boardListeners;
    std::shared_ptr<Container> _boardPlace;
    std::shared_ptr<Image> _background;
    std::shared_ptr<GameFieldProgressBar> _progressBar;
    const std::shared_ptr<BoardControls> _controls;
    const std::shared_ptr<SettingsPanel> _settings;
    CoinsPanel* _coins = nullptr;
    ZButton* _settingsButton = nullptr;

    // Of one attempt
    std::shared_ptr<UICounterPanel> _counterPanel;
    std::shared_ptr<LevelFigures> _figures;
    std::shared_ptr<VideoContinueButton> _videoButton;
};
