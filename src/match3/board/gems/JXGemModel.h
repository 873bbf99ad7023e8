// The ordinary gem of the oldest rules of this family, `OptionsSetKeys::PELLOMA`.
#pragma once

#include "match3/board/cells/CellTypes.h"
#include "match3/board/gems/BaseGemModel.h"

namespace JXGemType {

constexpr bool isPatchType(int type) {
    return type >= 10 && type <= 15;
}
constexpr bool isLabelType(int type) {
    return type == 36;
}

}

class JXGemModel : public BaseGemModel {
public:
    using BaseGemModel::BaseGemModel;

    // Some cells give their first gem a label, and may hold it fast for one or two hits.
    void startOn(int spawnType) {
        if (spawnType < SpawnCellType::LABEL_AT_START || spawnType > SpawnCellType::LABEL_AT_START_TWO)
            return;
        setSubType(GemSubType::SIMPLE);
        if (spawnType != SpawnCellType::LABEL_AT_START) {
            movable = canJump = false;
            setCount(spawnType - SpawnCellType::LABEL_AT_START);
        }
        appendLabel();
    }
};
