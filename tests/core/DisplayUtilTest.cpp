#include "core/utils/DisplayTreeUtil.h"

#include <gtest/gtest.h>

namespace {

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
    innermost->setTouchable(false);
    DisplayTreeUtil::makeAllContainersTouchable(outer);
    EXPECT_TRUE(innermost->touchable());
}
