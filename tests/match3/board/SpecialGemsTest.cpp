// Gems with rules of their own: guns, baskets, pizzas, door buttons.
#include "match3/board/gems/BasketGemModel.h"
#include "match3/board/gems/DoorButton.h"
#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/gems/MatchDataVO.h"
#include "match3/board/gems/PizzaGemModel.h"
#include "match3/board/gems/WitchGunGemModel.h"
#include "match3/board/level/TextBoard.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

namespace {

// Goes through the generator, as a gem of a level would, so the type number picks the class. The
// cast gives null if the generator returns some other class, and the tests use the result without
// a check.
template <class Gem> std::shared_ptr<Gem> make(BoardContext& context, int type, const GemDetails& details) {
    GemRecord record{.type = type, .details = std::make_shared<GemDetails>(details)};
    return std::dynamic_pointer_cast<Gem>(GemModelGenerator::create(record, context));
}

// Makes a plain gem without the generator or a board, enough to serve as the gem that matches
// another.
GemPtr gemOf(int type, int subType = 0) {
    auto gem = std::make_shared<BaseGemModel>();
    gem->setType(type);
    gem->setSubType(subType);
    return gem;
}

// Fills in the entity and leaves the rest of the data at its defaults. The entity is a raw
// pointer, so the gem passed in has to live through the call; a temporary argument does, until the
// end of the full statement.
void match(BaseGemModel& gem, const GemPtr& by) {
    MatchDataVO data;
    data.entity = by.get();
    gem.matchMeBy(data);
}

}

TEST(Gun, ChargesShootsAndTakesTheNextColor) {
    BoardContext context;
    // Colors are used from the back of the list. The gun starts with 4, which needs two hits, and
    // after the shot goes past {5, 0}, which needs none, to {2, 1}.
    const auto gun = make<BaseGunGemModel>(context, GemTypes::GUN, {.colors = {{2, 1}, {5, 0}, {4, 2}}});
    int charges = 0;
    const Listener listener = gun->on(BaseGunGemModel::CHARGED, [&] { ++charges; });
    EXPECT_EQ(gun->getCurrentMatchColor(), 4);

    // Color 2 is in the list, but it is not the current color, so this match adds no charge.
    match(*gun, gemOf(2));
    EXPECT_EQ(charges, 0);
    match(*gun, gemOf(4));
    EXPECT_FALSE(gun->isCharged());
    match(*gun, gemOf(4));
    EXPECT_TRUE(gun->isCharged() && gun->activated && gun->combinationReserved);
    EXPECT_EQ(gun->priority, 1);
    // One hit more than needed still raises CHARGED: three hits of color 4 on a need of two give
    // two events in all.
    match(*gun, gemOf(4));
    EXPECT_EQ(charges, 2);

    // A charge is worth one shot. The second call returns false until the gun has been charged
    // again.
    EXPECT_TRUE(gun->shoot());
    EXPECT_FALSE(gun->shoot());
    gun->changeMarker();
    EXPECT_EQ(gun->getCurrentMatchColor(), 2);
    EXPECT_EQ(gun->chargeCount(), 1);
}

// After the shot, two ways of charging differ: matchMeBy leaves the gun empty, while the look
// around the matched cell charges it, provided that activated has been cleared.
TEST(Gun, IsChargedBesideAMatchEvenAfterItShot) {
    const auto board = boardFromText("R R");
    const auto gun = make<BaseGunGemModel>(board->context(), GemTypes::GUN, {.colors = {{0, 1}}});
    board->cells()[1]->putGem(gun);
    MatchDataVO data;
    data.cell = board->cells()[0];
    gun->matchMeBy(data);
    gun->shoot();
    gun->changeMarker();
    // The gun is a neighbour of the matched cell, but activated is still set from the first
    // charge, so it is passed over.
    BaseGunGemModel::checkGunAroundAndChargeIt(*board->cells()[0], data);
    EXPECT_FALSE(gun->isCharged()) << "still taken by the shot";
    gun->activated = false;
    gun->matchMeBy(data);
    EXPECT_FALSE(gun->isCharged());
    BaseGunGemModel::checkGunAroundAndChargeIt(*board->cells()[0], data);
    EXPECT_TRUE(gun->isCharged());
}

TEST(Gun, BoostersAndShotsChargeItAtOnce) {
    BoardContext context;
    MatchDataVO booster;
    // emplace creates the optional part and returns a reference to it, so the field can be set in
    // the same statement. The data object then carries a booster and no entity.
    booster.booster.emplace(MatchDataVO::Booster{}).count = 5;
    MatchDataVO shot;
    shot.parameters.emplace(MatchDataVO::Parameters{}).type = GemTypes::GUN_BULLET;
    for (const MatchDataVO& data : {booster, shot})
        for (const GemDetails& details : {GemDetails{.colors = {{1, 3}}}, GemDetails()}) {
            // Both kinds of data fill the gun in one hit, whether it still needs three charges of
            // color 1 or has no colors at all.
            const auto gun = make<BaseGunGemModel>(context, GemTypes::GUN, details);
            gun->matchMeBy(data);
            EXPECT_TRUE(gun->isCharged());
        }
}

