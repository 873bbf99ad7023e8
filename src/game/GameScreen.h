// The screen on which a level is played. It stays while the level is played again, and while the phone is
// turned.
#pragma once

#include "framework/dialogs/Screen.h"
#include "game/GameBoard.h"
#include "hud/SettingsPanel.h"

#include <memory>

class Companions;

class GameController;
class GameFieldProgressBar;
class Image;
class UICounterPanel;

struct PlayLevel {
    int level = 1;
    std::shared_ptr<const Json> levelTop; // scores of friends
};

class GameScreen : public ScreenFor<PlayLevel> {
public:
    static constexpr const char* LOG = "GameScreen";

    GameScreen();
    ~GameScreen() override;

    GameBoard* board() const { return _board.get(); } // none while no level is played
    Companions& companions() const { return *_companions; }

private:
    bool isSpinnerEnabled() const override { return false; } // the curtain hides its loading
    std::vector<std::string> additionalPackNames() override;
    std::vector<std::string> postLoadPackNames() override { return {"sound"}; }
    void assignView() override;
    void unassignView() override;
    void onShowComplete() override;
    void centerDialog() override;

    void createGameField();
    void showGameField();
    void showTutorial();
    void restartGame();
    void gameWon();

    void showBackground(Point size);
    void fitBoard();
    void hideForLater();
    void exit();
    void touched(const Touch& touch);

    std::unique_ptr<GameBoard> _board;
    std::vector<Listener> _boardListeners;
    std::shared_ptr<Container> _boardPlace;
    std::shared_ptr<Image> _background;
    std::shared_ptr<UICounterPanel> _counterPanel;
    std::shared_ptr<GameFieldProgressBar> _progressBar;
    SettingsPanel _settings;
    std::shared_ptr<Companions> _companions;
};
