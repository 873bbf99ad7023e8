/*
 * Checks the helpers that work on display objects and the trees they form: moving a pivot without
 * moving the picture, making nested containers touchable, drawing one object into a bitmap and
 * stopping animations. Only the last test needs a stage.
 */
#include "core/utils/DisplayTreeUtil.h"

#include "platform/display/Image.h"
#include "platform/display/Texture.h"
#include "tools/StageForTests.h"

#include <gtest/gtest.h>

namespace {

// A container with a fixed size of 40 by 20, so that its middle is known without children.
struct Board : Container {
    Rect ownBounds() const override { return {0, 0, 40, 20}; }
};

}

TEST(PivotUtil, AnObjectStaysWhereItIsWhenItsPivotMoves) {
    Board board;
    board.setPosition({100, 50});
    board.setScaleX(2);
    Rect before = board.matrix().map(board.ownBounds());
    PivotUtil::center(board);
    EXPECT_EQ(board.pivotX(), 20);
    // The pivot moved by 20, which is 40 on the screen at a scale of 2, so x goes from 100 to 140
    // to make up for it.
    EXPECT_EQ(board.x(), 140);
    EXPECT_EQ(board.matrix().map(board.ownBounds()), before);
    PivotUtil::reset(board);
    EXPECT_EQ(board.position(), (Point{100, 50}));
}

TEST(DisplayUtil, EveryContainerBecomesTouchable) {
    Container outer;
    auto inner = std::make_shared<Container>(), innermost = std::make_shared<Container>();
    outer.add(inner);
    inner->add(innermost);
    // Two levels down, so the walk has to go deeper than the direct children.
    innermost->setTouchable(false);
    DisplayTreeUtil::makeAllContainersTouchable(outer);
    EXPECT_TRUE(innermost->touchable());
}

TEST(DisplayUtil, PicturesOneObjectAndStopsAnimations) {
    StageForTests stage(100, 80);
    const auto parent = std::make_shared<Container>();
    const auto square = std::make_shared<Quad>(10, 10, 0xff0000);
    parent->setPosition({20, 0});
    parent->add(square);
    stage->add(parent);

    const Bitmap alone = DisplayUtil::copyToBitmap(*square, 2, 0.5f);
    // 10 by 10, scaled by 2 across and 0.5 down.
    EXPECT_EQ(std::pair(alone.width(), alone.height()), std::pair(20, 5));

    const auto clip = std::make_shared<FrameClip>(std::vector{Texture::fromBitmap(Bitmap(1, 1))});
    parent->add(clip);
    DisplayUtil::stopAll(*stage);
    EXPECT_FALSE(clip->playing());
}
