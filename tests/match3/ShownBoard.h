// A level on a stage without a screen, with the game's own pictures. Films of it lie beside the test program.
//
//     ShownBoard shown("R G R\nG R G\nB B Y");
//     shown.swap({1, 1}, {0, 1});
//     shown.film("three in a row", 1.2);
#pragma once

#include "core/LoggedLines.h"
#include "match3/PlainScreen.h"
#include "match3/animators/FieldActionsPlayer.h"
#include "match3/board/level/TextBoard.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "match3/turn/TQSwapWaitMatchCommand.h"
#include "platform/basics/Json.h"
#include "platform/display/Image.h"
#include "platform/motion/SkeletonData.h"
#include "platform/text/Text.h"
#include "tools/StageForTests.h"

#include <iterator>
#include <nlohmann/json.hpp>

inline Bytes readWhole(const std::string& name) {
    std::ifstream file(name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// What every board of this run shows. Textures outlive the stage.
inline const std::shared_ptr<const BoardArt>& boardArt() {
    static std::shared_ptr<const BoardArt> loaded;
    if (loaded)
        return loaded;
    const std::string folder = "build/content/install/assets/AND_HD/";
    auto art = std::make_shared<BoardArt>();
    for (const auto& [pack, puppets] : BoardArt::SOURCES) {
        const std::string file = folder + pack + "/" + pack;
        const Bytes picture = readWhole(file + ".png"), xml = readWhole(file + ".xml");
        if (picture.empty() || xml.empty())
            throw std::runtime_error("build the assets first: " + file);
        // Its pixels are kept, for each test shows it on another stage.
        art->add(Atlas::fromXml(Texture::fromBitmap(Bitmap::decode(picture).value()),
                                {reinterpret_cast<const char*>(xml.data()), xml.size()}, pack));
        if (puppets) {
            const std::string data = folder + pack + "/" + puppets + ".json";
            art->addPuppets(puppets, SkeletonData::fromJson(Json::parse(readWhole(data)), data));
        }
    }
    const Bytes face = readWhole("/usr/share/fonts/truetype/comfortaa/Comfortaa-Bold.ttf");
    fonts::registerFace("Comfortaa Bold", face);
    fonts::registerFace("Comfortaa Bold Brown", face, {0.09f, 0x5b2b1b});
    fonts::registerFace("derezabold", face, {0.09f, 0x3d2c57});
    return loaded = art;
}

// A goal that no cascade fulfils.
inline FieldEditorVO withGoal(std::string_view rows) {
    FieldEditorVO level = levelFromText(rows);
    level.screens.front().objectives.push_back({.type = 0, .objectiveCount = 999});
    return level;
}

class ShownBoard {
public:
    static constexpr float SIZE = 960;

    explicit ShownBoard(std::string_view rows, uint64_t seed = 1) : ShownBoard(withGoal(rows), seed) {}

    explicit ShownBoard(const FieldEditorVO& level, uint64_t seed = 1, bool isFilled = true)
        : board(boardFromLevel(level, seed)) {
        board->context().log = [this](LogLevel level, std::string_view channel, std::string_view line) {
            logged.lines.emplace_back(line);
            EXPECT_NE(level, LogLevel::Error) << channel << ": " << line;
        };
        if (isFilled)
            board->addCellEntityModelGenerator();
        stage->add(std::make_shared<Quad>(SIZE, SIZE, 0x5b3d70));
        stage->add(place);
        view.emplace(place, board, boardArt(), stage->clock(), screen);
        view->resize({0, 0, SIZE, SIZE});
        player.emplace(controller.fieldActions(), *view);
        touches = view->cellsGroundLayer().on(DisplayObject::TOUCH, [this](const Touch& touch) {
            if (controller.touch(touch, view->getCellAt(touch.global)))
                view->cellsGroundLayer().stopEvent();
        });
        score.initialize(*board);
        controller.setScoreController(score);
        controller.runGameSession(board, &*view);
        controller.startGame();
    }

    ~ShownBoard() {
        controller.clearGameSession();
        for (const std::string& line : logged.lines)
            EXPECT_FALSE(line.starts_with("[ERROR]")) << line;
    }

    // Until the board waits for a move, and stands there whole.
    void settle(double most = 30) {
        stage.wait(std::max(0.0, 1 - stage->clock().now()));
        waitUntil([this] { return isWaiting(); }, most);
    }
    template <class Condition> void waitUntil(Condition isSo, double most = 10) {
        for (double time = 0; time < most && !isSo(); time += frame)
            stage->step(frame);
    }
    bool isWaiting() const { return controller.swapCommand() && !controller.swapCommand()->isSwapping(); }

    bool swap(CellPosition from, CellPosition to) {
        TQSwapWaitMatchCommand* waiting = controller.swapCommand();
        return waiting &&
               waiting->swap(*board->fieldUtils().getCellAt(from), *board->fieldUtils().getCellAt(to));
    }

    Point middle(CellPosition cell) const { return place->toGlobal(view->getCellCenterPoint(cell)); }

    // Pictures of the board and what is around it, so many seconds in all, row by row. They take their time,
    // so that only FILMS=1 makes them; otherwise the seconds just pass.
    void film(const std::string& name, double seconds, int pictures = 16, int columns = 4) {
        if (!std::getenv("FILMS"))
            return stage.wait(seconds);
        constexpr float size = 480, GUTTER = 10;
        const Rect board = view->cellsGroundLayer().bounds(&*stage);
        const float side = closeUp ? size : std::min(std::max(board.width, board.height) * 1.1f, SIZE);
        const Point corner = (closeUp ? middle(*closeUp) : board.center()) - Point{side / 2, side / 2};
        const Rect area{std::clamp(corner.x, 0.0f, SIZE - side), std::clamp(corner.y, 0.0f, SIZE - side),
                        side, side};
        Bitmap sheet(int(size) * columns, int(size) * ((pictures + columns - 1) / columns));
        for (int picture = 0; picture < pictures; ++picture) {
            Bitmap cut{int(side), int(side)};
            cut.copy(stage->picture(), area, {});
            sheet.copy(cut.scaled(int(size), int(size)), {0, 0, size - GUTTER, size - GUTTER},
                       {float(picture % columns) * size, float(picture / columns) * size});
            stage.wait(seconds / pictures);
        }
        StageForTests::save(sheet, name);
    }

    double frame = 1.0 / 60;             // how long each one takes while it settles
    std::optional<CellPosition> closeUp; // a film shows only what lies around this cell
    LoggedLines logged;
    StageForTests stage{int(SIZE), int(SIZE)};
    std::shared_ptr<GameFieldModel> board;
    GameScoreController score;
    TQSwapGamePlayController controller{stage->clock()};
    PlainScreen screen;
    std::shared_ptr<Container> place = screen.place;
    std::optional<TQGameFieldView> view;
    std::optional<FieldActionsPlayer> player;
    Listener touches;
};
