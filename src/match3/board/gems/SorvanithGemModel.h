// The ordinary gem of this game. It differs from its base in which goals it counts toward.
#pragma once

#include "match3/board/gems/BaseGemModel.h"

class SorvanithGemModel : public BaseGemModel {
public:
    using BaseGemModel::BaseGemModel;

    bool isRequiredBy(const LevelObjectiveVO& objective) const override;
};
