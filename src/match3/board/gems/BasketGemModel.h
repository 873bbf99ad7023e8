// A basket that matches of one colour beside it fill.
#pragma once

#include "match3/board/gems/BaseGemModel.h"
#include "match3/board/level/FieldEditorVO.h"

class BasketGemModel : public BaseGemModel {
public:
    using BaseGemModel::BaseGemModel;

    int getColorType() const { return _goal.color; }
    int getColorCount() const { return _goal.count; }

    void updateCount(int color, int direction) override;
    std::string toString() const override;

protected:
    void modifyInternalAfter(const GemRecord& record) override;

private:
    ColorCount _goal;
    bool _hasGoal = false; // a basket without a goal is never full
};
