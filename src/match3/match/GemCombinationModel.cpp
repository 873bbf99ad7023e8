/*
 * Settles what becomes of gems that go together. Construction chooses an initiator first and takes
 * the lives after that, so that a gem which survives its hit can still hand the role on. From then
 * on `_convertion` and `_initiator` together say whether a gem is kept and transformed:
 * `applySubCombination` and `checkConvertationInitiator` both ask them, and `changeInitiator`
 * clears both when it finds nobody. Blasts are combinations of the same kind, owned by the one
 * that set them off, so finishing and printing go down through them.
 */
#include "match3/match/GemCombinationModel.h"

#include <algorithm>

// Asked by `findCentreInitiator` and `changeInitiator`; an initiator that was selected or passed
// in is not put to this test.
static bool canBecomeSpecial(const BaseGemModel& gem) {
    return gem.canTransform && !gem.affectedByCellFeature();
}

GemCombinationModel::GemCombinationModel(int type, std::vector<GemPtr> gems, bool isConvertion,
                                         GemPtr initiator, std::optional<ExtScoreDataVO> score)
    : _type(type),
      _gems(std::move(gems)),
      _initiator(std::move(initiator)),
      _convertion(isConvertion),
      _score(std::move(score)) {
    const auto selected = std::ranges::find_if(_gems, [](const GemPtr& gem) { return gem->isSelected; });
    if (selected != _gems.end())
        _initiator = *selected;
    if (!_initiator)
        findCentreInitiator();
    applyLives();
}

// Survivors were taken out of `_gems`, so they are not reached here. A feature that cannot be
// destroyed yet stays.
void GemCombinationModel::finish() {
    for (const GemPtr& gem : _gems)
        gem->forgetTurn();
    for (const FeaturePtr& feature : cellFeatures)
        if (feature->canBeDestroyed())
            feature->destroy();
    for (const auto& blast : _subCombinations)
        blast->finish();
}

// The mean, rounded up below one half and down from there on: so it meets the corner of an L and the crossing
// of a T.
static int centre(int sum, int count) {
    // An L in rows 0, 1, 2, 2, 2 adds up to 7: 1 and a rest of 2, and 4 < 5 makes it row 2. Its
    // columns 0, 0, 0, 1, 2 add up to 3: 0 and a rest of 3, and 6 < 5 fails, so it stays column 0.
    // That is the corner.
    const int whole = sum / count;
    const int rest = sum % count;
    return rest > 0 && rest * 2 < count ? whole + 1 : whole;
}

void GemCombinationModel::findCentreInitiator() {
    if (_gems.empty())
        return;
    int rows = 0;
    int columns = 0;
    for (const GemPtr& gem : _gems) {
        rows += gem->row();
        columns += gem->column();
    }
    const int count = static_cast<int>(_gems.size());
    const int row = centre(rows, count);
    const int column = centre(columns, count);
    const auto middle = std::ranges::find_if(
        _gems, [&](const GemPtr& gem) { return gem->row() == row && gem->column() == column; });
    // The mean can fall on a cell outside the combination; then there is no initiator, and nothing
    // is transformed.
    if (middle == _gems.end())
        return;
    _initiator = *middle;
    if (!canBecomeSpecial(*_initiator))
        changeInitiator();
}

// Sorts the gems by what the hit leaves of them. A count of 2 drops to 1 and the gem moves to
// `survivors`; a count of 1 drops to 0 and the gem is reserved; -1 is not counted down and is
// reserved at once.
void GemCombinationModel::applyLives() {
    for (size_t i = 0; i < _gems.size();) {
        BaseGemModel& gem = *_gems[i];
        // Spared gems stay in the list, but lose no life and are not reserved here.
        const bool spared = gem.isElementCounterDecreased || gem.isElementReadyFroCollectAny ||
                            gem.affectedByCellFeature() || gem.indestructible ||
                            GemTypes::isDoorButtonType(gem.type());
        if (spared) {
            ++i;
            continue;
        }
        if (gem.count() != -1)
            gem.setCount(gem.count() - 1);
        if (gem.count() <= 0) {
            gem.combinationReserved = true;
            ++i;
            continue;
        }
        // It survives.
        if (_gems[i] == _initiator)
            changeInitiator();
        gem.canMatchRightNow = false;
        survivors.push_back(_gems[i]);
        // The next gem slides into place `i`, so the index must not advance.
        _gems.erase(_gems.begin() + i);
    }
}

