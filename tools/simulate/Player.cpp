/*
 * Finds the moves of a board, picks one as a careless or a clever player would, and makes it.
 * findMoves gives the list, chooseMove draws from it or lets Judge weigh each move, and makeMove
 * plays the choice as a swap or as a chain. Where a level has a lesson, findLessonMove reads the
 * move from its first step instead. A move with a chain gem at either end counts as a chain, both
 * when it is weighed and when it is made.
 */
#include "Player.h"

#include "match3/board/level/BossLevelModel.h"
#include "match3/mechanics/moves/ChainInteractiveEntityCommand.h"
#include "match3/mechanics/moves/SwapRules.h"
#include "match3/turn/TQSwapWaitMatchCommand.h"
#include "platform/basics/Json.h"

#include <algorithm>
#include <nlohmann/json.hpp>

// Either end may be null or empty. If both hold a chain gem, the one at `from` is taken.
static CellModel* findChainGem(Move move) {
    for (CellModel* cell : {move.from, move.to})
        if (cell && cell->gem() && cell->gem()->interactive())
            return cell;
    return nullptr;
}

std::vector<Move> findMoves(GameFieldModel& board) {
    std::vector<Move> moves = MoveSearch(board).all();
    // Painter bombs are swapped when nothing else is left.
    if (moves.empty())
        for (CellModel* cell : board.cells())
            for (CellModel* neighbor : {cell->rightCell(), cell->bottomCell()})
                if (SpecialSwap::canSwapWithPainterBomb(cell, neighbor))
                    moves.push_back({cell, neighbor});
    return moves;
}

// No value means that there is no lesson or that its first step has no arrow. An arrow without
// points gives a move without cells, which makeMove turns down, and an arrow with a single point
// has the same cell at both ends.
std::optional<Move> findLessonMove(const GameFieldModel& board) {
    if (!board.level().tutorial)
        return {};
    const std::vector<JsonReader> steps = JsonReader(*board.level().tutorial, "lesson").list();
    if (steps.empty() || !steps.front().has("arrow"))
        return {};
    const std::vector<JsonReader> arrow = steps.front().list("arrow");
    const auto cellAt = [&](const JsonReader& point) {
        const std::vector<JsonReader> place = point.list();
        // The numbers change places: the point [3, 5] asks for getCellAt(5, 3).
        return place.size() == 2 ? board.fieldUtils().getCellAt(place[1].integer(), place[0].integer())
                                 : nullptr;
    };
    return arrow.empty() ? Move{} : Move{cellAt(arrow.front()), cellAt(arrow.back())};
}

namespace {

// Tells what a move is worth to the clever player.
class Judge {
public:
    explicit Judge(GameFieldModel& board) : _board(board) {}

    // Chains and colour bombs have a fixed worth, whatever they would hit. Any other move needs a
    // gem at both ends, because its lines are judged by the colours there.
    int judge(Move move) {
        if (findChainGem(move))
            return CHAIN;
        if (SpecialSwap::canSwapWithSuperColorBomb(move.from, move.to) ||
            SpecialSwap::canSwapWithPainterBomb(move.from, move.to))
            return COLOR_BOMB;
        // The swap is tried on the real board and must be undone before returning, or the next
        // move would be judged on a changed board.
        CellModel::swapGems(*move.from, *move.to);
        const int worth = judgeLines(*move.from) + judgeLines(*move.to);
        CellModel::swapGems(*move.from, *move.to);
        return worth;
    }

private:
    // The weights matter only against each other. Five plain gems matching in the top row give 30
    // + 5 * 1 = 35, less than a chain, but five wanted ones give 60 more and beat a colour bomb.
    static constexpr int CHAIN = 40;
    static constexpr int COLOR_BOMB = 60;
    static constexpr int GOAL = 12;
    static constexpr int BLAST = 15;
    static constexpr int URGENT = 100;                      // a timer bomb at its last move
    static constexpr int NEW_BOMB[] = {0, 0, 0, 0, 12, 30}; // by the number of gems that match

    // Worth of the match through this cell, 0 if there is none. Both axes are walked to either
    // side, and the cell itself is added once at the end, so crossing lines don't count it twice.
    // Two gems beside it and two below make 4 + 1 = 5, worth a bomb of 30.
    int judgeLines(const CellModel& cell) {
        std::vector<const CellModel*> matched;
        for (const int direction : {DirectionType::RIGHT, DirectionType::DOWN}) {
            std::vector<const CellModel*> line = walk(cell, direction);
            const std::vector<const CellModel*> back =
                walk(cell, DirectionType::opposingDirection(direction));
            line.insert(line.end(), back.begin(), back.end());
            // The line doesn't hold the cell itself, so two neighbours already make a match of
            // three.
            if (line.size() >= 2)
                matched.insert(matched.end(), line.begin(), line.end());
        }
        if (matched.empty())
            return 0;
        matched.push_back(&cell);
        // The cap keeps matches of more than five inside the table.
        int worth = NEW_BOMB[std::min<size_t>(matched.size(), 5)];
        for (const CellModel* one : matched)
            worth += judgeMatched(*one);
        return worth;
    }

