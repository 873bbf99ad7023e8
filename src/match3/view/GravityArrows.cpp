/*
 * Lets a clip of arrows fade in and out over the cells whenever the board has rested for a while.
 * The end of a cascade or the return of touches starts a wait, the wait ends in a showing, and a
 * finished showing starts the next wait unless the arrows are paused. They begin paused, so
 * nothing is planned until the board first reports that it rests.
 */
#include "match3/view/GravityArrows.h"

#include "match3/view/BoardGround.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

#include <numbers>

GravityArrows::GravityArrows(GameFieldModel& board, const BoardArt& art, Container& layer, Clock& clock)
    : _board(board),
      _art(art),
      _layer(layer),
      _clock(clock) {
    _listeners.push_back(board.on(BaseGameFieldEvent::CASCADE_BEGIN, [this] { pause(); }));
    for (const Event<>& event : {BaseGameFieldEvent::CASCADE_COMPLETE, BaseGameFieldEvent::ENABLE_TOUCHES})
        _listeners.push_back(board.on(event, [this] {
            _isPaused = false;
            wait();
        }));
}

void GravityArrows::pause() {
    _isPaused = true;
    _clock.cancel(std::exchange(_nextShowing, 0));
    hide();
}

void GravityArrows::waitAgain() {
    if (!_isPaused)
        wait();
}

void GravityArrows::wait() {
    static constexpr double PAUSE = 6;
    // One showing is planned at a time. A touch that ends five seconds into the wait moves it to
    // second eleven.
    _clock.cancel(_nextShowing);
    _nextShowing = _clock.call(PAUSE, [this] { play(); });
}

void GravityArrows::play() {
    static constexpr double FADE_TIME = 0.4, SHOW_TIME = 1.2;
    static constexpr float FRAMES_PER_SECOND = 16;
    hide();
    if (!_board.level().showGravitation)
        return;
    const auto frames = _art.textures("arrow_");
    for (const CellModel* cell : _board.cells()) {
        if (!cell->ableToContain() || cell->isInClosedByDoorsArea())
            continue;
        const auto arrow = std::make_shared<FrameClip>(frames, FRAMES_PER_SECOND);
        arrow->setPivot(arrow->ownBounds().center());
        arrow->setPosition(BoardGround::middleOf(cell->position()));
        // Directions count clockwise from down, where the drawing points.
        const int direction = _board.getGravityInCell(cell->row(), cell->column());
        const bool isSingle = DirectionType::getType(direction) != DirectionType::NO;
        // A step is an eighth of a turn, so direction 2 gives a quarter turn, from down to left.
        // Where the board names no single direction, the cell's own gravity counts.
        arrow->setRotation(static_cast<float>(isSingle ? direction : cell->gravityDirection()) *
                           std::numbers::pi_v<float> / 4);
        _layer.add(arrow);
        _clock.add(arrow);
    }
    _layer.setAlpha(0);
    tween(_clock, _layer.shared_from_this(), FADE_TIME)
        .to(ALPHA, 1)
        .repeat(2, true, SHOW_TIME)
        .onComplete([this] {
            hide();
            waitAgain();
        });
}

void GravityArrows::hide() {
    _clock.removeWithTarget(&_layer);
    // The clock holds the clips too, so they leave it while the layer can still list them.
    for (const auto& arrow : _layer.children())
        _clock.remove(static_cast<const FrameClip*>(arrow.get()));
    _layer.removeAll(true);
}
