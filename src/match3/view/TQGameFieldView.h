// The board that the player sees: it shows what the board's commands tell it.
#pragma once

#include "match3/view/BaseGameFieldView.h"
#include "match3/view/BoardScreen.h"
#include "match3/view/GravityArrows.h"
#include "match3/view/scenes/GameFieldTiltAnimator.h"

// Stands between the board's commands and the views, which it gets from its base. Commands call
// the show methods and wait for complete, so each of those has to pass the callback on to whatever
// ends last. The methods without a callback change the picture and return at once. Call draw first
// and whenever the whole board is replaced, since it also makes the view listen for new gems.
class TQGameFieldView : public BaseGameFieldView {
public:
    TQGameFieldView(std::shared_ptr<Container> parent, std::shared_ptr<GameFieldModel> board,
                    std::shared_ptr<const BoardArt> art, Clock& clock, BoardScreen& screen,
                    EffectsFactory::Set effects = EffectsFactory::Set::THEATRE);

    // Jolts the whole screen.
    void shake(int times, std::function<void()> onComplete = nullptr);

    void draw() override;
    // Touches stay locked as long as the hold is kept, and nullptr lets it go. Holds are not
    // counted: two locks in a row are undone by one unlock.
    void lockTouches(bool isLocked) override { _touchHold = isLocked ? _screen.holdTouches() : nullptr; }
    void lockRotation(bool isLocked) override { _rotationHold = isLocked ? _screen.holdRotation() : nullptr; }
    bool hasAnyTutorial() const override { return _screen.hasAnyTutorial(); }

    // With isMove false the gems go there and back, and the model must not have swapped them.
    void showSwap(CellModel& from, CellModel& to, bool isMove, std::function<void()> complete) override;
    void showFall(const GemFallSteps& steps, std::function<void()> complete) override;
    void showShuffle(std::function<void()> complete) override;
    void showWindowMove(std::function<void()> complete) override;
    void showPlatformHop(const std::vector<CellModel*>& cells, std::function<void()> complete) override;
    void showBugClimb(const GemPtr& bug, const GemPtr& other, std::function<void()> complete) override;
    void showBugFly(const GemPtr& bug, std::function<void()> complete) override;
    void showBombBlast(const GemPtr& bomb, std::function<void()> complete) override;
    void showBlastOver(const GemPtr& bomb) override;
    void showBonusTime(std::function<void()> complete) override;
    void showVictory(std::function<void()> complete) override;
    void showChainCollect(const std::vector<GemPtr>& chain, std::function<void()> complete) override;

    void showSelected(const GemPtr& gem, bool isKept) override;
    void showHint(const std::vector<GemPtr>& gems, std::function<void()> complete) override;
    void showChain(const std::vector<GemPtr>& chain) override;
    void showPulse(const GemPtr& gem) override;
    bool isGemLocked(const BaseGemModel& gem) const override;

    void gunShot(BaseGunGemModel& gun) override;
    void gemAdded(const GemPtr& gem) override;
    void gemChanged(const GemPtr& gem) override;
    void gemRemoved(const GemPtr& gem) override { removeEntity(*gem); }
    void featureAdded(const FeaturePtr& feature) override { addCellFeatureView(feature)->unfold(); }
    void reedGrown(const FeaturePtr& reed, CellModel& from) override;
    void cellChanged(CellModel& cell) override;

private:
    void gemEntered(const CellModel& cell, const GemPtr& gem);
    void shootStar(Point gun, Point way);
    void burstSpark(Point gun, Point way);

    BoardScreen& _screen;
    Hold _touchHold, _rotationHold;
    GravityArrows _arrows;
    std::unique_ptr<GameFieldTiltAnimator> _shake;
    // Declared after the arrows and so destroyed before them, because the touch handler calls
    // them.
    Listener _touches, _newGems;
    std::shared_ptr<GemView> _selected, _pulsing;
    std::vector<std::shared_ptr<GemView>> _hinted;
    // Models, not views: a gem may lose its view while the chain is remembered, so the view is
    // looked up anew each time.
    std::vector<GemPtr> _chain;
};
