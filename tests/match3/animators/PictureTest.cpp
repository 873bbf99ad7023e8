// Whenever the board waits, the player sees exactly what it holds.
#include "match3/ShownBoard.h"

#include "match3/mechanics/moves/MoveSearch.h"

#include <filesystem>
#include <numbers>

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
        if (shown.isWaiting())
            expectTrueToModel(shown, name + " ");
    }
}
