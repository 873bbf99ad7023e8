// On boards where things don't simply fall down: arrows that show, from time to time, where each cell's gem
// would go.
#pragma once

#include "match3/board/GameFieldModel.h"
#include "match3/effects/BoardArt.h"
#include "platform/motion/Clock.h"

class Container;
class FrameClip;

class GravityArrows {
public:
    // They stand in `layer`, for as long as this lives.
    GravityArrows(const GameFieldModel& board, const BoardArt& art, std::shared_ptr<Container> layer,
                  Clock& clock);
    ~GravityArrows();

    // The player has touched the board and needs no help for a while.
    void wait();

private:
    void show();

    std::shared_ptr<Container> _layer;
    Clock& _clock;
    std::vector<std::shared_ptr<FrameClip>> _arrows;
    CallId _next = 0;
};
