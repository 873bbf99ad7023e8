// A picture of the board that shows nothing and is always done at once. Tests look at what they care for.
#pragma once

#include "match3/mechanics/IGameFieldView.h"

// Stands in for the drawn board so that game commands run without pictures. Calls that would play
// an animation and take a completion callback call it at once, before they return, so a chain of
// commands goes on without waiting for time to pass. Notices about gems, features and cells are
// ignored, and questions get the plainest answer: no cell, no tutorial, nothing locked. Only the
// two lock flags are remembered. A test overrides the calls that it wants to watch or delay.
class QuietView : public IGameFieldView {
public:
    void draw() override {}

    void lockTouches(bool isLocked) override { isTouchLocked = isLocked; }
    void lockRotation(bool isLocked) override { isRotationLocked = isLocked; }
    bool hasAnyTutorial() const override { return false; }
    // Both hold the value of the latest call, not a count, so one unlock undoes several locks.
    bool isTouchLocked = false, isRotationLocked = false;

    void showSwap(CellModel&, CellModel&, bool, std::function<void()> complete) override { complete(); }
    void showFall(const GemFallSteps&, std::function<void()> complete) override { complete(); }
    void showShuffle(std::function<void()> complete) override { complete(); }
    void showWindowMove(std::function<void()> complete) override { complete(); }
    void showPlatformHop(const std::vector<CellModel*>&, std::function<void()> complete) override {
        complete();
    }
    void showBugClimb(const GemPtr&, const GemPtr&, std::function<void()> complete) override { complete(); }
    void showBugFly(const GemPtr&, std::function<void()> complete) override { complete(); }
    void showBombBlast(const GemPtr&, std::function<void()> complete) override { complete(); }
    void showBlastOver(const GemPtr&) override {}
    void showBonusTime(std::function<void()> complete) override { complete(); }
    void showVictory(std::function<void()> complete) override { complete(); }
    void showChainCollect(const std::vector<GemPtr>&, std::function<void()> complete) override { complete(); }

    void showSelected(const GemPtr&, bool) override {}
    // The callback is dropped here, unlike in the calls above: code that waits for a hint to end
    // will not hear from this view.
    void showHint(const std::vector<GemPtr>&, std::function<void()>) override {}
    void showChain(const std::vector<GemPtr>&) override {}
    void showPulse(const GemPtr&) override {}
    CellModel* getCellAt(Point, float) const override { return nullptr; }
    bool addLockedView(CellPosition) override { return false; }
    bool enableLockedView(CellPosition) override { return false; }
    bool disableLockedView(CellPosition) override { return false; }
    bool removeLockedView(CellPosition) override { return false; }
    bool isGemLocked(const BaseGemModel&) const override { return false; }

    void gunShot(BaseGunGemModel&) override {}
    void gemAdded(const GemPtr&) override {}
    void gemChanged(const GemPtr&) override {}
    void gemRemoved(const GemPtr&) override {}
    void featureAdded(const FeaturePtr&) override {}
    void reedGrown(const FeaturePtr&, CellModel&) override {}
    void cellChanged(CellModel&) override {}
};
