// Whenever the board waits, the player sees exactly what it holds.
#include "match3/ShownBoard.h"

#include "match3/animators/FieldActionAnimator.h"
#include "match3/mechanics/moves/MoveSearch.h"

#include <filesystem>
#include <numbers>

// Plays boards swap by swap and compares what the view shows with what the model holds once the
// board is at rest. expectTrueToModel() walks over the cells: each feature needs a view at the
// cell's centre, each gem a visible one in place, at full size, opaque and unturned. Then it
// counts the pictures in the gem layer, since the walk finds missing ones but not those left over.
// Callers settle the board and wait 1.5 seconds more before they ask. A failed ASSERT ends only
// this function, so a caller that wants to stop must look at HasFailure().
static void expectTrueToModel(const ShownBoard& shown, const std::string& when) {
    size_t gems = 0;
    for (const CellModel* cell : shown.board->cells()) {
        const Point place = shown.view->getCellCenterPoint(cell->position());
        for (const FeaturePtr& feature : cell->getFeatures()) {
            const auto view = shown.view->getCellFeatureByModel(*feature);
            ASSERT_TRUE(view) << when << feature->toString();
            EXPECT_EQ(view->position(), place) << when << feature->toString();
        }
        if (!cell->gem())
            continue;
        const auto view = shown.view->getEntityViewByModel(*cell->gem());
        const std::string what = when + cell->gem()->toString();
        ASSERT_TRUE(view) << what;
        // Cannons and jugs have layers of their own.
        gems += cell->gem()->type() != GemTypes::GUN && cell->gem()->type() != GemTypes::WITCH_GUN &&
                cell->gem()->type() != GemTypes::REED_GENERATOR;
        EXPECT_TRUE(view->stage() && view->visible() && !view->disposed()) << what;
        EXPECT_LT((view->position() - place).length(), 0.01f) << what;
        EXPECT_NEAR(view->scaleX(), 1, 0.01f) << what;
        EXPECT_NEAR(view->alpha(), 1, 0.01f) << what;
        // Full turns leave no remainder, so a gem that came round by 2 pi counts as unturned.
        EXPECT_NEAR(std::remainder(view->rotation(), 2 * std::numbers::pi), 0, 0.01f) << what;
    }
    EXPECT_EQ(shown.view->entitisLayer().count(), gems) << when << "\n" << toText(*shown.board);
}

TEST(Picture, IsTrueToTheBoardWheneverItWaits) {
    int turns = 0;
    for (uint64_t seed = 1; seed <= 6; ++seed) {
        ShownBoard shown("R^ O^ Y^ G^ B^ V^ R^ O^\n"
                         "Y  G  B- V  R& O| Y  G\n"
                         "B  V= R  Ox Y  G  B~ V\n"
                         "R+ O  P2 G  B  S2 R  O@\n"
                         "Y  G~ B  V% R* O  Y= G\n"
                         "B  V  R  O  Y  G  B  V\n"
                         "Ro O  Y  C2 B  V& P3 O\n"
                         "Y  G  B  V  R  O  Y  G",
                         seed);
        shown.frame = seed % 2 ? 1.0 / 60 : 0.2; // a slow phone shows the same board
        for (int turn = 0; turn < 12; ++turn, ++turns) {
            shown.settle();
            if (!shown.isWaiting())
                break;
            // What still flies or fades is no part of the board.
            shown.stage.wait(1.5);
            expectTrueToModel(shown, "seed " + std::to_string(seed) + " turn " + std::to_string(turn) + " ");
            if (HasFailure())
                return;
            const auto move = MoveSearch(*shown.board).first();
            if (!move)
                break;
            shown.swap(move->from->position(), move->to->position());
        }
    }
    // Six boards of at most twelve turns make 72; this makes sure that enough of them were really
    // compared.
    EXPECT_GT(turns, 40);
}

TEST(Picture, IsTrueToEveryLevelOfTheGame) {
    for (const auto& file : std::filesystem::directory_iterator("content/levels")) {
        const std::string name = file.path().stem();
        const auto level = FieldEditorVO::parse(Json::parse(readWhole(file.path())));
        ASSERT_TRUE(level) << name;
        ShownBoard shown(*level);
        shown.settle();
        for (int turn = 0; turn < 4 && shown.isWaiting(); ++turn) {
            const Move move = *MoveSearch(*shown.board).first();
            shown.swap(move.from->position(), move.to->position());
            if (turn == 3)
                shown.film("level " + name, 1.6, 4, 4);
            shown.settle();
        }
        shown.stage.wait(1.5);
        // A level may be over within these turns, and then nothing is compared.
        if (shown.isWaiting())
            expectTrueToModel(shown, name + " ");
    }
}

