// The score of the running level, and what each combination is worth.
#pragma once

#include "match3/board/BoardContext.h"
#include "match3/match/GemCombinationModel.h"

#include <vector>

// Carries the combination that was counted.
namespace ScoreEvent {

inline constexpr Event<const GemCombinationModel*> CHANGE{"game_score_change"};

}

class GameScoreController : public EventDispatcher {
public:
    static constexpr const char* LOG = "GameScoreController";

    // Starts at 0 and follows the board's cascades: within one, a kind of match is worth more each time it
    // comes again in a row.
    void initialize(GameFieldModel& board);
    void dispose();

    int currentScore() const { return _currentScore; }
    void setCurrentScore(int score) { _currentScore = score; }
    // Added to everything that gives points.
    void setBonusPoints(int points) { _bonusPoints = points; }

    // Counts a combination, writes onto its gems what to show above them, and says so.
    void collectCombination(const GemCombinationModel& combination);
    // What one thing in the combination is worth now; -1 for a kind that gives no points.
    int getCombinationScore(const GemCombinationModel& combination) const;

private:
    void continueCascade(int type);
    int calculate(const GemCombinationModel& combination) const;
    int calculateMarked(const GemCombinationModel& combination) const;
    int calculateBlast(const std::vector<GemPtr>& gems) const;
    int markIngredients(const std::vector<GemPtr>& gems) const;
    int getMarkScore(const ExtScoreDataVO& mark) const;
    int withBonus(int points) const { return points + _bonusPoints; }

    decltype(BoardContext::log) _log; // the board's
    int _currentScore = 0;
    int _bonusPoints = 0;
    int _lastType = -1;
    int _cascadeValue = 0;
    bool _isOnCascade = false;
    Listener _cascadeBegin;
    Listener _cascadeComplete;
};
