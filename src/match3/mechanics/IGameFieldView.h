// What the board's commands ask of its picture. A board that nobody looks at has none.
#pragma once

#include "match3/board/GameFieldModel.h"
#include "match3/board/cells/CellFeatureModel.h"
#include "platform/basics/Geometry.h"

#include <functional>
#include <vector>

class BaseGunGemModel;

// One gem's move by one cell. A new gem comes from outside the board.
struct GemFallStep {
    GemPtr gem;
    CellPosition from;
    CellPosition to;
    bool isCreated = false;

    std::string toString() const { return "(" + from.toString() + "->" + to.toString() + ")"; }
};
using GemFallSteps = std::vector<std::vector<GemFallStep>>;

class IGameFieldView {
public:
    virtual ~IGameFieldView() = default;

    // The whole board anew, from its model.
    virtual void draw() = 0;

    // The screen around the board takes no touches, or does not turn. Both locks end with the view.
    virtual void lockTouches(bool isLocked) = 0;
    virtual void lockRotation(bool isLocked) = 0;
    // A lesson is running, which shows moves of its own.
    virtual bool hasAnyTutorial() const = 0;

    // Each calls `complete` exactly once, at once or later.
    virtual void showSwap(CellModel& from, CellModel& to, bool isMove, std::function<void()> complete) = 0;
    virtual void showFall(const GemFallSteps& steps, std::function<void()> complete) = 0;
    virtual void showShuffle(std::function<void()> complete) = 0;
    virtual void showWindowMove(std::function<void()> complete) = 0;
    virtual void showPlatformHop(const std::vector<CellModel*>& cells, std::function<void()> complete) = 0;
    virtual void showBugClimb(const GemPtr& bug, const GemPtr& other, std::function<void()> complete) = 0;
    virtual void showBugFly(const GemPtr& bug, std::function<void()> complete) = 0;
    virtual void showBombBlast(const GemPtr& bomb, std::function<void()> complete) = 0; // a lost level's last
    virtual void showBonusTime(std::function<void()> complete) = 0; // before the bonus round
    virtual void showVictory(std::function<void()> complete) = 0;
    // The chain gems of a chain draw in the gems of the colour that follows them.
    virtual void showChainCollect(const std::vector<GemPtr>& chain, std::function<void()> complete) = 0;

    // What that blast has left, on a view that was built after it began.
    virtual void showBlastOver(const GemPtr& bomb) = 0;
    // The gem that the player has chosen, or none. `isKept`: the finger was lifted, and it stays chosen.
    virtual void showSelected(const GemPtr& gem, bool isKept) = 0;
    // Draws the eye to the gems of a possible move; `complete` follows unless the next call, perhaps without
    // gems, ends it before.
    virtual void showHint(const std::vector<GemPtr>& gems, std::function<void()> complete) = 0;
    // The chain that the player draws, its chain gem first; none when it is over.
    virtual void showChain(const std::vector<GemPtr>& chain) = 0;
    // The gem swells and shrinks until its picture changes.
    virtual void showPulse(const GemPtr& gem) = 0;
    // The cell under a point of the stage. None beside the board, and none within `margin` (a share of the
    // cell's width) of a cell's edge.
    virtual CellModel* getCellAt(Point global, float margin = 0) const = 0;

    // A cell has at most one veil. A new one fades in over its gem, and a disabled one lies beneath the gem.
    // Adding one where there is one only enables that; then, and where there is none, the answer is false.
    virtual bool addLockedView(CellPosition cell) = 0;
    virtual bool enableLockedView(CellPosition cell) = 0;
    virtual bool disableLockedView(CellPosition cell) = 0;
    virtual bool removeLockedView(CellPosition cell) = 0;
    // Whether the tutorial keeps the player from choosing the gem.
    virtual bool isGemLocked(const BaseGemModel& gem) const = 0;

    virtual void gunShot(BaseGunGemModel& gun) = 0; // also a witch gun
    // Something on the board is new, looks different or went without a combination.
    virtual void gemAdded(const GemPtr& gem) = 0;
    virtual void gemChanged(const GemPtr& gem) = 0;
    virtual void gemRemoved(const GemPtr& gem) = 0;
    virtual void featureAdded(const FeaturePtr& feature) = 0;
    virtual void reedGrown(const FeaturePtr& reed, CellModel& from) = 0; // from a reed or a generator
    virtual void cellChanged(CellModel& cell) = 0;
};