    // The run of cells that match the start's colour, without the start itself. It stops at the
    // edge or at the first cell that doesn't fit, and is empty when the start can't match at all.
    static std::vector<const CellModel*> walk(const CellModel& start, int direction) {
        std::vector<const CellModel*> line;
        const int color = start.gem()->type();
        if (start.canMatchWithColor(color))
            for (const CellModel* next = start.getNeighborAt(direction);
                 next && next->canMatchWithColor(color); next = next->getNeighborAt(direction))
                line.push_back(next);
        return line;
    }

    int judgeMatched(const CellModel& cell) {
        // The division drops the rest: rows 0 to 2 give 1, row 8 gives 3.
        int worth = 1 + cell.row() / 3; // a low match makes more gems fall
        if (isWanted(*cell.gem()))
            worth += GOAL;
        if (GemSubType::isSpecial(cell.gem()->subType()))
            worth += BLAST;
        // The fewer moves are left, the more it counts: 100 at a timer of 1, 25 at 4. The lower
        // limit of 1 also prevents a division by zero.
        if (cell.gem()->isBomb())
            worth += URGENT / std::max(cell.gem()->timer(), 1);
        for (const FeaturePtr& feature : cell.getFeatures())
            worth += isWanted(*feature) ? GOAL : 2;
        // A match reaches what lies beside it.
        for (const CellModel* neighbor : cell.crossNeighbors()) {
            // Coloured neighbours are passed over. Each matched cell looks around for itself, so a
            // wanted neighbour that touches two of them counts twice.
            if (neighbor->gem() && !neighbor->gem()->isColored() && isWanted(*neighbor->gem()))
                worth += GOAL;
            for (const FeaturePtr& feature : neighbor->getFeatures())
                if (feature->isCanDestroyByNeighborMatch())
                    worth += isWanted(*feature) ? GOAL : 3;
        }
        return worth + judgeFall(cell);
    }

    // A match under an ingredient brings it nearer to its exit.
    int judgeFall(const CellModel& cell) const {
        const CellModel* above = &cell;
        for (int steps = _board.rowCount(); steps > 0 && !above->strongPrevCellsByGravity().empty();
             --steps) {
            above = above->strongPrevCellsByGravity().front();
            if (above->gem() && above->gem()->isElementToCollect())
                return GOAL;
        }
        return 0;
    }

    bool isWanted(const BaseGemModel& gem) {
        // On a boss level the gems that hit the boss take the place of the goals. Features go by
        // the goals even there.
        if (BossLevelModel* boss = _board.bossLevelModel())
            return std::ranges::find(boss->fullHits(), gem.type()) != boss->fullHits().end();
        return isGoal(LevelObjectiveTypes::ENTITY_TYPE, gem.type());
    }
    bool isWanted(const CellFeatureModel& feature) const {
        return isGoal(LevelObjectiveTypes::CELL_FEATURE_TYPE, feature.type());
    }
    bool isGoal(int objectiveType, int type) const {
        return std::ranges::any_of(_board.objectives(), [&](const ObjectivePtr& goal) {
            // A completed goal no longer makes anything wanted, so the weights shift during a
            // level.
            return goal->objectiveType() == objectiveType && goal->type() == type && !goal->hasCompleted();
        });
    }

    GameFieldModel& _board;
};

}

// Needs at least one move. The careless player takes any of them without judging.
Move chooseMove(Player player, GameFieldModel& board, const std::vector<Move>& moves, Random& random) {
    const int count = static_cast<int>(moves.size());
    if (player == Player::CARELESS)
        return moves[random.below(count)];
    Judge judge(board);
    // The search begins at a random move, so that any of several equally good ones may win.
    const int first = random.below(count);
    Move best = moves[first];
    int worth = judge.judge(best);
    for (int i = 1; i < count; ++i) {
        // Wraps around the list: of five moves, beginning at 3, the others come as 4, 0, 1 and 2.
        const Move move = moves[(first + i) % count];
        const int other = judge.judge(move);
        // Only a better move replaces the best, so among equals the first one met after the random
        // start stays.
        if (other <= worth)
            continue;
        best = move;
        worth = other;
    }
    return best;
}

// Draws the chain as a finger would: activate, select gem after gem, release. The first run() must
// come before chainCommand() is asked for, and the last one plays out what the release began.
static void drawChain(LevelPlay& play, const CellModel& chainGem) {
    play.controller().swapCommand()->activate(chainGem);
    play.run();
    ChainInteractiveEntityCommand& chain = *play.controller().chainCommand();
    const CellModel* end = &chainGem;
    while (end) {
        const CellModel* next = nullptr;
        // There is no early exit, so the last fitting neighbour is taken. Gems already in the
        // chain are left out, which keeps the path from going round in circles.
        for (const CellModel* neighbor : end->allNeighbors())
            if (chain.canInteractWithCell(*neighbor) &&
                std::ranges::find(chain.chain(), neighbor->gemPtr()) == chain.chain().end())
                next = neighbor;
        if (next)
            chain.selectHandler(next);
        end = next;
    }
    chain.release();
    play.run();
}

// True for any chain, while a swap reports whether the play took it.
bool makeMove(LevelPlay& play, Move move) {
    if (const CellModel* chainGem = findChainGem(move)) {
        drawChain(play, *chainGem);
        return true;
    }
    if (!move.from || !move.to)
        return false;
    const CellPosition from = move.from->position();
    const CellPosition to = move.to->position();
    // The other direction is tried only if the first was refused.
    return play.swap(from, to) || play.swap(to, from);
}
