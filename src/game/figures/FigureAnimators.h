// How the figures beside the board react to the game.
#pragma once

#include "game/figures/CharacterAnimation.h"
#include "match3/board/GameFieldModel.h"

// The hero attacks when a move brings the level's goals closer, cheers at large cascades and at a win, and
// sulks at a loss.
class HeroAnimator {
public:
    HeroAnimator(CharacterAnimation& figure, GameFieldModel& board);

private:
    static constexpr int CASCADE_SIZE_TO_PLAY_ANIMATION = 6;

    void goalCameCloser();
    void countCollected();
    void cascadeEnded();

    CharacterAnimation& _figure;
    GameFieldModel& _board;
    bool _isListenForObjectiveChange = false; // once after each move that matched
    int _previouslyCollectedObjectives, _collectedInCascade = 0;
    std::vector<Listener> _listeners;
};

// The villain attacks with its skill, winces at each hit, gloats at a loss and sulks once it is beaten.
class BossAnimator {
public:
    BossAnimator(CharacterAnimation& figure, GameFieldModel& board);

private:
    bool _isBeaten = false;
    std::vector<Listener> _listeners;
};
