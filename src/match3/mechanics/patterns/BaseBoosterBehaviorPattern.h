// What a booster or a hero's skill does to the board: which cells the player may aim at, what one use
// reaches, and what it does there. Whoever owns it shows that, and lets go of it before the level ends.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"

class BaseBoosterBehaviorPattern {
public:
    explicit BaseBoosterBehaviorPattern(GameSession& session) : _session(session) {}
    virtual ~BaseBoosterBehaviorPattern() = default;
    BaseBoosterBehaviorPattern(const BaseBoosterBehaviorPattern&) = delete;

    // Whose use it is, for the score; empty for heroes' skills.
    std::string boosterId;

    // Whether a use may hit the cell, and whether the cell answers the player's finger. Both are false
    // where there is no cell.
    virtual bool canApplyToCell(const CellModel* cell) const;
    virtual bool canHoverEntity(const CellModel* cell) const { return canApplyToCell(cell); }

    // The cell under the player's finger, or none. Some patterns collect what is touched.
    void select(CellModel* cell, bool isHover = false);
    CellModel* hoverCell() const { return _hoverCell; }
    Point touchMove; // where on the stage the finger was last
    // What one use reaches.
    virtual std::vector<CellModel*> getTargetCells() { return _targetCells; }

    // A use of what was aimed at; only the first counts. False where nothing happened.
    bool apply();
    // A use on one cell, as often as wanted.
    virtual bool applyToCell(CellModel*) { return false; }

protected:
    virtual bool applyInternal() { return false; }
    virtual void onCellHover(CellModel*) {}
    virtual void onCellTouch(CellModel*) {}

    GameFieldModel& board() const { return _session.board; }
    IGameFieldView* view() const { return _session.view; }
    // The tutorial keeps the player from some gems.
    bool isLocked(const BaseGemModel& gem) const { return view() && view()->isGemLocked(gem); }

    // The cells that a use may hit, from where gems come to rest upwards.
    std::vector<CellModel*> filterTargetCellsByPattern() const;
    // One combination of gems that need not match.
    void generateSingleTypeCombination(std::vector<GemPtr> gems);
    // Charges the gun in the cell, fully or by one, and answers true. For another gem it charges the guns
    // beside it that wait for its colour.
    bool checkAndProcessGun(CellModel& cell, bool isFullCharge = true, bool bySpecial = false);
    // A witch gun shoots no more and can be destroyed.
    void checkAndProcessWitchGun(const CellModel& cell);
    // Opens the doors of a button; false for other gems.
    bool changeDoorButton(const CellModel& cell);
    // Counts as one match beside a button; false for other gems.
    bool damageDoorButton(const CellModel& cell);
    // Brings a butterfly to its next stage; false for other gems, and at the last stage.
    bool changeButterfly(const CellModel& cell);

    GameSession& _session;
    std::vector<CellModel*> _targetCells;

private:
    CellModel* _hoverCell = nullptr;
    bool _isApplyed = false;
};
