/*
 * Lets bursts of particles fly on a test stage and judges them by the pixels that are lit and by
 * the number of children on the map. A burst adds a pack to the map, and the pack leaves the map
 * when its time is over. One test drives a single pack frame by frame without any stage, to follow
 * its opacity exactly.
 */
#include "attic/map/Particles.h"

#include "attic/map/ParticlesPreset.h"
#include "framework/TestFramework.h"
#include "platform/display/Image.h"

#include <gtest/gtest.h>

namespace {

struct ParticlesTest : testing::Test, TestFramework {
    ParticlesTest() {
        addPicture(pack, "ParticleStar", 16, 16, 0xffffff);
        stage->add(map);
    }

    void burst(const char* preset, Point place = {500, 400}) {
        particles.createParticles(*map, *pack, preset, place);
    }

    // The box around all that is lit.
    Rect lit() {
        // The box starts empty and grows by one pixel square at a time. A dark stage gives back
        // the empty Rect, which the tests take as a sign that nothing is shown.
        const Bitmap picture = stage->picture();
        Rect lit;
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                if (StageForTests::colorAt(picture, {float(x), float(y)}))
                    lit = lit.united({float(x), float(y), 1, 1});
        return lit;
    }

    Pack pack = addPack("Map", "{}");
    std::shared_ptr<Container> map = std::make_shared<Container>();
    ParticleManager particles;
};

TEST_F(ParticlesTest, ABurstFliesUpThenFallsAndIsGoneInTime) {
    burst("ConvertMovesToScore");
    stage.wait(1.0 / 60);
    const Rect first = lit();
    EXPECT_LT(std::abs(first.center().x - 500), 20);
    // At most 76 pixels: the pictures are 16 wide, so they reach 8 beyond their centres on either
    // side of the 30 allowed from the middle.
    EXPECT_LE(first.width, 2 * (30 + 8));
    stage.wait(0.05);
    // The y axis points down, so a smaller y means that the burst has risen.
    EXPECT_LT(lit().y, first.y);
    stage.wait(0.2);
    EXPECT_GT(lit().y, first.y + 10);
    EXPECT_TRUE(map->ownBounds().empty()) << "the map must not grow by it";
    stage.wait(0.4);
    EXPECT_EQ(map->count(), 0);
    EXPECT_TRUE(lit().empty());
}

TEST_F(ParticlesTest, ACycledOpacityComesBack) {
    ParticlesPreset preset = *ParticlesPreset::find(ParticlesPresetNames::SHARDS_RED_1);
    preset.alpha = {1, 0};
    preset.options.isAlphaCycled = true;
    // A least part of 1 leaves chance no room to shorten the life, so the number of frames can be
    // checked exactly.
    preset.options.lifeTimeMinPart = 1;
    Random random;
    ParticlePack shards;
    shards.setParam(preset, linkImage(nullptr, preset.particlesType, *pack)->texture(), {}, 0, random);
    std::vector<float> opacities;
    // The opacity is stored after the frame has been done, so the list holds the last frame too.
    for (; !shards.isOver(); opacities.push_back(shards.alpha()))
        shards.doFrame();
    ASSERT_EQ(opacities.size(), 48u);
    // The cycle runs from 1 to 0 and back within the 48 frames, hence the darkest point in the
    // middle, at 24.
    EXPECT_NEAR(opacities[24], 0, 0.01);
    EXPECT_NEAR(opacities.back(), 1, 0.05);
    EXPECT_EQ(shards.blend(), Blend::MULTIPLY);
}

TEST_F(ParticlesTest, PacksAreUsedAgain) {
    std::set<const DisplayObject*> packs;
    for (int round = 0; round < 4; ++round) {
        burst("ConvertMovesToScore");
        burst("test16Particles", {100, 100});
        ASSERT_EQ(map->count(), 2);
        for (const auto& shown : map->children())
            packs.insert(shown.get());
        // The map must be empty before the next round: a pack still flying couldn't be handed out
        // again, and the set would grow beyond two.
        stage.wait(5.1);
        ASSERT_EQ(map->count(), 0);
    }
    EXPECT_EQ(packs.size(), 2u);
}

TEST_F(ParticlesTest, TheMapMayVanishUnderABurst) {
    burst("ConvertMovesToScore");
    map->removeFromParent(true);
    // Drops the fixture's hold on the old map while its burst is still under way. The manager has
    // to get through the next second without that map and then serve the new one.
    map = std::make_shared<Container>();
    stage->add(map);
    stage.wait(1);
    burst("ConvertMovesToScore");
    stage.wait(0.1);
    EXPECT_FALSE(lit().empty());
}

TEST_F(ParticlesTest, APauseKeepsAllAsItIs) {
    burst("ConvertMovesToScore");
    stage.wait(0.1);
    const Rect before = lit();
    particles.pause = true;
    burst("ConvertMovesToScore");
    // Longer than an unpaused burst lasts, so an unchanged picture shows that time stands still
    // for it. The burst asked for during the pause adds no child.
    stage.wait(2);
    EXPECT_EQ(map->count(), 1);
    EXPECT_EQ(lit(), before);
}

TEST_F(ParticlesTest, WhatCannotBeShownIsALineInTheLog) {
    // Names of presets are matched with their case, so the small c is enough to miss.
    burst("convertMovesToScore");
    EXPECT_TRUE(logged.has("there is no preset convertMovesToScore"));
    particles.createParticles(*map, AssetManagerExt("Empty"), "ConvertMovesToScore", {});
    EXPECT_TRUE(logged.has("there is no picture ParticleStar in the pack Empty"));
    EXPECT_EQ(map->count(), 0);
}

}
