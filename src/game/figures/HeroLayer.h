// The hero who goes along, beside the board.
#pragma once

#include "framework/components/Component.h"
#include "game/figures/FigureAnimators.h"

// Owns the hero's figure and its animator from assignView() to unassignView().
class ActivatedHeroLayer : public Component {
public:
    ActivatedHeroLayer(Pack pictures, GameFieldModel& board)
        : _pictures(std::move(pictures)),
          _board(board) {}

private:
    void assignView() override;
    void unassignView() override;

    const Pack _pictures;
    GameFieldModel& _board;
    std::unique_ptr<CharacterAnimation> _figure;
    // Declared after the figure it refers to, so it is also destroyed before it.
    std::unique_ptr<HeroAnimator> _animator;
};
