// How much life the boss has left, on the ruler until there is none.
#pragma once

#include "game/ruler/RulerFill.h"
#include "match3/board/GameFieldModel.h"

class BossLife : public Component {
public:
    // `ended` is called a moment after the boss was beaten. Its view is the ruler's.
    BossLife(std::shared_ptr<GameFieldModel> board, RulerFill& fill, std::function<void()> ended);

private:
    void assignView() override;
    void unassignView() override;
    void showLife();
    void hit();

    const std::shared_ptr<GameFieldModel> _board;
    BossLevelModel& _boss;
    RulerFill& _fill;
    const std::function<void()> _ended;
};
