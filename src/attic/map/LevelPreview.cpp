/*
 * Draws a board in miniature on a square card, and pops that card up and away by tweens of its
 * scale and opacity. The background is added when the view is assigned, so the picture that show
 * adds later lies on top of it. Both animations run on the view object, and each first clears what
 * the clock still holds for it, so the two do not pull at the same scale. After hiding, the card
 * stays where it is, and HIDE_COMPLETE tells the owner to remove it.
 */
#include "attic/map/LevelPreview.h"

#include "match3/board/GameFieldModel.h"
#include "match3/board/cells/CellTypes.h"
#include "platform/display/Container.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

namespace MicroField {

constexpr float SIZE_BRUSH = 10, GAP = 1.1f, STEP = SIZE_BRUSH + GAP;

std::shared_ptr<Container> getThePictureLevel(const GameFieldModel& board) {
    using namespace CellModelType;
    auto picture = std::make_shared<Container>();
    for (const CellModel* cell : board.cells()) {
        const int type = cell->type();
        const bool isPath = isPathType(type);
        // Besides path cells, the picture takes NORMAL, CUSHION and all types from MOVABLE_CELLS
        // upwards, so it depends on the order of the type numbers.
        if (!isPath && type != NORMAL && type != CUSHION && type < MOVABLE_CELLS)
            continue;
        const auto square = std::make_shared<Quad>(SIZE_BRUSH, SIZE_BRUSH, isPath ? 0x8fd100 : 0xffffff);
        square->setAlpha(isPath ? 1 : 0.75f);
        square->setPosition(Point{float(cell->column()), float(cell->row())} * STEP);
        picture->add(square);
    }
    return picture;
}

Point sizeOf(const GameFieldModel& board) {
    // The gap after the last square does not count: 9 columns give 9 * 11.1 - 1.1 = 98.8, cut to
    // 98, which leaves a margin of 1 on each side of a card of 100.
    return {std::trunc(float(board.columnCount()) * STEP - GAP),
            std::trunc(float(board.rowCount()) * STEP - GAP)};
}

}

void LevelPreview::assignView() {
    displayContainer()->add(_background = std::make_shared<Quad>(SIDE, SIDE, 0x111111));
    viewObject()->setTouchable(false);
}

void LevelPreview::unassignView() {
    // The tweens go first, since they work on the view that is being given up.
    clock().removeWithTarget(viewObject().get());
    displayContainer()->remove(std::exchange(_background, nullptr).get(), true);
    displayContainer()->remove(std::exchange(_picture, nullptr).get(), true);
}

void LevelPreview::show(const GameFieldModel* board) {
    // A call while the card is still popping up changes nothing, not even the board.
    if (std::exchange(_isShowing, true))
        return;
    viewObject()->setVisible(true);
    clock().removeWithTarget(viewObject().get());
    // A null board leaves the picture as it was, which on a new card means none.
    if (board) {
        displayContainer()->remove(_picture.get(), true);
        displayContainer()->add(_picture = MicroField::getThePictureLevel(*board));
        _picture->setPosition((Point{SIDE, SIDE} - MicroField::sizeOf(*board)) * 0.5f);
    }
    viewObject()->setScale(START_SCALE);
    tween(clock(), viewObject(), TIME_SHOW, Ease::OUT_BACK)
        .to(SCALE, 1)
        .to(ALPHA, 1)
        .onComplete(forView([this] { _isShowing = false; }));
}

void LevelPreview::hide() {
    _isHiding = true;
    clock().removeWithTarget(viewObject().get());
    tween(clock(), viewObject(), TIME_HIDE, Ease::OUT_BACK)
        .to(SCALE, START_SCALE)
        .to(ALPHA, 0)
        .onComplete(forView([this] { dispatch(HIDE_COMPLETE); }));
}
