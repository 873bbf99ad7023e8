// The layers of the board that the player sees, and the view of every gem and feature on them.
//
// The layers lie on one another and share one space: the middle of a cell is `getCellCenterPoint`, and a cell
// measures `BoardArt::CELL`. All that moves on the board runs on `clock`, which ends with it. So the board
// can be left at any moment: first end the game session, then let go of the view.
#pragma once

#include "match3/effects/EffectsFactory.h"
#include "match3/mechanics/IGameFieldView.h"
#include "match3/view/BoardGround.h"
#include "match3/view/CellFeatureView.h"
#include "match3/view/GemView.h"

#include <array>
#include <unordered_map>

class BaseGameFieldView : public IGameFieldView {
public:
    static constexpr float FRAME = 18; // the width of the wood beyond the outermost cells

    ~BaseGameFieldView() override;

    // Fits the board into this area of the parent's own parent. Gems have the same size on all levels.
    void resize(const Rect& area);
    // Moves the board into another parent, or takes it off the stage for none.
    void setViewObject(std::shared_ptr<Container> parent);

    GameFieldModel& board() const { return *_board; }
    const std::shared_ptr<const BoardArt>& art() const { return _art; }
    EffectsFactory& effects() { return _effects; }
    // Plays an effect that nobody waits for, and takes it off the board at its end.
    void playEffect(const std::shared_ptr<BaseAnimation>& effect, double delay = 0);
    Clock& clock() { return *_clock; }
    Clock& gameClock() { return _gameClock; } // goes on when the board is gone

    // From the back to the front. Only the ground takes touches.
    Container& cellsGroundLayer() const { return *_layers[GROUND]; }
    Container& gravitationLayer() const { return *_layers[GRAVITATION]; }
    Container& middleCellsEntitiesLayer() const { return *_layers[MIDDLE]; }
    Container& entitisLayer() const { return *_layers[ENTITIES]; } // the gems
    Container& cellsFeatureLayer() const { return *_layers[FEATURES]; }
    Container& gemsEffectsLayer() const { return *_layers[EFFECTS]; }
    Container& layerFlight() const { return *_layers[FLIGHT]; }
    Container& fieldViewLayer() const { return *_whole; } // holds all of them
    Container& fieldLayer() const { return *_parent; }

    static Point getCellCenterPoint(const CellPosition& cell) { return BoardGround::middleOf(cell); }
    CellModel* getCellAt(Point global, float margin = 0) const override;

    // The views of what stands on the board; none for what has no view. Also labels have one.
    std::shared_ptr<GemView> getEntityViewByModel(const BaseGemModel& gem) const;
    std::shared_ptr<CellFeatureView> getCellFeatureByModel(const CellFeatureModel& feature) const;
    std::shared_ptr<FieldEntityView> getFieldEntity(const FieldEntity& entity) const;
    std::shared_ptr<GemView> getAnyEntityView() const;
    // A new view in its gem's cell and layer. A gem that has a view keeps it.
    std::shared_ptr<GemView> addEntity(const GemPtr& gem);
    void removeEntity(const BaseGemModel& gem);
    // The board forgets the view and leaves it where it is; none where there is none. Whoever took it
    // disposes of it.
    std::shared_ptr<GemView> pullOutEntity(const BaseGemModel& gem);
    std::shared_ptr<CellFeatureView> addCellFeatureView(const FeaturePtr& feature);
    void removeCellFeatureView(const CellFeatureModel& feature);

    bool addLockedView(CellPosition cell) override;
    bool enableLockedView(CellPosition cell) override { return moveLockedView(cell, entitisLayer()); }
    bool disableLockedView(CellPosition cell) override {
        return moveLockedView(cell, middleCellsEntitiesLayer());
    }
    bool removeLockedView(CellPosition cell) override;

protected:
    // Stands in `parent`, which `resize` scales and places.
    BaseGameFieldView(std::shared_ptr<Container> parent, std::shared_ptr<GameFieldModel> board,
                      std::shared_ptr<const BoardArt> art, Clock& clock, EffectsFactory::Set effects);

    // Ends all motion and empties the layers.
    void clear();
    // Shows what the model has, where the model has it, and nothing else.
    void drawAll();
    void drawGround(std::span<CellModel* const> without = {});
    void addGround(const std::shared_ptr<BoardGround>& ground); // until the ground is drawn again
    void removeFeaturesThatAreGone();

    const std::shared_ptr<Container> _window = std::make_shared<Container>(); // cuts off what slides
    const std::shared_ptr<Container> _holder =
        std::make_shared<Container>(); // slides; holds all but the flights
    std::shared_ptr<BoardGround> _ground;

private:
    enum Layer { GROUND, GRAVITATION, MIDDLE, ENTITIES, FEATURES, EFFECTS, FLIGHT, LAYER_COUNT };

    Container& layerOf(const BaseGemModel& gem) const;
    Container& layerOf(const CellFeatureModel& feature) const;
    bool moveLockedView(CellPosition cell, Container& layer);
    void removeGemsThatAreGone();

    std::shared_ptr<Container> _parent;
    std::shared_ptr<GameFieldModel> _board;
    std::shared_ptr<const BoardArt> _art;
    EffectsFactory _effects;
    Clock& _gameClock;
    const std::shared_ptr<Clock> _clock = std::make_shared<Clock>();
    const std::shared_ptr<Container> _whole = std::make_shared<Container>();
    std::array<std::shared_ptr<Container>, LAYER_COUNT> _layers;
    std::unordered_map<const BaseGemModel*, std::shared_ptr<GemView>> _gems;
    std::unordered_map<const CellFeatureModel*, std::shared_ptr<CellFeatureView>> _features;
    std::map<std::pair<int, int>, std::shared_ptr<DisplayObject>> _lockedViews; // by row and column
};
