// One of the four parts of a pizza, which wants a colour matched at each of its eight outer sides.
#pragma once

#include "match3/board/BoardEvents.h"
#include "match3/board/gems/BaseGemModel.h"
#include "match3/board/level/FieldEditorVO.h"

struct BoardContext;

class PizzaGemModel : public BaseGemModel {
public:
    explicit PizzaGemModel(BoardContext& context);

    int group() const { return _group; }
    // Clockwise from the top left. Part 0 owns the goals and acts for all.
    int part() const { return _part; }
    // Clockwise around the pizza, from above part 0.
    const std::vector<ColorCount>& goals() const { return _goals; }

    void updateCount(int color, int direction) override;
    // Moves the goals one side on.
    void rotate();

    bool isRequiredBy(const LevelObjectiveVO& objective) const override;
    void destroy() override;
    std::string toString() const override;

protected:
    void modifyInternalAfter(const GemRecord& record) override;

private:
    void countGoal(const GemEvent::PizzaCount& match);
    void checkCollect();

    EventDispatcher& _pizzas;
    Listener _countListener;
    Listener _collectListener;
    std::vector<ColorCount> _goals;
    int _group = 0;
    int _part = 0;
};
