/*
 * Opens the dialog shown when moves run out, then attaches the hidden offers to its view and looks
 * for their three parts by name.
 */
#include "attic/results/HiddenMovesOffers.h"
#include "plays/map/Traveller.h"

TEST(HiddenMovesOffers, WouldOfferMovesForMoneyALoginAndFriends) {
    Traveller robot({.level = 12});
    robot.openMap();
    robot.screens().show(PlayLevel{12});
    robot.until("the level begins", [&] { return robot.canMove(); });
    robot.dialogs().show(OutOfMoves{12, "plus5"});
    robot.await<OutOfMoves>("more moves are offered");
    // Asked before the offers are attached, because SocialBtn is one of the parts they bring.
    EXPECT_FALSE(Robot::find(*robot.stage, "SocialBtn"));

    const auto offers = makeComponent<HiddenMovesOffers>();
    offers->setViewObject(robot.dialogs().currentDialog()->viewObject());
    robot.look("out_of_moves_hidden");
    for (const char* name : {"SocialBtn", "ButtonEnerSocial", "PermissionShowFriendsPrefail"})
        EXPECT_TRUE(Robot::find(*robot.stage, name)) << name;
    EXPECT_EQ(robot.errors(), "");
}