// The moment in a level of the game at which its mechanic shows what it does.
struct Moment {
    // name serves both the test and its film, so it has no spaces; level is the file name without
    // .json.
    const char *name, *level;
    std::function<bool(const FieldAction&)> isAction; // it begins with such an action,
    const char* command = nullptr;                    // or else with this command
    double seconds = 1.2;
};

// Judges an action by the gem in its snapshot and not by the one now in the cell, which may
// already be another; an action without a gem does not match.
static auto gemHit(int type) {
    return [type](const FieldAction& action) { return action.cell.gem && action.cell.gem->type() == type; };
}

// A thing that takes several hits still lies in its cell after the first ones. It has gone only
// when the cell holds something other than the gem of the snapshot, or nothing.
static auto gemGoes(int type) {
    return [type](const FieldAction& action) {
        return gemHit(type)(action) && action.cell.cell->gemPtr() != action.cell.gem;
    };
}

// The action type is compared first: the feature of the snapshot is followed without a check for
// null, so only types that bring a feature may get that far.
static auto featureHit(int type, int actionType) {
    return [=](const FieldAction& action) {
        return action.actionType == actionType && action.cell.cellFeature->type() == type;
    };
}

// A nullptr in third place leaves the predicate empty, and the command named after it decides.
static const Moment MOMENTS[] = {
    {"key", "07-a-tree-of-keys", gemGoes(GemTypes::FIRST_TO_COLLECT)},
    {"patch", "08-a-quilt", gemHit(GemTypes::PATCH)},
    {"reedCut", "09-a-pond",
     featureHit(CellFeatureTypes::REED_FEATURE_ELEMENT, FieldActionType::COLLECT_CELL_FEATURE)},
    {"reedGrows", "09-a-pond", nullptr, "ReedGeneratorCommand"},
    {"thorns", "10-a-rosebush",
     featureHit(CellFeatureTypes::GRID_FEATURE_ELEMENT, FieldActionType::COLLECT_CELL_FEATURE)},
    {"label", "11-a-bathtub", gemHit(GemTypes::LABEL_ELEMENT_TYPE)},
    {"stone", "12-a-bridge", gemHit(GemTypes::STONE)},
    {"cocoon", "13-a-mulberry-leaf", gemGoes(GemTypes::COCOON)},
    {"wolf", "15-the-wolf-at-the-curtain", nullptr, "AddBlockElementsCommand"},
    {"butterfly", "17-a-butterfly", gemHit(GemTypes::BUTTERFLY_3)},
    {"tracery", "19-a-mosaic", featureHit(CellFeatureTypes::TRACERY, FieldActionType::COLLECT_CELL_FEATURE)},
    {"door", "20-a-city-gate", gemHit(GemTypes::DOOR_BUTTON_TYPE), nullptr, 2.4},
    {"cannon", "21-a-ship-with-cannons", nullptr, "GunsActivateCommand", 0.8},
    {"basket", "23-market-day", gemGoes(GemTypes::BASKET)},
    {"pie", "24-a-pie-on-the-sill", gemGoes(GemTypes::PIZZA)},
    {"dragon", "30-the-dragon-on-the-hoard", nullptr, "AddBlockElementsCommand", 0.6},
    {"ogre", "s1-5-the-ogre-wants-his-supper", nullptr, "DestroyCellsCommand", 0.6},
    {"troll", "s3-5-the-troll-under-the-bridge", nullptr, "AddBlockElementsCommand", 0.6},
    {"alarmClock", "25-an-alarm-clock",
     [](const FieldAction& action) { return action.cell.gem && action.cell.gem->isBomb(); }},
    {"secret", "42-a-castle-with-a-secret", gemHit(GemTypes::DOOR_BUTTON_TYPE), nullptr, 2.4},
    {"frog", "34-the-frog-prince", nullptr, "BugMoveCommand", 0.6},
    {"ball", "36-the-golden-ball", gemGoes(GemTypes::BALL)},
    {"floe", "38-an-ice-floe", nullptr, "FlyingCellsCommand"},
    {"witchsHat", "40-the-witchs-hat", nullptr, "WitchGunsActivateCommand"},
    {"brew", "s2-5-the-witch-and-her-brew", nullptr, "ColorizeCellsCommand"},
    {"river", "s2-4-a-river", nullptr, "MatchEntitiesCombination"},
};

