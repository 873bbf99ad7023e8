#include "match3/match/MatchMasks.h"

#include "match3/board/FieldUtils.h"

#include <algorithm>

static int colorIndex(int type) {
    return type < GemTypes::COLOR_COUNT ? type : GemTypes::COLOR_COUNT + type - GemTypes::BUTTERFLY_1;
}

static bool leavesAlone(const CellModel& cell, const BaseGemModel& gem) {
    if (!gem.combinationReserved && (gem.isElementCounterDecreased || gem.isElementReadyFroCollectAny ||
                                     cell.isReadyToCollectIngredientNow()))
        return true;
    return cell.hasFeatures() && std::ranges::any_of(cell.getFeatures(), [](const FeaturePtr& feature) {
               return feature->isReadyForDestroy;
           });
}

void MatchMasks::read(const FieldUtils& fieldUtils) {
    _rowCount = fieldUtils.rowCount();
    _single = false;
    std::fill_n(_rows.begin() + MARGIN, _rowCount + MARGIN, Row{});
    std::fill_n(_special.begin(), _rowCount + 1, 0);
    CellModel* const* next = fieldUtils.cells().data();
    for (int row = 0; row < _rowCount; ++row)
        for (int column = 0; column < fieldUtils.columnCount(); ++column) {
            const CellModel& cell = **next++;
            const BaseGemModel* gem = cell.gem();
            if (!gem)
                continue;
            const uint32_t bit = 1u << column;
            if (gem->isColored() && cell.canMatch())
                _rows[row + MARGIN][colorIndex(gem->type())] |= bit;
            if (gem->interactive() || gem->isSuperColorBomb())
                _special[row] |= bit;
            _single = _single || leavesAlone(cell, *gem);
        }
}

bool MatchMasks::hasLine() const {
    uint32_t found = 0;
    for (int row = 0; row < _rowCount; ++row)
        for (size_t i = 0; i < Row().size(); ++i) {
            const uint32_t here = at(row)[i];
            found |= here & ((here >> 1 & here >> 2) | (at(row + 1)[i] & at(row + 2)[i]));
        }
    return found != 0;
}

uint32_t MatchMasks::startsOf(const MatchShape& shape, int row) const {
    Row starts = at(row);
    CellPosition place{row, 0};
    for (int step = 0; step < shape.stepCount; ++step) {
        place = place + DirectionType::STEPS[shape.steps[step]];
        const Row& gems = at(place.row);
        if (place.column >= 0)
            for (size_t i = 0; i < starts.size(); ++i)
                starts[i] &= gems[i] >> place.column;
        else
            for (size_t i = 0; i < starts.size(); ++i)
                starts[i] &= gems[i] << -place.column;
    }
    uint32_t found = 0;
    for (uint32_t one : starts)
        found |= one;
    return found;
}

// A gem that is swapped into a cell lines up there with two others, but not with the cell that it came from.
MatchMasks::Swaps MatchMasks::swapsIn(int row) const {
    Swaps swaps;
    for (size_t i = 0; i < Row().size(); ++i) {
        const uint32_t here = at(row)[i];
        const uint32_t below = at(row + 1)[i];
        const uint32_t above = at(row - 1)[i];
        // Cells whose line would be complete with this colour.
        const uint32_t vertical = (above & (at(row - 2)[i] | below)) | (below & at(row + 2)[i]);
        const uint32_t left = here << 1 & here << 2;
        const uint32_t right = here >> 1 & here >> 2;
        swaps.right |= here >> 1 & (left | vertical);
        swaps.right |= here & (right | vertical) >> 1;

        const auto horizontal = [](uint32_t gems) {
            return (gems << 1 & (gems << 2 | gems >> 1)) | (gems >> 1 & gems >> 2);
        };
        swaps.down |= below & (horizontal(here) | (above & at(row - 2)[i]));
        swaps.down |= here & (horizontal(below) | (at(row + 2)[i] & at(row + 3)[i]));
    }
    swaps.right |= _special[row] | _special[row] >> 1;
    swaps.down |= _special[row] | _special[row + 1];
    return swaps;
}
