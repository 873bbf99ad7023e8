// The rules of two other games of this family, as far as they differ from this one's. No board plays by them,
// unless its `BoardContext` is given them.
#pragma once

#include "match3/board/gems/BaseGemModel.h"

#include <vector>

namespace OptionsSetKeys {

inline constexpr int PELLOMA = 0; // the oldest
inline constexpr int SORVANITH_SET = 1;
inline constexpr int WRENFOLD_SET = 2;
// Every other number: its boards have no patches, balls, labels or big bombs.
inline constexpr int UNKNOWN_SET = -1;

const GemOptions& rulesOf(int key);

}

namespace JXGemType {

constexpr bool isPatchType(int type) {
    return type >= 10 && type <= 15;
}
constexpr bool isLabelType(int type) {
    return type == GemTypes::LABEL_ELEMENT_TYPE;
}

}

// The ordinary gem of the oldest game. It counts as what it was before a chain took it, and only toward goals
// whose turn has come.
class JXGemModel : public BaseGemModel {
public:
    using BaseGemModel::BaseGemModel;

    int getSubTypeOrigin() const { return subTypeOrigin == NO_ORIGIN ? _subType : subTypeOrigin; }
    bool isRequiredBy(const LevelObjectiveVO& objective) const override;
};

namespace GemRules {

int optionKey(const GemOptions& options);
int getLabelElementType(const GemOptions& options); // none has -1
bool isBallElement(const GemOptions& options, int type);
std::vector<int> getPatchTypes(const GemOptions& options);
bool isPatchLikeType(const GemOptions& options, int type);
bool hasSplashBomb(const GemOptions& options);
bool hasSuperColorBomb(const GemOptions& options);
constexpr bool isAroundBomb(int subType) {
    return subType == GemSubType::AROUND_BOMB || subType == GemSubType::BIG_AROUND_BOMB;
}

}
