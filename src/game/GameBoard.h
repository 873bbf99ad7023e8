// A level in play on the game screen: its board, the picture of it, and the turns that both go through.
#pragma once

#include "match3/animators/FieldActionsPlayer.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "match3/view/TQGameFieldView.h"

class SystemManager;

class GameBoard : BoardScreen {
public:
    GameBoard(SystemManager& systemManager, std::shared_ptr<GameFieldModel> model);
    ~GameBoard() override; // ends the play

    GameFieldModel& model() const { return *_model; }

    // The picture will stand in `place`, a child of the screen's view, to which `movesCounter` belongs too.
    void show(std::shared_ptr<Container> place, std::shared_ptr<const BoardArt> art,
              const DisplayObject& movesCounter);
    // Draws the board and begins the play, or goes on with it after the board was hidden.
    void play();
    bool hasBegun() const { return _hasBegun; }
    // Removes the picture. The level waits until it is shown and played again.
    void hide();
    TQGameFieldView* view() const { return _view.get(); }
    // Any touch of the whole screen. True when nobody else is to hear of it.
    bool touched(const Touch& touch);

private:
    Hold holdTouches() override;
    Hold holdRotation() override;
    std::shared_ptr<DisplayObject> screenObject() const override;
    Point movesCounterCenter() const override;
    std::string heroName() const override;
    bool hasAnyTutorial() const override;

    SystemManager& _systemManager;
    std::shared_ptr<GameFieldModel> _model;
    TQSwapGamePlayController& _play;
    GameScoreController& _score;
    std::unique_ptr<TQGameFieldView> _view;
    std::unique_ptr<FieldActionsPlayer> _actions;
    const DisplayObject* _movesCounter = nullptr; // while the board is shown
    bool _hasBegun = false;
};
