#include "match3/view/GravityArrows.h"

#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

#include <algorithm>
#include <numbers>

static constexpr double PAUSE = 6, FADE_TIME = 0.4, SHOW_TIME = 1.6;
static constexpr float FRAMES_PER_SECOND = 12;

GravityArrows::GravityArrows(const GameFieldModel& board, const BoardArt& art,
                             std::shared_ptr<Container> layer, Clock& clock)
    : _layer(std::move(layer)),
      _clock(clock) {
    _layer->setAlpha(0);
    const auto fallsAside = [](const CellModel* cell) {
        return cell->gravityDirection() != DirectionType::DOWN;
    };
    if (!board.level().showGravitation || std::ranges::none_of(board.cells(), fallsAside))
        return;
    const auto frames = art.textures("arrow_");
    for (const CellModel* cell : board.cells()) {
        if (!cell->ableToContain() || cell->isInClosedByDoorsArea())
            continue;
        const auto arrow = std::make_shared<FrameClip>(frames, FRAMES_PER_SECOND);
        arrow->setPivot({arrow->texture()->width() / 2, arrow->texture()->height() / 2});
        arrow->setPosition(
            Point{static_cast<float>(cell->column()) + 0.5f, static_cast<float>(cell->row()) + 0.5f} *
            BoardArt::CELL);
        // Directions count clockwise from down, where the arrow points.
        arrow->setRotation(static_cast<float>(cell->gravityDirection()) * std::numbers::pi_v<float> / 4);
        _layer->add(arrow);
        _arrows.push_back(arrow);
    }
    wait();
}

GravityArrows::~GravityArrows() {
    _clock.cancel(_next);
    for (const auto& arrow : _arrows) {
        _clock.remove(arrow.get());
        arrow->removeFromParent(true);
    }
}

void GravityArrows::wait() {
    _clock.cancel(std::exchange(_next, 0));
    if (!_arrows.empty())
        _next = _clock.call(PAUSE, [this] { show(); });
}

void GravityArrows::show() {
    for (const auto& arrow : _arrows) {
        arrow->setCurrentFrame(0);
        _clock.add(arrow);
    }
    tween(_clock, _layer, FADE_TIME).to(ALPHA, 1);
    tween(_clock, _layer, FADE_TIME).delay(SHOW_TIME).to(ALPHA, 0);
    _next = _clock.call(SHOW_TIME + FADE_TIME, [this] {
        for (const auto& arrow : _arrows)
            _clock.remove(arrow.get());
        wait();
    });
}