// Looks among the gems other than the present initiator: of five, at index 2, then 1, 3, 0 and 4.
// While `applyLives` is still running the choice may fall on a later gem that survives too; the
// role then moves again when that gem's turn comes.
void GemCombinationModel::changeInitiator() {
    std::vector<GemPtr> others;
    if (_initiator)
        std::ranges::remove_copy(_gems, std::back_inserter(others), _initiator);
    const int count = static_cast<int>(others.size());
    const int middle = count / 2;
    for (int step = 0; middle + step < count; ++step)
        for (int index : {middle - step, middle + step})
            if (canBecomeSpecial(*others[index])) {
                _initiator = others[index];
                return;
            }
    _convertion = false;
    _initiator = nullptr;
}

void GemCombinationModel::removeGem(const BaseGemModel& gem) {
    std::erase_if(_gems, [&](const GemPtr& other) { return other.get() == &gem; });
}

void GemCombinationModel::applySubCombination(std::unique_ptr<GemCombinationModel> blast) {
    if (!blast)
        return;
    // Otherwise the gem would be transformed here and still be listed in its own blast. A blast
    // that also hit features is kept whole, and one that held nothing else is dropped.
    if (_convertion && _initiator && blast->_initiator == _initiator && blast->cellFeatures.empty()) {
        blast->changeInitiator();
        blast->removeGem(*_initiator);
        if (blast->isEmpty())
            return;
    }
    _subCombinations.push_back(std::move(blast));
}

void GemCombinationModel::updateMatchNeighborsVH(FieldUtils& fieldUtils) {
    for (const GemPtr& gem : _gems)
        if (CellModel* cell = fieldUtils.getCellByEntity(*gem))
            cell->sayNeighborsMatch();
}

// Turning into a special gem

// The new special gem stays on the board, and takes no part in anything else that this search finds.
static void stay(BaseGemModel& gem) {
    // `applyLives` may have reserved the gem, which has to be undone if it is to stay.
    gem.activated = gem.combinationReserved = false;
    gem.canMatchRightNow = false;
}

// A butterfly grows whether or not the combination converts. For other gems `passOnFromSuperBomb`
// is asked last because it changes gems, and needs an initiator; its true means that the role has
// been passed on or that nobody can take it.
void GemCombinationModel::checkConvertationInitiator(const BoardContext& context) {
    const int rewardType = context.combinationTypes.getType(_type).rewardType;
    const bool butterfly = _initiator && GemTypes::isButterflyType(_initiator->type());
    if (!butterfly && (!_convertion || !_initiator || passOnFromSuperBomb(rewardType)))
        return;

    // Noted before the type and sub-type are overwritten below.
    _initiator->previousType = _initiator->type();
    _initiator->previousSubType = _initiator->subType();
    _initiator->isJustTransformed = true;
    stay(*_initiator);
    if (butterfly)
        return growButterfly(*_initiator);
    _initiator->setSubType(rewardType);

    // Bombs that go off once more count when they are gone.
    for (const GemPtr& gem : _gems)
        if (gem->isSuperBomb() && gem->phaseActivation)
            gem->requirement = nullptr;
}

void GemCombinationModel::growButterfly(BaseGemModel& butterfly) {
    // Relies on the stages having consecutive type numbers.
    butterfly.setType(butterfly.type() + 1);
    butterfly.setSubType(GemSubType::SIMPLE);
    if (butterfly.type() == GemTypes::BUTTERFLY_3)
        butterfly.canTransform = false;
}

// A super bomb stays one until it is gone: the next plain gem becomes the special one instead.
bool GemCombinationModel::passOnFromSuperBomb(int rewardType) {
    if (!_initiator->isSuperBomb() || !GemCombinationType::validateSubType(_type))
        return false;
    // From here on `canBecomeSpecial` refuses the bomb.
    _initiator->canTransform = false;
    const auto heir = std::ranges::find_if(_gems, [](const GemPtr& gem) { return !gem->isSuperBomb(); });
    // Where there are only super bombs, true still stops the caller, so none of them is
    // transformed.
    if (heir == _gems.end())
        return true;
    const GemPtr superBomb = std::exchange(_initiator, *heir);
    _initiator->setSubType(rewardType);
    stay(*_initiator);
    _initiator->canTransform = true;
    removeGem(*superBomb);
    return true;
}

std::string GemCombinationModel::toString(const BoardContext& context) const {
    // `arguments` lets one helper print gems and features, which need nothing, and blasts, which
    // need the context.
    const auto list = [](const auto& entries, const auto&... arguments) {
        std::string text;
        for (const auto& entry : entries)
            text += (text.empty() ? "" : ",") + entry->toString(arguments...);
        return text;
    };
    return std::string("[GemCombination:") + GemCombinationType::getCombinationTypeName(_type, context) +
           "_" + std::to_string(_type) + " initiator:" + (_initiator ? _initiator->toString() : "null") +
           " gems:" + list(_gems) + " cellFeatures:" + list(cellFeatures) +
           " subCombinations:" + list(_subCombinations, context) + "]";
}
