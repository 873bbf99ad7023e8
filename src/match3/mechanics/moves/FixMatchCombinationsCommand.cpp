/*
 * Breaks up matches by drawing new colours for their gems, one match in each pass. It stops when
 * no match is found, when a match has no gem that may change, or when the passes run out.
 */
#include "match3/mechanics/moves/FixMatchCombinationsCommand.h"

#include "match3/board/gems/GemModelGenerator.h"

// Bounds the work, since a new colour may complete another match and the passes could otherwise go
// on without end.
static constexpr int MAX_PASSES = 101;

void FixMatchCombinationsCommand::executeExt() {
    for (int pass = 0; pass < MAX_PASSES; ++pass) {
        const std::vector<GemPtr> match = combinations().firstMatch();
        // Without a generator there is nothing to draw colours from, so a match found then counts
        // as failure.
        if (match.empty() || !board().hasGemModelGenerator())
            return commandComplete(match.empty());
        bool recolored = false;
        for (const GemPtr& gem : match) {
            const CellModel& cell = *fieldUtils().getCellByEntity(*gem);
            if (!canRecolor(cell))
                continue;
            const int color = drawColor(cell);
            gem->setType(color);
            gem->changeColor(color);
            recolored = true;
        }
        // The board is unchanged here, so another pass would only meet the same match.
        if (!recolored)
            break;
    }
    // Searched again, because the last pass may have removed the last match without a search after
    // it.
    const bool fixed = !combinations().hasMatch();
    if (!fixed)
        board().context().write(LogLevel::Warning, LOG,
                                "checkForMatchesAndFixIt:: very wrong chances for gems in level config!!,"
                                "cancel fix matches at start");
    commandComplete(fixed);
}

bool FixMatchCombinationsCommand::canRecolor(const CellModel& cell) const {
    const BaseGemModel& gem = *cell.gem();
    return !cell.hasBlockMatchFeature() && gem.count() < 0 && GemTypes::isColorType(gem.type()) &&
           !board().checkIsPredefinedGem(gem);
}

// A colour comes back in every case, even if none passes the test, so only the next search tells
// whether the match is gone.
int FixMatchCombinationsCommand::drawColor(const CellModel& cell) const {
    return board().gemModelGenerator().drawFittingColorOrAny(
        [&](int color) { return !fieldUtils().hasComboAroundCell(cell, color, true); });
}
