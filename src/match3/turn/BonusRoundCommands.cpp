/*
 * Makes the bombs of a bonus round and sets off special gems. The first command shuffles the plain
 * gems and changes them one by one, each paid for with a move; the second gathers the special gems
 * into a combination. Both pass over cells shut in by doors.
 */
#include "match3/turn/BonusRoundCommands.h"

#include <algorithm>
#include <utility>

static constexpr double SECONDS_PER_BOMB = 0.3;
// A round makes the largest of these numbers of bombs that the moves left at the win pay for. From
// `ALL_FROM` moves on, every plain gem becomes one.
static constexpr int ROUND_SIZES[] = {6, 12, 24};
static constexpr int ALL_FROM = 48;

// No new bomb is made while such a gem is on the board.
static bool waitsToGoOff(const BaseGemModel& gem) {
    return gem.subType() > GemSubType::SIMPLE && gem.subType() != GemSubType::TIMER_BOMB &&
           gem.subType() != GemSubType::BUG;
}

void CreateBombsAndLinearCommand::executeExt() {
    for (const CellModel* cell : board().cells()) {
        if (!cell->gem() || cell->isInClosedByDoorsArea())
            continue;
        // One waiting gem ends the command with no move spent; the caller then sets off what is
        // there.
        if (waitsToGoOff(*cell->gem())) {
            log("executeExt -- already has super or linear elements");
            return commandComplete();
        }
        if (GemTypes::isTrueColorType(cell->gem()->type()) && cell->gem()->subType() == GemSubType::SIMPLE)
            _gems.push_back(cell->gemPtr());
    }
    log("executeExt -- max number of gems = " + std::to_string(_gems.size()));
    board().random().shuffle(_gems);
    _left = bonusGemsAmount();
    log("bonusButtonsAmount -- moves left = " + std::to_string(board().countAfterWin()) +
        " | create bombs = " + std::to_string(_left));
    if (_left == 0)
        commandComplete();
    else
        after(SECONDS_PER_BOMB, [this] { createBomb(); });
}

// With enough gems, 4 moves give 4 bombs, 10 give 6 and 30 give 24.
int CreateBombsAndLinearCommand::bonusGemsAmount() const {
    const int moves = board().countAfterWin();
    const int all = static_cast<int>(_gems.size());
    if (moves >= ALL_FROM)
        return all;
    int amount = std::min(moves, ROUND_SIZES[0]);
    for (const int size : ROUND_SIZES)
        if (moves >= size)
            amount = size;
    return std::min(amount, all);
}

void CreateBombsAndLinearCommand::createBomb() {
    // There is a gem to take, since `_left` starts no higher than their number and the chain stops
    // when it reaches zero.
    const GemPtr gem = std::move(_gems.back());
    _gems.pop_back();
    gem->setSubType(getRandomBombType());
    if (view())
        view()->gemChanged(gem);

    // The bomb that finds no move left is the last.
    const bool hadMove = board().count() > 0;
    // After a win with 30 moves and enough gems, the first round spends 24. The second spends 6,
    // and its seventh bomb finds none and ends it.
    if (hadMove) {
        board().setCount(board().count() - 1);
        board().dispatch(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE);
        // A listener to the new count may have cleared the queue or ended the level, and then
        // nothing more may be done here.
        if (!isRunning())
            return;
    }
    if (--_left == 0 || !hadMove) {
        log(hadMove ? "createRandomBombsAndLinerButtons - complete through is last bomb"
                    : "createRandomBombsAndLinerButtons - complete trough gameFieldModel.count is 0");
        commandComplete();
    } else {
        // Where nobody watches, this calls straight back, so the whole round runs nested inside
        // `executeExt`.
        after(SECONDS_PER_BOMB, [this] { createBomb(); });
    }
}

void CreateBombsAndLinearCommand::log(const std::string& line) const {
    board().context().write(LogLevel::Log, "CreateBombsAndLinearCommand", "::" + line);
}

int CreateBombsAndLinearCommand::getRandomBombType() {
    using namespace GemCombinationType;
    static constexpr int SHAPES[] = {MATCH_4LINE_H, MATCH_4LINE_V, MATCH_L, MATCH_T};
    // The 4 must match the length of `SHAPES`. The bomb is the reward that a match of the drawn
    // shape earns.
    return board().context().combinationTypes.getType(SHAPES[board().random().below(4)]).rewardType;
}

void ActivateAllSubTypesCommand::executeExt() {
    std::vector<GemPtr> gems;
    for (const CellModel* cell : board().cells())
        if (cell->gem() && GemSubType::isSpecial(cell->gem()->subType()) && !cell->isInClosedByDoorsArea())
            gems.push_back(cell->gemPtr());
    // Asked before the list is moved away. The answer tells the bonus round whether to go on
    // firing.
    const bool found = !gems.empty();
    combinations().generateMatchCombination(GemCombinationType::MATCH_SINGLE, std::move(gems));
    commandComplete(found);
}