TEST(Gun, TurnsClockwise) {
    BoardContext context;
    // Zero degrees points up and angles grow clockwise in steps of 45: -90 is left, -45 is
    // up-left, and 90 + 45 = 135 is down-right.
    const auto gun = make<BaseGunGemModel>(context, GemTypes::GUN, {.rotatable = true, .angle = -90});
    EXPECT_EQ(gun->aimDirection(), DirectionType::LEFT);
    gun->rotate();
    EXPECT_EQ(gun->aimDirection(), DirectionType::UP_LEFT);
    gun->rotate();
    EXPECT_EQ(gun->angleDegree(), 0);
    EXPECT_EQ(gun->aimDirection(), DirectionType::UP);
    gun->rotateTo(DirectionType::DOWN_RIGHT);
    EXPECT_EQ(gun->angleDegree(), 135);
}

TEST(WitchGun, IsDueAfterItsPeriodWithAnotherBullet) {
    BoardContext context;
    const auto gun = make<WitchGunGemModel>(context, GemTypes::WITCH_GUN,
                                            {.rotatable = true,
                                             .angle = 315,
                                             .period = 3,
                                             .bullets = {{"stone", 2}, {"sewn", 1, {1, -1, 4, -2}}}});
    std::vector<std::string> bullets;
    for (int move = 1; move <= 12; ++move) {
        // The test counts the moves itself. With a period of 3 the gun is due at 3, 6, 9 and 12,
        // and the bullet type differs from one due shot to the next, so four shots go through the
        // two types twice.
        gun->setChargeCount(gun->chargeCount() + 1);
        EXPECT_EQ(gun->isPeriodToShoot(), move % 3 == 0);
        if (gun->isPeriodToShoot())
            bullets.push_back(gun->getBulletType());
    }
    // The last type was "sewn", so the colors come from its list. Two calls give 1 and 4 once
    // each, in either order; the negative entries do not come up.
    EXPECT_THAT(bullets, ElementsAre("stone", "sewn", "stone", "sewn"));
    EXPECT_THAT((std::vector{gun->getBulletColor(), gun->getBulletColor()}),
                testing::UnorderedElementsAre(1, 4));
    // Nine steps of 45 from 315 come to 720 degrees, a full turn and one step, which is up.
    EXPECT_EQ(gun->getNextAimDirection(9), DirectionType::UP);

    // The count stands at 12, so the gun is due. An ordinary match leaves it due, while a gun
    // bullet ends that and leaves the gun destructible.
    match(*gun, gemOf(1));
    EXPECT_TRUE(gun->isPeriodToShoot());
    MatchDataVO shot;
    shot.parameters.emplace(MatchDataVO::Parameters{}).type = GemTypes::GUN_BULLET;
    gun->matchMeBy(shot);
    EXPECT_FALSE(gun->isPeriodToShoot() || gun->indestructible);
}

TEST(Basket, CountsItsColor) {
    BoardContext context;
    // Color 3 is ignored, the first 2 takes the count from 1 to 0, and the second 2 does not push
    // it below zero.
    const auto basket = make<BasketGemModel>(context, GemTypes::BASKET, {.goals = {{2, 1}}});
    for (int color : {3, 2, 2})
        basket->updateCount(color, DirectionType::UP);
    EXPECT_EQ(basket->getColorCount(), 0);
}

TEST(Pizza, IsReadyWhenEverySideHadItsColor) {
    BoardContext context;
    // A side with count 0 is done from the start, so just {1, 1} and {3, 1} are left to fill. Both
    // groups get the same goals, which shows that progress belongs to the group and not to the
    // values.
    const std::vector<ColorCount> goals = {{0, 0}, {1, 1}, {2, 0}, {3, 1}, {4, 0}, {5, 0}, {0, 0}, {1, 0}};
    std::vector<std::shared_ptr<PizzaGemModel>> parts;
    for (int group : {1, 2})
        for (int part = 0; part < 4; ++part)
            parts.push_back(make<PizzaGemModel>(context, GemTypes::PIZZA,
                                                {.goals = goals, .group = group, .part = part}));
    parts[1]->updateCount(1, DirectionType::RIGHT); // another side
    parts[1]->updateCount(2, DirectionType::UP);    // another colour
    parts[1]->updateCount(1, DirectionType::DOWN);  // between two parts
    EXPECT_EQ(parts[0]->goals()[1].count, 1);
    parts[1]->updateCount(1, DirectionType::UP);
    // The hit went to parts[1] but is read through parts[0]: the parts of a group share their
    // goals.
    EXPECT_EQ(parts[0]->goals()[1].count, 0);
    // After the turn, color 3 is accepted from below at parts[2], which fills the last open side.
    // All four parts of group 1 become ready together, and group 2 stays as it was.
    parts[0]->rotate();
    parts[2]->updateCount(3, DirectionType::DOWN);
    for (int i = 0; i < 8; ++i)
        EXPECT_EQ(parts[i]->isElementReadyFroCollectAny, i < 4);
}

