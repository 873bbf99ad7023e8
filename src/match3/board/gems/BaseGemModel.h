// Whatever fills a cell: a coloured gem, a special one, an ingredient, a stone, a gun.
// Values without rules of their own are plain fields.
#pragma once

#include "match3/board/FieldEntity.h"
#include "match3/board/cells/CellBitMatrix.h"
#include "match3/board/cells/CellPosition.h"
#include "match3/board/gems/GemOptions.h"

#include <memory>
#include <optional>
#include <vector>

class BaseGemModel;
struct GemRecord;

// A gem may outlive its cell: what shows it may still hold it, and it may come back as a special one.
using GemPtr = std::shared_ptr<BaseGemModel>;

// What a turn remembers of a gem. A combination that is over forgets it all, and so does the next turn.
struct TurnMarks {
    bool isSelected = false;
    bool combinationReserved = false;
    bool activated = false;
    bool canMatchRightNow = true; // cleared by a hit that it survived, until the search is over
    bool colectedFromBombActivation = false;
    bool isSwapedWithNeighbour = false;
    bool isJustTransformed = false;
    bool isShouldAnimateForCollect = true; // false once a chain gem has drawn it in
    bool isScored = false;                 // it counts for the first combination that takes it
    int points = 0;                        // to show above it, until an action takes them

    bool operator==(const TurnMarks&) const = default;
};

class BaseGemModel : public FieldEntity, public TurnMarks {
public:
    static constexpr int NO_ORIGIN = 1000;

    explicit BaseGemModel(const GemOptions& options = GAME_RULES);

    int subType() const { return _subType; }
    int count() const { return _count; }
    int startCount() const { return _startCount; }
    int timer() const { return _timer; }
    bool affectedByCellFeature() const { return !_affectedCellFeatureTypes.empty(); }

    void setType(int type);
    void setSubType(int subType);
    void setCount(int count);
    void setStartCount(int count);
    void setTimer(int timer);
    // Moves the label along.
    void setPosition(int row, int column);

    // A cell feature of this kind covers the gem; none when no feature does any more.
    void setAffectedBy(std::optional<int> featureType);
    bool isHidden() const; // by such a feature

    // How often its type, its layers or its readiness to go changed.
    unsigned changes() const { return _changes; }

    // Takes over what a level, a gun or a boss says about it.
    void modify(const GemRecord& record);

    int reservedCount = 0;                    // layers taken from a patch since it last counted
    bool isElementReadyFroCollectAny = false; // the last life went; it waits to be collected
    bool isElementCounterDecreased = false;   // a layer went, some are left
    bool movable = true;
    bool canJump = true;
    bool indestructible = false;
    bool canTransform = true; // may turn into a special gem
    bool isHasLabel = false;  // the level asks for a label
    void forgetTurn() { static_cast<TurnMarks&>(*this) = {}; }

    bool phaseActivation = false; // it went off, and does so once more after the next fall
    int phaseExplosion = 0;
    int previousType = 0;
    int previousSubType = 0;
    int subTypeOrigin = NO_ORIGIN; // what a chain gem was before the chain took it
    int timeBonus = 0;

    // Until its fall ends, a gem goes nowhere back to where it may have come from. One that has not moved yet
    // may have come from wherever its cell is filled from.
    void endFall() {
        if (_passed.isFilled())
            _passed.clear();
    }
    void passCells(const CellBitMatrix& from, const CellBitMatrix& to) {
        if (!_passed.isFilled())
            _passed = from;
        _passed.addMatrix(to);
    }
    bool hasPassed(const CellBitMatrix& here, CellPosition position) const {
        return (_passed.isFilled() ? _passed : here).hasPosition(position.row, position.column);
    }

    bool has(int traits) const { return _options.traitsOf(_type) & traits; } // any of GemTypes::Trait
    bool interactive() const { return _interactive; }
    bool isElementToCollect() const { return _toCollect; }
    bool isCountColorGem() const { return _countColorGem; }
    // The colour by which it matches, as a place in GemTypes::COLOR_TYPES; -1 for none.
    int colorIndex() const { return _matchColor; }
    bool isColored() const { return _matchColor != -1; }
    bool isPatch() const { return _options.isPatchType(_type); }
    bool isPainter() const { return _subType == GemSubType::PAINTER_BOMB; }
    bool isBomb() const { return _subType == GemSubType::TIMER_BOMB; }
    bool isSuperColorBomb() const { return _options.isSuperColorBomb(_subType); }
    bool isSuperBomb() const { return _options.isSuperBomb(_subType); }
    // Whether falling gems cannot pass over it.
    bool isBlocker() const { return _count == -1 || !isPatch(); }

    const GemPtr& label() const { return _label; }
    bool hasLabel() const { return _label != nullptr; }
    void appendLabel();
    void removeLabel();

    // The colour a painter bomb will give it; HAS_NO_COLOR for none.
    int reservedColor() const { return _reservedColor; }
    void reserveColorToChange(int color = GemTypes::HAS_NO_COLOR);
    // Says that the gem took a colour that was given to it.
    void changeColor(int color);
    // Says once that the count changed, however often it did.
    void updateChangeCount();

    // A neighbour of this colour was matched; `direction` leads from here to it. Baskets, pizzas and door
    // buttons count it.
    virtual void updateCount(int, int) {}

    bool isRequiredBy(const LevelObjectiveVO& objective) const override;
    bool isPreviousRequiredBy(const LevelObjectiveVO& objective) override;

    // A gem counts as destroyed once its cell has let go of it, and until a cell takes it again.
    bool isDestroyed() const { return _destroyed; }
    virtual void destroy();
    void comeBack() { _destroyed = false; }

    const GemOptions& options() const { return _options; }
    std::string toString() const override;

protected:
    virtual void modifyInternalAfter(const GemRecord&) {}

    unsigned _changes = 0;
    int _subType = GemSubType::SIMPLE;
    int _count = -1;
    int _startCount = -1;
    int _timer = -1;
    int _reservedColor = GemTypes::HAS_NO_COLOR;
    bool _interactive = false;
    bool _toCollect = false;
    bool _countColorGem = false;
    bool _countChanged = false;
    bool _destroyed = false;
    const GemOptions& _options;
    std::vector<int> _affectedCellFeatureTypes;
    GemPtr _label;

private:
    void findColor();

    int _matchColor = 0;
    CellBitMatrix _passed; // empty until it moves
};

// The ordinary gem of this game, which needs no more than that.
using SorvanithGemModel = BaseGemModel;
