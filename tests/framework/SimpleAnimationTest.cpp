/*
 * Plays puppets from a small pack written here and checks when callbacks come, that an armature is
 * used again, and what is left in the view port. SetUp() fills the pack, and a test calls
 * initialize() with it before it plays or adds anything.
 */
#include "framework/motion/SimpleAnimationComponentExt.h"

#include "framework/TestFramework.h"
#include "platform/motion/Skeleton.h"

struct SimpleAnimation : testing::Test {
    TestFramework game;
    // The pack is made through game, which therefore has to be declared before it.
    Pack pack = game.addPack("Heroes", "{}");
    std::shared_ptr<Container> viewPort = std::make_shared<Container>();

    void SetUp() override {
        // The keys of the jump run from 0 to 1, one second, so it is still going after 0.9 and
        // over after 1.1. The kitten has no moves.
        pack->addObject("cat_skeleton", Json::parse(R"({"puppets": [
            {"name": "cat", "parts": [{"name": "body"}], "moves": {"jump": {"body": {"move": [[0, 0, 0], [1, 0, -9]]}}}},
            {"name": "kitten", "parts": [{"name": "body"}], "moves": {}}]})"));
        pack->addTextureAtlas(
            "cat",
            Atlas::fromXml(
                Texture::fromBitmap(Bitmap(8, 8, 0xffffff, 1)),
                R"(<TextureAtlas><SubTexture name="body" x="0" y="0" width="8" height="8"/></TextureAtlas>)",
                "cat"));
    }
};

TEST_F(SimpleAnimation, PlaysAndCallsBack) {
    SimpleAnimationComponentExt cat("cat");
    cat.initialize(pack, viewPort);
    int played = 0;
    cat.play("cat", "jump", [&] { ++played; });
    const auto armature = cat.armature();
    ASSERT_TRUE(armature);
    EXPECT_EQ(armature->display()->parent(), cat.displayObject().get());
    EXPECT_EQ(cat.getArmatureDisplayByName("cat"), armature->display());
    EXPECT_TRUE(cat.getBone("cat", "body"));
    EXPECT_FALSE(cat.getBone("kitten", "body")) << "it was not added";
    game.stage.wait(0.9);
    EXPECT_EQ(played, 0);
    game.stage.wait(0.2);
    EXPECT_EQ(played, 1);
    cat.play("cat", "jump", [&] { ++played; });
    // Playing the same puppet again uses the armature that is already there.
    EXPECT_EQ(cat.armature(), armature);
    // Stopping drops the callback: played stays 1, though the jump would have ended within these
    // two seconds.
    cat.stop("cat");
    game.stage.wait(2);
    EXPECT_EQ(played, 1);

    // Whoever waits for what is not there goes on.
    cat.play("dog", "jump", [&] { ++played; });
    cat.play("cat", "fly", [&] { ++played; });
    game.stage.wait(0.1);
    EXPECT_GE(played, 2);
    cat.dispose();
    EXPECT_EQ(viewPort->count(), 0);
}

TEST_F(SimpleAnimation, ANewPuppetTakesThePlaceOfTheOneBefore) {
    SimpleAnimationComponentExt cat("cat", "", false);
    cat.initialize(pack, viewPort);
    // The place is set on the cat alone, and the kitten takes it over when it is added.
    cat.add("cat")->display()->setPosition({30, 40});
    EXPECT_EQ(cat.add("kitten")->display()->position(), Point(30, 40));
    cat.removeCurrentAnimation();
    EXPECT_EQ(viewPort->count(), 1);
    cat.stop("kitten");
    EXPECT_EQ(viewPort->count(), 2) << "without a current puppet, the one that is to stand still is added";
}
