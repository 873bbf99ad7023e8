/*
 * Checks a field of cells and elements, the type tables behind them and the views that show them.
 * A level record is read into cells, which are then linked to their neighbours; gems, bombs and
 * platforms come from the field's factory and are placed on cells. Much of the file is about
 * lifetime: removed models and views are used again, held types outlive their table, and
 * destroying a field reports entities it can't account for. The size of a field is static, so it
 * has to be set before a level is read.
 */
#include "attic/entities/FieldModel.h"
#include "attic/entities/Views.h"
#include "core/LoggedLines.h"
#include "match3/actions/FieldAction.h"

namespace entities {

namespace {

struct Field : testing::Test {
    Field() {
        // The level below has 2 rows of 3 cells. This size is shared by all fields, also by the
        // ones that tests create themselves.
        FieldModel::sizeFactor = {2, 3};
        field.modify(JsonReader(level, "level"));
    }

    // Declared before the field, so it is built first and destroyed last, and is there for the
    // field's whole life.
    LoggedLines logged;
    const Json level = Json::parse(R"({"cells": [[1, 1.5, "abc"], ["c_90", 1, 1]], "shuffling": true})");
    FieldModel field;
};

// Turns a standard exception into its text, so a test can compare the message. Anything else that
// is thrown passes through.
template <class Call> std::string errorOf(const Call& call) {
    try {
        call();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "no error";
}

}

TEST(EntityTypes, AreFoundByIdAndByColourAndOutliveTheirTable) {
    const auto bomb = GemType::getType(GemType::ORANGE_T_BOMB);
    EXPECT_EQ(bomb->id, 9);
    EXPECT_STREQ(bomb->name, "orange T-bomb");
    EXPECT_EQ(bomb->reaction->id, ReactionType::AROUND);
    // Looks a gem up by the pair of its colour and its reaction; a pair without a gem gives null,
    // as red with SUPER does below.
    const auto by = [](int color, int reaction) {
        return GemType::getTypeBy(*ColorType::getType(color), *ReactionType::getType(reaction));
    };
    EXPECT_STREQ(by(ColorType::VIOLET, ReactionType::CROSS)->name, "violet L-bomb");
    EXPECT_EQ(by(ColorType::MULTI, ReactionType::SPLASH)->id, 32);
    // The gem and the time bomb tables list their first six colours from ORANGE on, so adding the
    // same offset to both gives a plain gem and its timed counterpart.
    for (int color = 0; color < 6; ++color) {
        const auto gem = GemType::getType(GemType::ORANGE + color);
        const auto timed = TimeBombType::getType(TimeBombType::ORANGE + color);
        EXPECT_STREQ(gem->color->name, gem->name);
        EXPECT_STREQ(timed->color->name, timed->name);
    }
    EXPECT_FALSE(by(ColorType::RED, ReactionType::SUPER) || GemType::getType(33) || ShredType::getType(0));
    EXPECT_THROW(EntityCategory::getCategory(9), std::out_of_range);
    EXPECT_EQ(PlatformType::getType(PlatformType::SIMPLE)->shapeFactor.toString(),
              "{rows:5, columns:5, cells:25}");

    DropChance drop{bomb, 0.25};
    // Emptying lets go of the type but leaves the chance at 0.25.
    drop.empty();
    EXPECT_TRUE(!drop.type && drop.chance == 0.25);

    // Clearing the table makes the next lookup build a new type 9. The one held here stays alive,
    // and both share a colour because the colour table wasn't cleared.
    GemType::empty();
    EXPECT_NE(GemType::getType(9), bomb);
    EXPECT_EQ(GemType::getType(9)->color, bomb->color);
}

TEST(EntitySizes, RefuseWhatLiesOutside) {
    // The flags take one of the 4 places away, which leaves 3 cells. Two flags for a single place
    // are refused.
    EXPECT_EQ(ShapeFactor(2, 2, {true, false}).cells, 3);
    EXPECT_THROW(ShapeFactor(1, 1, {true, true}), std::length_error);
    // 2^20 times 2^20 is 2^40 cells, more than a 32-bit int holds.
    EXPECT_THROW(SizeFactor(1 << 20, 1 << 20), std::out_of_range);
    // Row 2 of a field with 8 columns starts at 16, and column 3 makes it 19.
    EXPECT_EQ(FieldUtil::getIndex(2, 3, {9, 8}), 19);
    // Row 9 and column 8 both lie one past the end; the row is reported.
    EXPECT_EQ(errorOf([] { FieldUtil::getIndex(9, 8, {9, 8}); }), "Row value is out of range");
    EXPECT_EQ(FieldUtil::getDegToCellByRelativeRowColumn({1, 0}, true), -90);
    // A cell has no direction to itself, so the answer is not a number, and callers must test for
    // that.
    EXPECT_TRUE(std::isnan(FieldUtil::getDegToCellByRelativeRowColumn({0, 0})));

    IndexGenerator indexes;
    indexes.getNext();
    // Index 0 is given back twice but may be handed out just once, and -1 and 7 were never handed
    // out. The next two are therefore 0 and 1.
    for (const int index : {0, 0, -1, 7})
        indexes.release(index);
    EXPECT_EQ(indexes.getNext(), 0);
    EXPECT_EQ(indexes.getNext(), 1);
}

TEST_F(Field, ReadsItsCellsAndLinksThem) {
    const auto copy = field.clone();
    EXPECT_TRUE(copy->shuffling);
    EXPECT_EQ(copy->getCellAt(3)->toString(), "{index:3, category:cell, type:movable, type:movable, "
                                              "position:{row:1, column:0}, gravity:{in:4, out:0}}");
    EXPECT_FALSE(field.getCellAt(2)->spawning()) << "it is closed";
    // The list starts with the last cell of the record, so its order isn't that of the indexes.
    EXPECT_EQ(field.getCellsByType(CellType::getType(CellType::NORMAL)).front()->index(), 5);
    EXPECT_EQ(field.getCellsByColumn(2).size(), 2u);
    EXPECT_TRUE(field.getCellsByRow(2, false).empty());
    // The falling order ends in the top row.
    EXPECT_EQ(field.getCellsByFallingOrder().back()->row(), 0);
    // Cells hold their followers weakly, hence the lock. One row down from cell 0 is 0 + 3.
    EXPECT_EQ(field.getCellAt(0)->nextCellsByGravity().at(0).lock(), field.getCellAt(3));

    const auto below = field.getCellAt(3);
    // The local pointer keeps the cell itself alive, but the field and the neighbour above must
    // both stop finding it.
    below->dispose();
    EXPECT_FALSE(field.getCellByPositionAt(1, 0) || field.getCellAt(0)->getNeighborAt(DirectionType::DOWN));
}

// Each record fails on its shape or on a cell without a model. The cells read before the faulty
// one must not stay behind, so the total is 0 every time.
TEST_F(Field, AWrongLevelLeavesNoCells) {
    for (const auto& [cells, error] :
         {std::pair{"[[1, 2, 1], [1, 1, 91]]", "No model of cell at position:{row:1, column:2}"},
          {"[[1, 1, 1], [-1, 1e300, 1]]", "No model of cell at position:{row:1, column:0}"},
          {"[[1, 1, 1]]", "\"cells\" must be 2 lists of cells"},
          {"[1, 1]", "\"cells\" must be 2 lists of cells"}}) {
        FieldModel wrong;
        const Json record = {{"cells", Json::parse(cells)}};
        EXPECT_EQ(errorOf([&] { wrong.modify(JsonReader(record, "level")); }), error);
        EXPECT_EQ(wrong.cellsTotal(), 0);
    }
}

TEST_F(Field, ElementsArePlacedMatchedAndUsedAgain) {
    const auto gem = field.createGem(GemType::YELLOW);
    const auto bomb = field.createTimeBomb(TimeBombType::YELLOW, 7);
    const int index = gem->index();
    EXPECT_EQ(gem->toString(), "{index:" + std::to_string(index) + ", category:gem, type:yellow, cell:null}");
    // A gem and a time bomb of one colour match although their categories differ; a shred or an
    // ingredient doesn't match this gem.
    EXPECT_TRUE(gem->inspectToMatch(&bomb->elementType()));
    EXPECT_FALSE(field.createShred(ShredType::DOUBLE, 2)->inspectToMatch(&gem->elementType()));
    EXPECT_FALSE(gem->inspectToMatch(&field.createIngredient(IngredientType::CLEW)->elementType()));
    EXPECT_EQ(std::static_pointer_cast<TimeBombSnapshot>(bomb->makeSnapshot())->countdown, 7);

    field.addFieldElementToCell(0, gem);
    // An element stands on one cell at a time: moving the gem to cell 1 frees cell 0, and the bomb
    // then pushes the gem off cell 1.
    field.addFieldElementToCell(1, gem);
    EXPECT_FALSE(field.getCellAt(0)->owner());
    field.addFieldElementToCell(1, bomb);
    EXPECT_FALSE(gem->cell());
    // Made by the factory alone, this cell belongs to no field. It refuses the bomb, and the
    // refusal leaves the bomb on cell 1.
    const auto lonely = field.factory().createCell(0, CellType::NORMAL, {0, 0}, {}, true, true);
    EXPECT_THAT(errorOf([&] { lonely->designateOwner(bomb); }), testing::HasSubstr("outside of the field"));
    EXPECT_EQ(bomb->cell(), field.getCellAt(1));

    int ends = 0;
    // Counts only if the gem still has its index when the event is sent. Removing it twice, using
    // it again and destroying the field must still add up to one.
    const Listener listener = gem->on(EnumerableModel::DISPOSED, [&] { ends += gem->index() == index; });
    field.factory().removeProduct(gem);
    field.factory().removeProduct(gem);
    // The refused type must not use up the freed gem, which the next line gets back with its old
    // index.
    EXPECT_THROW(field.createGem(44), std::out_of_range);
    EXPECT_EQ(field.createGem(GemType::SUPER_BOMB), gem);
    EXPECT_TRUE(gem->index() == index && gem->hasReaction());
    EXPECT_NE(field.createGem(GemType::RED), gem);
    field.destroy();
    EXPECT_EQ(ends, 1);
    field.factory().close();
}

TEST_F(Field, TellsOfEntitiesThatAreNotListed) {
    const auto first = field.getCellAt(0);
    // Position 0, 0 is taken already. The extra cell is logged now and shows again as a mismatch
    // when the field is destroyed.
    field.createCell(CellType::NORMAL, {0, 0}, {}, false, false);
    EXPECT_TRUE(logged.has("Tried to create duplicate cell"));
    const auto platform = field.createPlatform(PlatformType::SIMPLE, {first}, 1);
    EXPECT_EQ(field.getPlatformAt(platform->index()), platform);
    field.destroy();
    EXPECT_TRUE(logged.has("cells mismatch"));
    EXPECT_FALSE(first->type() || platform->type());
}

TEST_F(Field, AnElementThatWasTakenOutOutlivesTheField) {
    const auto taken = field.createGem(GemType::RED), chosen = field.createGem(GemType::RED);
    field.removeFieldElement(*taken);
    EXPECT_EQ(field.getFieldElementsByType(GemType::getType(GemType::RED)),
              std::vector<FieldModel::Element>{chosen});
    field.addFieldElementToCell(4, chosen);
    field.removeFieldElementFromCell(4);
    EXPECT_FALSE(chosen->cell());
    field.selectFieldElement(chosen);
    // Removing the selected element also clears the selection, so the field doesn't point at
    // something that is gone.
    field.factory().removeProduct(chosen);
    EXPECT_FALSE(field.selectedFieldElement());

    field.destroy();
    // Taken out of the field earlier, this gem isn't cleared along with it and keeps its type.
    EXPECT_TRUE(taken->type());
    EXPECT_FALSE(logged.has("mismatch"));
}

TEST_F(Field, RefusesWrongNeighboursAndTutorialSteps) {
    const auto cell = field.factory().createCell(0, CellType::NORMAL, {0, 0}, {{12}}, true, true);
    EXPECT_EQ(cell->gravityIn(), Directions{DirectionType::NO});
    EXPECT_THAT(errorOf([&] { cell->assignNeighbors(CellModel::Cells(8)); }), testing::HasSubstr("length"));
    // Exactly 9 places are accepted, and just once: 8 fail on the length, a second 9 because the
    // cell is already linked.
    cell->assignNeighbors(CellModel::Cells(9));
    EXPECT_THAT(errorOf([&] { cell->assignNeighbors(CellModel::Cells(9)); }), testing::HasSubstr("again"));
    EXPECT_TRUE(cell->hasPrevCellsByGravity() && !cell->hasNextCellsByGravity());
    EXPECT_EQ(std::static_pointer_cast<CellSnapshot>(cell->makeSnapshot())->type, cell->type());
    EXPECT_EQ(typeOf(::CellSnapshot{}), cell->type());

    // Two entries make steps 0 and 1. The 2 and the -1 are ignored, so step 1 stays.
    field.tutorial = {5, 6};
    for (const int step : {1, 2, -1})
        field.setCurrentTutorialStep(step);
    EXPECT_EQ(field.currentTutorialStep(), 1);
}

TEST_F(Field, AViewHearsOfANewTypeUntilItIsDisposed) {
    // Brings setType into this struct's public part so that the test can call it.
    struct Changing : CellModel {
        using CellModel::CellModel, CellModel::setType;
    };
    struct Counting : CellView {
        using CellView::CellView;
        void typeChanged() override { ++changes; }
        int changes = 0;
    };
    const auto cell = std::make_shared<Changing>(CellType::getType(CellType::NORMAL));
    const auto view = std::make_shared<Counting>(cell);
    // The cell is NORMAL already, so the first turn changes nothing and only CLOSED is counted.
    // MOVABLE comes after the view is disposed and isn't heard.
    for (const int type : {CellType::NORMAL, CellType::CLOSED})
        cell->setType(CellType::getType(type));
    view->dispose();
    cell->setType(CellType::getType(CellType::MOVABLE));
    EXPECT_EQ(view->changes, 1);
}

TEST_F(Field, AViewIsUsedAgainWithoutItsPast) {
    const auto stage = std::make_shared<Container>();
    const auto view = GemView::create(field.createGem(GemType::RED));
    stage->add(view);
    view->add(std::make_shared<CellView>(field.getCellAt(0)));
    std::string last;
    const Listener listener = view->on(EnumerableView::DISPOSED, [&] { last += view->toString(); });
    GemView::remove(view);
    const auto blue = field.createGem(GemType::BLUE);
    // The removed view comes back for the blue gem, with the new index and without its old parent
    // or children.
    EXPECT_EQ(GemView::create(blue), view);
    EXPECT_TRUE(view->index() == blue->index() && view->poolable() && !view->parent() && view->count() == 0);
    view->dispose();
    // The text ends in red: the listener ran while the view still had its first gem, and it is
    // gone by the time the view is disposed with the blue one.
    EXPECT_THAT(last, testing::EndsWith("type:red, cell:null}"));
}

}