TEST(DoorButton, OfSeveralColorsGoesOnToTheNext) {
    BoardContext context;
    const auto button = make<DoorButton>(context, GemTypes::DOOR_MULTI_BUTTON_TYPE,
                                         {.doorButtonConfig = {{1, 2}, {3, 0}, {4, 1}}});
    // Color 4 comes later in the list, so this hit is lost. Color 1 needs two hits, and the second
    // one activates the button and moves it on to 4.
    button->updateCount(4, 0);
    button->updateCount(1, 0);
    EXPECT_FALSE(button->activated);
    button->updateCount(1, 0);
    EXPECT_TRUE(button->activated && button->indestructible);
    EXPECT_EQ(button->prevDoorCurColor(), 1);
    EXPECT_EQ(button->doorCurColor(), 4);
    // While activated is set, damage changes nothing. The flag has to be cleared before the next
    // color can be hit.
    button->damage();
    EXPECT_EQ(button->doorCurColor(), 4);
    button->activated = false;
    // One hit finishes color 4, and the list starts over: the counter is back at 2, the need of
    // color 1.
    button->damage();
    EXPECT_EQ(button->prevDoorCurColor(), 4);
    EXPECT_EQ(button->counter(), 2);
}

TEST(DoorButton, OfOneColorLeavesTheBoard) {
    BoardContext context;
    const auto button = make<DoorButton>(context, GemTypes::DOOR_BUTTON_TYPE, {.doorButtonConfig = {{2, 1}}});
    // With no further color to go on to, the button is marked for collection and is no longer
    // indestructible, unlike the button with several colors.
    button->damage();
    EXPECT_TRUE(button->activated && button->isElementReadyFroCollectAny);
    EXPECT_FALSE(button->indestructible);
    EXPECT_EQ(button->prevDoorCurColor(), 2);
}

TEST(Goals, CountGems) {
    struct Case {
        int type, subType, count;
        ObjectiveRecord goal;
        bool counts;
    };
    // A goal without a subtype takes any variant of the type, while one with a subtype needs that
    // very one. A bug counts for its goal whatever its color, and a stone counts with one layer
    // left but not with two. A goal that is not actual still takes a plain gem but refuses a
    // basket.
    const Case cases[] = {
        {0, 0, -1, {.type = 0}, true},
        {0, 0, -1, {.type = 1}, false},
        {0, 0, -1, {.type = 0, .subType = GemSubType::H_BOMB}, false},
        {0, GemSubType::H_BOMB, -1, {.type = 0}, true},
        {0, GemSubType::H_BOMB, -1, {.type = 0, .subType = GemSubType::H_BOMB}, true},
        {0, GemSubType::H_BOMB, -1, {.type = 0, .subType = GemSubType::V_BOMB}, false},
        {0, GemSubType::BUG, -1, {.type = 4, .subType = GemSubType::BUG}, true},
        {2,
         GemSubType::COLOR_BOMB,
         -1,
         {.type = GemTypes::HAS_NO_COLOR, .subType = GemSubType::COLOR_BOMB},
         true},
        {GemTypes::STONE, 0, 1, {.type = GemTypes::STONE}, true},
        {GemTypes::STONE, 0, 2, {.type = GemTypes::STONE}, false},
        {0, 0, -1, {.type = 0, .objectiveType = LevelObjectiveTypes::CELL_TYPE}, false},
        {0, 0, -1, {.type = 0, .isActual = false}, true},
        {GemTypes::BASKET, 0, -1, {.type = GemTypes::BASKET}, true},
        {GemTypes::BASKET, 0, -1, {.type = GemTypes::BASKET, .isActual = false}, false},
    };
    for (const Case& one : cases) {
        BaseGemModel gem;
        gem.modify({.type = one.type, .subType = one.subType, .count = one.count});
        EXPECT_EQ(gem.isRequiredBy(LevelObjectiveVO(one.goal)), one.counts)
            << gem.toString() << LevelObjectiveVO(one.goal).toString();
        // An activated gem is refused by each goal above, even by those it matched a moment ago,
        // so that one gem is not counted twice.
        gem.activated = true;
        EXPECT_FALSE(gem.isRequiredBy(LevelObjectiveVO(one.goal)));
    }
}
