/*
 * Follows one game from two sides. Each combination is checked against the board when it is told,
 * and each tree of field actions adds its points to a sum that brokenRule() compares with the
 * score won since the start. As the player of the field actions it also has to apply each tree,
 * recycle it and call released().
 */
#include "Referee.h"

Referee::Referee(LevelPlay& play)
    : _play(play),
      _listener(play.controller().on(TQSwapGamePlayController::COMBINATION_PLAYED,
                                     [this](const GemCombinationModel* combination) { look(*combination); })),
      _scoreBefore(play.score()) {
    play.controller().fieldActions().setPlayer(this);
}

std::string Referee::brokenRule() const {
    if (!_brokenRule.empty())
        return _brokenRule;
    const int won = _play.score() - _scoreBefore;
    // Showing less than was won is allowed: with 320 won, 300 shown keeps the rule and 330 breaks
    // it.
    return _shown <= won ? ""
                         : std::to_string(_shown) + " points were shown, and " + std::to_string(won) + " won";
}

// A combination is told before its gems leave the board, so one that has left already went with another.
void Referee::look(const GemCombinationModel& combination) {
    for (const GemPtr& gem : combination.gems()) {
        const CellModel* cell = _play.board().fieldUtils().getCellByEntity(*gem);
        if (_brokenRule.empty() && (!cell || !cell->holds(*gem)))
            _brokenRule = "a gem goes twice: " + gem->toString();
    }
}

static int pointsOf(const FieldAction& action) {
    int points = action.points;
    for (const FieldAction* next : action.subActions)
        points += pointsOf(*next);
    return points;
}

void Referee::play(FieldAction& head, std::function<void()> released) {
    // The points are added up first, because the tree goes back to the factory below.
    _shown += pointsOf(head);
    FieldActionsModel::applyTree(head);
    _play.controller().fieldActions().factory().recycleTree(head);
    released();
}
