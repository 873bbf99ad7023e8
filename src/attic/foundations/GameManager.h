// An optional manager for games that start, pause and resume as a whole. This game adds none.
#pragma once

#include "core/BaseManager.h"

class GameManager : public BaseManager {
public:
    static constexpr const char* LOG = "framework.manager.GameManager";
    static constexpr Event<> START{"startGameManager"}, PAUSE{"pauseGameManager"},
        RESUME{"resumeGameManager"};

    void start() { dispatch(START); }
    void pause() { dispatch(PAUSE); }
    void resume() { dispatch(RESUME); }
};
