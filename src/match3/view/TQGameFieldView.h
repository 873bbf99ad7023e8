// The board that the player sees. It shows what the board's commands tell it, and maps every gem and feature
// to its view.
//
// Its layers lie on one another and share one space: the middle of a cell is `getCellCenterPoint`, a cell
// measures `BoardArt::CELL`. All that moves on it runs on `clock`, which ends with it; so the board can be
// left at any moment: first end the game session, then let go of the view.
#pragma once

#include "match3/effects/EffectsFactory.h"
#include "match3/mechanics/IGameFieldView.h"
#include "match3/view/BoardGround.h"
#include "match3/view/BoardScreen.h"
#include "match3/view/CellFeatureView.h"
#include "match3/view/GemView.h"
#include "match3/view/GravityArrows.h"
#include "platform/basics/Random.h"

#include <array>
#include <unordered_map>

class BaseGunGemModel;
class Tween;

class TQGameFieldView : public IGameFieldView {
public:
    // Stands in `parent`, which `resize` scales and places.
    TQGameFieldView(std::shared_ptr<Container> parent, std::shared_ptr<GameFieldModel> board,
                    std::shared_ptr<const BoardArt> art, Clock& clock, BoardScreen& screen,
                    std::shared_ptr<EffectsFactory> effects = std::make_shared<EffectsFactory>());
    ~TQGameFieldView() override;

    // Fits the board into this area of the parent's own parent.
    void resize(const Rect& area);

    GameFieldModel& board() const { return *_board; }
    const std::shared_ptr<const BoardArt>& art() const { return _art; }
    EffectsFactory& effects() { return *_effects; }
    Clock& clock() { return *_clock; }
    Clock& gameClock() { return _gameClock; } // goes on when the board is gone

    // From the back to the front. Only the ground takes touches.
    Container& cellsGroundLayer() const { return *_layers[0]; }
    Container& middleCellsEntitiesLayer() const { return *_layers[1]; }
    Container& entitisLayer() const { return *_layers[2]; } // the gems
    Container& gravitationLayer() const { return *_layers[3]; }
    Container& cellsFeatureLayer() const { return *_layers[4]; }
    Container& gemsEffectsLayer() const { return *_layers[5]; }
    Container& layerFlight() const { return *_layers[6]; }
    Container& fieldViewLayer() const { return *_whole; } // all of them
    Container& fieldLayer() const { return *_parent; }

    Point getCellCenterPoint(const CellPosition& cell) const {
        return {(static_cast<float>(cell.column) + 0.5f) * BoardArt::CELL,
                (static_cast<float>(cell.row) + 0.5f) * BoardArt::CELL};
    }
    // None beside the board.
    CellModel* getCellAt(Point global) const;

    // Jolts the whole screen.
    void shake(int times, std::function<void()> onComplete = nullptr);

    // The views of what stands on the board; none for what has no view. Also labels have one.
    std::shared_ptr<GemView> getEntityViewByModel(const BaseGemModel& gem) const;
    std::shared_ptr<CellFeatureView> getCellFeatureByModel(const CellFeatureModel& feature) const;
    // A new view in its gem's cell and layer. A gem that has a view keeps it.
    std::shared_ptr<GemView> addEntity(const GemPtr& gem);
    void removeEntity(const BaseGemModel& gem);
    // The board forgets the view and leaves it where it is; none where there is none. Whoever took it
    // disposes of it.
    std::shared_ptr<GemView> pullOutEntity(const BaseGemModel& gem);
    std::shared_ptr<CellFeatureView> addCellFeatureView(const FeaturePtr& feature);
    void removeCellFeatureView(const CellFeatureModel& feature);

    // What the board's commands tell it.
    void draw() override;
    void lockTouches(bool isLocked) override { _touchHold = isLocked ? _screen.holdTouches() : nullptr; }
    void lockRotation(bool isLocked) override { _rotationHold = isLocked ? _screen.holdRotation() : nullptr; }
    bool hasAnyTutorial() const override { return _screen.hasAnyTutorial(); }
    void showSwap(CellModel& from, CellModel& to, bool isMove, std::function<void()> complete) override;
    void showFall(const GemFallSteps& steps, std::function<void()> complete) override;
    void showShuffle(std::function<void()> complete) override;
    void showWindowMove(std::function<void()> complete) override;
    void showPlatformHop(const std::vector<CellModel*>& cells, std::function<void()> complete) override;
    void showBugClimb(const GemPtr& bug, const GemPtr& other, std::function<void()> complete) override;
    void showBugFly(const GemPtr& bug, std::function<void()> complete) override;
    void showBullet(const GemPtr& gun, const std::vector<CellModel*>& cells,
                    std::function<void()> complete) override;
    void showBombBlast(const GemPtr& bomb, std::function<void()> complete) override;
    void showBonusTime(std::function<void()> complete) override;
    void showVictory(std::function<void()> complete) override;
    void showChainCollect(const std::vector<GemPtr>& chain, std::function<void()> complete) override;
    void showSelected(const GemPtr& gem, bool isKept) override;
    void showHint(const std::vector<GemPtr>& gems, std::function<void()> complete) override;
    void showChain(const std::vector<GemPtr>& chain) override;
    bool isGemLocked(const BaseGemModel& gem) const override;
    void gemAdded(const GemPtr& gem) override;
    void gemChanged(const GemPtr& gem) override;
    void gemRemoved(const GemPtr& gem) override;
    void featureAdded(const FeaturePtr& feature) override;
    void reedGrown(const FeaturePtr& reed, CellModel& from) override;
    void cellChanged(CellModel& cell) override;

private:
    static constexpr float FRAME = 32; // of wood, beyond the outermost cells

    Container& layerOf(const BaseGemModel& gem) const;
    Container& layerNamed(std::string_view name) const;
    void showShot(const BaseGunGemModel& gun);
    Tween& throwStar(const BaseGemModel& gun, Point way, float speed);
    void showChange(CellModel& cell);
    void drawAll();
    void drawGround(std::span<CellModel* const> without = {});

    std::shared_ptr<Container> _parent;
    std::shared_ptr<GameFieldModel> _board;
    std::shared_ptr<const BoardArt> _art;
    BoardScreen& _screen;
    std::shared_ptr<EffectsFactory> _effects;
    Hold _touchHold, _rotationHold;
    Clock& _gameClock;
    std::shared_ptr<Clock> _clock = std::make_shared<Clock>();
    Listener _touches;
    std::shared_ptr<Container> _whole = std::make_shared<Container>();
    std::shared_ptr<Container> _window = std::make_shared<Container>(); // cuts what slides
    std::shared_ptr<Container> _holder = std::make_shared<Container>(); // slides
    std::array<std::shared_ptr<Container>, 7> _layers;
    std::shared_ptr<BoardGround> _ground;
    std::unique_ptr<GravityArrows> _arrows;
    std::shared_ptr<GemView> _selected;
    std::vector<std::shared_ptr<GemView>> _hinted;
    std::vector<GemPtr> _chain;
    std::vector<Listener> _guns;
    Random _chance; // for the picture alone
    std::unordered_map<const BaseGemModel*, std::shared_ptr<GemView>> _gems;
    std::unordered_map<const CellFeatureModel*, std::shared_ptr<CellFeatureView>> _features;
};
