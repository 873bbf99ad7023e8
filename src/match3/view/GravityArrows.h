// Arrows that show, from time to time, where each cell's gem would fall. They are made anew each time they
// show, so they are always true to the cells, and they keep out of sight while the board is busy.
#pragma once

#include "match3/art/BoardArt.h"
#include "match3/board/GameFieldModel.h"
#include "platform/motion/Clock.h"

class Container;

class GravityArrows {
public:
    GravityArrows(GameFieldModel& board, const BoardArt& art, Container& layer, Clock& clock);

    void play();  // shows them now
    void pause(); // hides them until the board rests again
    // The player has touched the board and needs no help for a while.
    void waitAgain();

private:
    void wait();
    void hide();

    const GameFieldModel& _board;
    const BoardArt& _art;
    Container& _layer;
    Clock& _clock;
    std::vector<Listener> _listeners;
    CallId _nextShowing = 0;
    bool _isPaused = true;
};
