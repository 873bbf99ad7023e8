// The moves left and the goals of a level. Its view is that of the whole game screen.
#pragma once

#include "game/screen/UIRequirement.h"
#include "match3/board/GameFieldModel.h"

class UICounterPanel : public Component {
public:
    static constexpr int ITEMS_COUNT = 4; // places for goals

    UICounterPanel(std::shared_ptr<GameFieldModel> board, Pack pictures);

    // Places the goals and tells the board where collected things fly. The screen must be laid out before.
    void arrange();
    DisplayObject& panelTimeMoves() { return part("Elements.PanelTimeMoves"); }

private:
    void assignView() override;
    void updateTexts() override;
    void showObjectives();
    void showCount();
    void centerObjectives();
    void spreadOverSheet();
    Point bossPoint();

    const std::shared_ptr<GameFieldModel> _board;
    const Pack _pictures;
    std::vector<std::shared_ptr<UIRequirement>> _items; // those that are shown
    std::string _background;
};
