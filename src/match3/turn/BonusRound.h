// What happens when a level is won: the moves left turn into special gems, and everything special goes off
// before the win is announced.
#pragma once

class LevelTurns;

class BonusRound {
public:
    explicit BonusRound(LevelTurns& turns) : _turns(turns) {}

    // Asked at the end of every cascade. True when the level is won; then the round goes on from here.
    bool checkWin();
    bool isBonusGame() const { return _stage == Stage::FIRING; }
    void reset() { _stage = Stage::NOT_WON; }

private:
    enum class Stage { NOT_WON, WON, FIRING, ALL_FIRED };

    bool isVictory() const;
    void celebrate();
    void createBombs();
    void activateAllSupers();

    LevelTurns& _turns;
    Stage _stage = Stage::NOT_WON;
};
