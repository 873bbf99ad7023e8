/*
 * Reduces cocoons and old bombs to the types the board uses, and builds the default gem.
 */
#include "match3/board/gems/GemOptions.h"

#include "match3/board/gems/BaseGemModel.h"

int GemOptions::processType(int type, int subType) const {
    if (GemTypes::isCocoonType(type))
        return GemTypes::COCOON;
    // Type 32 becomes colour 2; no timer is set here.
    if (GemTypes::isOldBombType(type))
        return GemTypes::getTimerBombColor(type);
    return GemTypes::isButterflyType(subType) ? GemTypes::HAS_NO_GEM_TYPE : type;
}

std::shared_ptr<BaseGemModel> GemOptions::makeGem() const {
    return std::make_shared<SorvanithGemModel>(*this);
}