class Mechanics : public testing::TestWithParam<Moment> {};

// Moves are drawn by chance until the moment comes.
TEST_P(Mechanics, ShowThemselvesInTheirLevels) {
    const Moment& moment = GetParam();
    auto level =
        FieldEditorVO::parse(Json::parse(readWhole("content/levels/" + std::string(moment.level) + ".json")));
    ASSERT_TRUE(level);
    ShownBoard shown(*level);
    // More than the 200 turns of the loop below, so that the count does not run out first.
    shown.board->setCount(500);
    for (const ObjectivePtr& goal : shown.board->objectives())
        goal->viewPointX = ShownBoard::SIZE / 2;
    const Listener actions =
        shown.board->on(FieldActionAnimator::ANIMATION_START, [&](const FieldAction* action) {
            // Only the first matching action is kept, so later ones do not move the spot. A filled
            // closeUp is also the sign that the moment has come.
            if (!shown.closeUp && moment.isAction && moment.isAction(*action))
                shown.closeUp = action->cell.cell->position();
        });
    // Guns have their command in every turn, but it only lasts when they shoot.
    const auto hasCome = [&] {
        const BaseGameCommand* running = shown.controller.getGameCommandsMap()->currentCommand();
        if (!moment.command)
            return shown.closeUp.has_value();
        // Compares the end of the type's name, since some compilers put its length before it.
        // WitchGunsActivateCommand ends in the same words and takes this way too.
        if (std::string_view(moment.command).ends_with("GunsActivateCommand"))
            return running && std::string_view(typeid(*running).name()).ends_with(moment.command);
        return shown.logged.has(moment.command);
    };
    shown.settle();
    // A fixed seed draws the same moves in each run, so a moment that was found once is found
    // again.
    Random random(1);
    for (int turn = 0; turn < 200 && shown.isWaiting() && !hasCome(); ++turn) {
        // Old lines are dropped before each swap, which keeps the search in them short; errors
        // stay.
        std::erase_if(shown.logged.lines,
                      [](const std::string& line) { return !line.starts_with("[ERROR]"); });
        const std::vector<Move> moves = MoveSearch(*shown.board).all();
        const Move move = moves[random.below(static_cast<int>(moves.size()))];
        shown.swap(move.from->position(), move.to->position());
        // Returns in the middle of the turn if the moment comes, so that the film can start there;
        // a turn gets at most 30 seconds.
        shown.waitUntil([&] { return shown.isWaiting() || hasCome(); }, 30);
    }
    ASSERT_TRUE(hasCome());
    shown.film(std::string("mechanic ") + moment.name, moment.seconds, 12, 6);
    shown.settle();
    shown.stage.wait(1.5);
    if (shown.isWaiting())
        expectTrueToModel(shown, "");
}

INSTANTIATE_TEST_SUITE_P(, Mechanics, testing::ValuesIn(MOMENTS),
                         [](const auto& moment) { return moment.param.name; });

// Splashes, falling gems, tokens and points come from three textures, in any order.
TEST(Picture, OfAFullCascadeTakesFewCallsToDraw) {
    std::string rows;
    // Cell 10 is row 1, column 1: (1 + 2) % 6 picks G and 10 % 8 picks +, which makes G+. Six of
    // eight cells get a mark, the other two a blank.
    for (int cell = 0; cell < 81; ++cell)
        rows += std::string(1, "ROYGBV"[(cell % 9 + cell / 9 * 2) % 6]) + "-|+x@o  "[cell % 8] +
                (cell % 9 == 8 ? "\n" : " ");
    ShownBoard shown(rows);
    shown.stage->resizeWindow(320, 240);
    shown.view->resize({0, 0, shown.stage->stageWidth(), shown.stage->stageHeight()});
    shown.settle();
    const Move move = *MoveSearch(*shown.board).first();
    ASSERT_TRUE(shown.swap(move.from->position(), move.to->position()));
    int most = 0;
    for (int frame = 0; frame < 20; ++frame) {
        shown.stage.wait(0.1);
        shown.stage->render();
        // Of twenty pictures, 0.1 seconds apart, the worst is judged, since a mean would hide a
        // peak.
        most = std::max(most, shown.stage->drawCalls());
    }
    // Without a large cascade there would be little to draw, and few calls would prove nothing.
    EXPECT_GT(shown.score.currentScore(), 200);
    EXPECT_LE(most, 5);
}
