#include "match3/animators/FieldActionsPlayer.h"
#include "match3/board/TextBoard.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "match3/view/TQGameFieldView.h"
#include "tools/StageForTests.h"

TEST(VisibleBoard, Draws) {
    StageForTests stage(960, 960);
    auto board = std::shared_ptr(boardFromText("R G B\nG R B\nR G Y"));
    auto parent = std::make_shared<Container>();
    stage->add(parent);
    TQGameFieldView view(parent, board, std::make_shared<BoardArt>(), stage->clock());
    view.resize({0, 0, 960, 960});
    TQSwapGamePlayController controller(stage->clock());
    FieldActionsPlayer player(controller.fieldActions(), view);
    controller.runGameSession(board, &view);
    controller.startGame();
    stage.wait(1);
}
