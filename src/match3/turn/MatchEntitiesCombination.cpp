/*
 * Plays the found combinations in order, each one scored first and then turned into a chain of
 * actions. With a view, every chain waits for a short delay and its release calls `playNext`
 * again; without one, the loop runs straight through. After the last, the list is cleared and the
 * command completes.
 */
#include "match3/turn/MatchEntitiesCombination.h"

#include "match3/actions/CombinationToActionsAdapter.h"

#include <utility>

static constexpr double DELAY_SECONDS = 0.01;

void MatchEntitiesCombination::executeExt() {
    _count = combinations().currentCombinations().size();
    playNext();
}

void MatchEntitiesCombination::playNext() {
    // `_next` moves on before anything is played, so a later call resumes at the following entry:
    // with a count of 3 the indexes are 0, 1, 2, then the list is cleared.
    while (_next < _count) {
        // Shared ownership keeps the combination alive through the delay, even if the list
        // changes.
        const std::shared_ptr<GemCombinationModel> kept = combinations().currentCombinations()[_next++];
        GemCombinationModel& combination = *kept;
        if (combination.isEmpty()) {
            board().context().write(LogLevel::Warning, LOG,
                                    " :: Combination is empty: " + combination.toString(board().context()));
            continue;
        }
        combination.stage = GemCombinationModel::Stage::SCORED;
        _collected(combination);
        // Whoever heard of the score may have ended the level.
        if (!isRunning())
            return;
        if (_actions.isShown()) {
            session().clock.call(DELAY_SECONDS, _alive.guard([this, kept] {
                play(*kept, _alive.guard([this] { playNext(); }));
            }));
            return;
        }
        // Without a view each is over at once.
        play(combination, [] {});
    }
    combinations().clearCurrentCombinations();
    commandComplete();
}

void MatchEntitiesCombination::play(GemCombinationModel& combination, std::function<void()> released) {
    combination.stage = GemCombinationModel::Stage::PLAYED;
    CombinationToActionsAdapter adapter(board(), _actions.factory());
    _actions.enqueueSingleAction(adapter.convertToActionsChain(combination), std::move(released));
}

void MatchEntitiesCombination::destroyExt() {
    for (const CellModel* cell : board().cells())
        if (cell->gem())
            cell->gem()->isSelected = false;
}
