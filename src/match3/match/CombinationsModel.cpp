/*
 * Searches a board by walking shapes from the starts that the masks allow, and applies each find
 * before it looks for the next. Shapes come first, then gems that go alone; both become
 * combinations that the activation extends or trims, that are recorded and that wait in _current
 * until clearCurrentCombinations finishes them. The probes share the walk but stop at the first
 * hit and build nothing. The masks must be read before mayFind or startsOf is asked, because both
 * answer from the last reading.
 */
#include "match3/match/CombinationsModel.h"

#include "match3/board/gems/MatchDataVO.h"

#include <algorithm>
#include <bit>

CombinationsModel::CombinationsModel(GameFieldModel& board)
    : _board(board),
      _activation(board),
      _useMatch4SCombo(board.gemOptions().hasSquareCombinations()) {}

// Shapes

std::vector<GemPtr> CombinationsModel::Find::gems() const {
    std::vector<GemPtr> gems;
    gems.reserve(count);
    for (int i = 0; i < count; ++i)
        gems.push_back(cells[i]->gemPtr());
    return gems;
}

bool CombinationsModel::mayFind(const MatchShape& shape) const {
    // A shape has one cell more than it has steps, so MATCH_5LINE with 4 steps needs a count of 5
    // or more. Squares depend on the rules alone.
    return shape.type == GemCombinationType::MATCH_4SQUARE ? _useMatch4SCombo
                                                           : _masks.linedCount() > shape.stepCount;
}

CombinationsModel::Find CombinationsModel::follow(const MatchShape& shape, CellModel* start) const {
    Find find;
    if (!start->canMatch() || start->isInClosedByDoorsArea())
        return find;
    const int color = start->gem()->type();
    find.cells[0] = start;
    for (int step = 0; step < shape.stepCount; ++step) {
        // Each step goes from the cell before, not from the start. RIGHT, RIGHT, DOWN_LEFT, DOWN
        // from row 0, column 0 visits (0,1), (0,2), (1,1) and (2,1).
        CellModel* next = find.cells[step]->getNeighborAt(shape.steps[step]);
        if (!next || !next->canMatchWithColor(color))
            return find;
        find.cells[step + 1] = next;
    }
    // Set only after the last step, so a walk that breaks off reads as no find.
    find.count = shape.stepCount + 1;
    return find;
}

CombinationsModel::Find CombinationsModel::findFast() {
    _masks.read(_board.fieldUtils());
    for (const MatchShape& shape : CombinationsConfig::SHAPES) {
        // With an override the test sees that type for every shape, so an override of MATCH_3LINE
        // lets the longer shapes through too.
        if (!MatchShape::isFastPattern(_typeOverride.value_or(shape.type)) || !mayFind(shape))
            continue;
        for (int row = 0; row < _board.rowCount(); ++row)
            for (uint32_t starts = _masks.startsOf(shape, row); starts; starts &= starts - 1) {
                // The lowest set bit is the leftmost start. Bits 10100 give column 2, then the
                // loop clears that bit and column 4 follows.
                const int column = std::countr_zero(starts);
                const Find find = follow(shape, _board.fieldUtils().getCellAt(row, column));
                if (find.count)
                    return find;
            }
    }
    return {};
}

bool CombinationsModel::hasMatch() {
    return findFast().count > 0;
}

bool CombinationsModel::hasMatchAfterSwap(CellModel& a, CellModel& b) {
    CellModel::swapGems(a, b);
    const bool found = hasMatch();
    // The gems are back, but the masks still describe the swapped board. That does no harm, as
    // each search reads them anew.
    CellModel::swapGems(a, b);
    return found;
}

std::vector<GemPtr> CombinationsModel::firstMatch() {
    return findFast().gems();
}

// The search

// Whether the cell's gem goes without being part of a shape.
static bool leavesAlone(const CellModel* cell) {
    const BaseGemModel* gem = cell->gem();
    if (!gem)
        return false;
    // A reserved gem already belongs to a combination, yet a feature on its cell may still be
    // ready, which is asked below.
    if (!gem->combinationReserved && (gem->isElementCounterDecreased || gem->isElementReadyFroCollectAny ||
                                      cell->isReadyToCollectIngredientNow()))
        return true;
    return std::ranges::any_of(cell->getFeatures(), &CellFeatureModel::isReadyForDestroy);
}

bool CombinationsModel::searchCombinations() {
    _masks.read(_board.fieldUtils());
    // After a shape the singles are looked for in any case, because its activation may have made
    // some ready. Otherwise a scan decides whether they are worth the passes.
    if (searchShapes() || std::ranges::any_of(_board.cells(), leavesAlone))
        searchSingles();
    return !_current.empty();
}

