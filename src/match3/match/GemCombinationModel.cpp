#include "match3/match/GemCombinationModel.h"

GemCombinationModel::~GemCombinationModel() {
    for (const GemPtr& gem : _gems) {
        gem->combinationReserved = false;
        gem->activated = false;
    }
    for (const FeaturePtr& feature : cellFeatures)
        if (feature->canBeDestroyed())
            feature->destroy();
}
