// A level that is being played on a small board that nobody looks at.
#pragma once

#include "game/PlayStage.h"
#include "game/TestGame.h"
#include "match3/board/level/TextBoard.h"

// Has no pictures, buttons or counter to point at, so a skill that asks for a place gets none. A
// test may switch hasLesson while a skill waits.
struct NoStage : PlayStage {
    const Pack& pictures() const override { return noPictures; }
    bool isBoosterTouch(Point) const override { return false; }
    bool isLessonRunning() const override { return hasLesson; }
    Hold greyOutBoosters() override { return nullptr; }
    std::optional<Point> getBoosterButtonPositionByID(const std::string&) const override { return {}; }
    std::optional<Point> usefulButtonPosition() const override { return {}; }
    std::optional<Rect> movesCounter() const override { return {}; }

    Pack noPictures;
    bool hasLesson = false;
};

struct TestPlay : TestGame {
    void begin(const char* rows) {
        FieldEditorVO level = levelFromText(rows);
        level.count = 20;
        // 99 is far more than sixteen cells hold, so a skill that clears a few gems doesn't win
        // the level under a test.
        level.screens[0].objectives = {{.type = 5, .objectiveCount = 99}};
        board = std::make_shared<GameFieldModel>(std::make_shared<FieldEditorVO>(level), BoardContext(4));
        board->addCellEntityModelGenerator();
        play().runGameSession(board);
        // The session must be running before the game starts. The second that follows lets the
        // start pass, so the first touch of a test finds a waiting board.
        play().startGame();
        stage.wait(1);
    }

    TQSwapGamePlayController& play() { return *systemManager.getController<TQSwapGamePlayController>(); }

    NoStage playStage;
    std::shared_ptr<GameFieldModel> board;
};