// The finest shapes first, each from the top left. A find is complete before the search goes on, so that no
// gem is taken twice.
bool CombinationsModel::searchShapes() {
    bool found = false;
    for (const MatchShape& shape : CombinationsConfig::SHAPES) {
        if (!mayFind(shape))
            continue;
        for (int row = 0; row < _board.rowCount(); ++row)
            for (uint32_t starts = _masks.startsOf(shape, row); starts;) {
                const int column = std::countr_zero(starts);
                // The bit goes before the find is applied, so that no path through the loop meets
                // the same start twice.
                starts &= starts - 1;
                // The start bits may be older than the last find, so the walk asks the cells
                // themselves again.
                const Find find = follow(shape, _board.fieldUtils().getCellAt(row, column));
                if (!find.count)
                    continue;
                complete(shape, find);
                found = true;
                // A match only takes gems away, but a blast may also repaint some.
                if (_current.back()->subCombinations().empty())
                    continue;
                _masks.read(_board.fieldUtils());
                // Keeps only the columns to the right. For column 3, 2 << 3 is 16, less 1 is 15,
                // and the inverse leaves bit 4 and up. For column 31 the shift wraps to 0 and no
                // column is left.
                const uint32_t later = ~((2u << column) - 1);
                starts = _masks.startsOf(shape, row) & later;
            }
    }
    // The count starts over only when a search finds no shape, even if singles are still to go.
    if (!found)
        _cascadeIteration = 1;
    return found;
}

void CombinationsModel::complete(const MatchShape& shape, const Find& find) {
    _current.push_back(std::make_shared<GemCombinationModel>(_typeOverride.value_or(shape.type), find.gems(),
                                                             shape.hasConvertation()));
    GemCombinationModel& combination = *_current.back();
    // Counts finds, not searches: two finds in the first search get 1 and 2, and the next search
    // goes on with 3.
    combination.cascadeIteration = _cascadeIteration++;
    combination.updateMatchNeighborsVH(_board.fieldUtils());
    // Activation may remove gems or change the initiator, so the initiator is checked after it,
    // and the record is made last to include the blasts.
    _activation.activate(combination);
    combination.checkConvertationInitiator(_board.context());
    record(combination);
}

void CombinationsModel::record(const GemCombinationModel& combination) {
    _info.addCombination(combination);
    for (const auto& blast : combination.subCombinations())
        record(*blast);
}

// Gems that go by themselves: those whose cover was hit, ingredients on an exit, and what lost a layer.
void CombinationsModel::searchSingles() {
    for (CellModel* cell : _board.cells()) {
        if (std::ranges::none_of(cell->getFeatures(), &CellFeatureModel::isReadyForDestroy))
            continue;
        // A copy, because the activation may remove features from this very cell while the loop
        // runs.
        const std::vector<FeaturePtr> features(cell->getFeatures().begin(), cell->getFeatures().end());
        for (const FeaturePtr& feature : features)
            if (feature->isReadyForDestroy && cell->gem())
                generateMatchCombination(GemCombinationType::MATCH_SINGLE, {cell->gemPtr()});
    }
    // The pass above may have reserved some of these gems, so that is asked again here.
    for (CellModel* cell : _board.cells())
        if (cell->isReadyToCollectIngredientNow() && !cell->gem()->combinationReserved)
            generateMatchCombination(GemCombinationType::MATCH_SINGLE, {cell->gemPtr()});
    for (CellModel* cell : _board.cells()) {
        const BaseGemModel* gem = cell->gem();
        if (!gem || gem->combinationReserved ||
            !(gem->isElementCounterDecreased || gem->isElementReadyFroCollectAny))
            continue;
        generateMatchCombination(GemCombinationType::MATCH_SINGLE, {cell->gemPtr()});
        // The flag is read after the activation, which can clear it on a gem that stays; such a
        // gem tells no neighbour.
        if (gem->isElementReadyFroCollectAny)
            cell->sayNeighborsMatch();
    }
}

// On request

void CombinationsModel::generateMatchCombination(int type, std::vector<GemPtr> gems, bool isConvertion,
                                                 std::optional<ExtScoreDataVO> score) {
    if (gems.empty())
        return;
    auto combination =
        std::make_shared<GemCombinationModel>(type, std::move(gems), isConvertion, nullptr, std::move(score));
    _activation.activate(*combination);
    // The activation may take gems back out. A combination left empty is neither recorded nor
    // kept.
    if (combination->isEmpty())
        return;
    record(*combination);
    _current.push_back(std::move(combination));
}

bool CombinationsModel::checkForPhaseActivated() {
    std::vector<GemPtr> gems;
    for (const CellModel* cell : _board.cells())
        if (cell->gem() && cell->gem()->phaseActivation) {
            // With phaseExplosion at 1, the first blast leaves 0 and phaseActivation set. This
            // line makes it -1, so the activation below clears phaseActivation and lets the bomb
            // go for good.
            --cell->gem()->phaseExplosion;
            gems.push_back(cell->gemPtr());
        }
    // Asked before the list is moved away.
    const bool found = !gems.empty();
    generateMatchCombination(GemCombinationType::MATCH_SINGLE, std::move(gems));
    return found;
}

void CombinationsModel::matchEntitiesBy(const std::vector<GemPtr>& gems, const MatchDataVO& data) {
    for (const GemPtr& gem : gems)
        gem->matchMeBy(data);
}

void CombinationsModel::clearCurrentCombinations() {
    while (!_current.empty()) {
        // Taken off the list before it finishes, so that a finish which clears the list again does
        // not meet it a second time.
        const std::shared_ptr<GemCombinationModel> over = std::move(_current.back());
        _current.pop_back();
        over->finish();
    }
}
