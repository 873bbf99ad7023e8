/*
 * Keeps a tree of display layers in step with the board model, finding the view of a gem or
 * feature by its model's address. Views come one by one through the add methods or in bulk through
 * `drawAll`, which first drops what the model no longer holds. Removal takes an entry out of its
 * map before the view is ended. `clear` must run before the first drawing, because it makes the
 * ground that `drawGround` shows. Motion runs on a private clock driven by the game's, so purging
 * it stops this board alone.
 */
#include "match3/view/BaseGameFieldView.h"

#include "core/config/Device.h"
#include "match3/board/gems/SorvanithGemTypes.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

#include <algorithm>
#include <cmath>

BaseGameFieldView::BaseGameFieldView(std::shared_ptr<Container> parent, std::shared_ptr<GameFieldModel> board,
                                     std::shared_ptr<const BoardArt> art, Clock& clock,
                                     EffectsFactory::Set effects)
    : _board(std::move(board)),
      _art(std::move(art)),
      _effects(effects, _art),
      _gameClock(clock) {
    // `layerOf` compares these names with the layer name a feature gives, so a changed name sends
    // such features to the default layer. The order must follow the `Layer` enum.
    static constexpr const char* NAMES[LAYER_COUNT] = {
        "_cellsGroundLayer",  "_gravitationLayer", "_middleLayer", "_entitysLayer",
        "_cellsFeatureLayer", "_gemsEffectsLayer", "_layerFlight"};
    _gameClock.add(_clock);
    setViewObject(std::move(parent));
    // Flights hang directly in `_whole`, beside the window, so neither its clip nor the sliding of
    // the holder touches them.
    _whole->add(_window);
    _window->add(_holder);
    for (int layer = 0; layer < LAYER_COUNT; ++layer) {
        _layers[layer] = std::make_shared<Container>();
        _layers[layer]->setName(NAMES[layer]);
        _layers[layer]->setTouchable(layer == GROUND);
        (layer == FLIGHT ? _whole : _holder)->add(_layers[layer]);
    }
}

BaseGameFieldView::~BaseGameFieldView() {
    _clock->purge();
    // The game's clock outlives this view and would otherwise go on driving the private one.
    _gameClock.remove(_clock.get());
    _whole->removeFromParent(true);
}

void BaseGameFieldView::setViewObject(std::shared_ptr<Container> parent) {
    _whole->removeFromParent();
    if ((_parent = std::move(parent)))
        _parent->add(_whole);
}

void BaseGameFieldView::resize(const Rect& area) {
    static constexpr float MARGIN = 2 * FRAME + 8;
    if (!_parent)
        return;
    // A small board is scaled as if it had `FIELD_SIZE` cells a side, which keeps its gems from
    // growing; only a larger one shrinks them.
    const int cells = std::max({SorvanithGemTypes::FIELD_SIZE, _board->rowCount(), _board->columnCount()});
    const float needed = static_cast<float>(cells) * BoardArt::CELL + MARGIN;
    const float maxScale = Device::isHD() ? 1.4f : 1;
    const float scale = std::min(std::min(area.width, area.height) / needed, maxScale);
    const Point size{static_cast<float>(_board->columnCount()), static_cast<float>(_board->rowCount())};
    _parent->setScale(scale);
    // The parent's origin is the board's top left corner, so half the scaled board is taken off
    // the centre. Six columns at scale 0.5 start 1.5 unscaled cells left of it.
    _parent->setPosition(area.center() - size * (BoardArt::CELL * scale / 2));
}

CellModel* BaseGameFieldView::getCellAt(Point global, float margin) const {
    const Point place = cellsGroundLayer().toLocal(global) * (1 / BoardArt::CELL);
    // The margin is a fraction of a cell. With 0.1, a place of 3.95 is too near the line at 4 and
    // gives no cell, while 3.5 gives index 3. A margin of 0 refuses nothing.
    const auto isNearEdge = [margin](float cells) { return std::abs(cells - std::round(cells)) < margin; };
    if (isNearEdge(place.x) || isNearEdge(place.y))
        return nullptr;
    // Rounding down matters left of and above the board: -0.4 becomes -1, where a plain cast would
    // make it 0 and hit the first cell.
    return _board->fieldUtils().getCellAt(static_cast<int>(std::floor(place.y)),
                                          static_cast<int>(std::floor(place.x)));
}

void BaseGameFieldView::playEffect(const std::shared_ptr<BaseAnimation>& effect, double delay) {
    // The callback holds a plain pointer, since a shared one kept inside the effect itself would
    // never let it be freed.
    effect->onComplete = [effect = effect.get()] { effect->removeFromParent(); };
    effect->start(delay);
    _clock->add(effect);
}

// Gems and features

Container& BaseGameFieldView::layerOf(const CellFeatureModel& feature) const {
    for (const auto& layer : _layers)
        if (layer->name() == feature.layerName())
            return *layer;
    return cellsFeatureLayer();
}

Container& BaseGameFieldView::layerOf(const BaseGemModel& gem) const {
    switch (gem.type()) {
    case GemTypes::REED_GENERATOR:
        return cellsFeatureLayer();
    case GemTypes::GUN:
    case GemTypes::WITCH_GUN:
        return gemsEffectsLayer();
    }
    return entitisLayer();
}

std::shared_ptr<GemView> BaseGameFieldView::getEntityViewByModel(const BaseGemModel& gem) const {
    if (const auto found = _gems.find(&gem); found != _gems.end())
        return found->second;
    // A label's view is a part of its gem's.
    for (const auto& [model, view] : _gems)
        if (GemTypes::isLabelType(gem.type()) && view->labelView() && view->labelView()->gem().get() == &gem)
            return view->labelView();
    return nullptr;
}

std::shared_ptr<FieldEntityView> BaseGameFieldView::getFieldEntity(const FieldEntity& entity) const {
    if (const auto* gem = dynamic_cast<const BaseGemModel*>(&entity))
        return getEntityViewByModel(*gem);
    // Whatever is not a gem is taken for a cell feature without a check, so a third kind of entity
    // would need its own branch here.
    return getCellFeatureByModel(static_cast<const CellFeatureModel&>(entity));
}

std::shared_ptr<GemView> BaseGameFieldView::getAnyEntityView() const {
    return _gems.empty() ? nullptr : _gems.begin()->second;
}

std::shared_ptr<GemView> BaseGameFieldView::addEntity(const GemPtr& gem) {
    // The lookup makes an empty entry for a new gem, and the reference fills it below. A view that
    // exists is returned without being moved; `drawAll` sets its position itself.
    std::shared_ptr<GemView>& view = _gems[gem.get()];
    if (!view) {
        view = std::make_shared<GemView>(gem, _art, _clock);
        view->setPosition(getCellCenterPoint({gem->row(), gem->column()}));
        layerOf(*gem).add(view);
    }
    return view;
}

void BaseGameFieldView::removeEntity(const BaseGemModel& gem) {
    if (const auto view = pullOutEntity(gem))
        view->removeFromParent(true);
}

std::shared_ptr<GemView> BaseGameFieldView::pullOutEntity(const BaseGemModel& gem) {
    const auto found = _gems.find(&gem);
    // A label has no entry of its own. Its view is returned but stays attached to the view of its
    // gem.
    if (found == _gems.end())
        return getEntityViewByModel(gem);
    // This copy keeps the view alive once the map has let go of it.
    const std::shared_ptr<GemView> view = found->second;
    _gems.erase(found);
    return view;
}

std::shared_ptr<CellFeatureView>
BaseGameFieldView::getCellFeatureByModel(const CellFeatureModel& feature) const {
    const auto found = _features.find(&feature);
    return found == _features.end() ? nullptr : found->second;
}

std::shared_ptr<CellFeatureView> BaseGameFieldView::addCellFeatureView(const FeaturePtr& feature) {
    std::shared_ptr<CellFeatureView>& view = _features[feature.get()];
    if (!view) {
        view = std::make_shared<CellFeatureView>(feature, _art, _clock);
        view->setPosition(getCellCenterPoint({feature->row(), feature->column()}));
        // Put in at the bottom, so a feature added later lies under those already in the layer.
        layerOf(*feature).insert(view, 0);
    }
    return view;
}

void BaseGameFieldView::removeCellFeatureView(const CellFeatureModel& feature) {
    const auto found = _features.find(&feature);
    if (found == _features.end())
        return;
    const std::shared_ptr<CellFeatureView> view = found->second;
    _features.erase(found);
    view->removeFromParent(true);
}

// Veils

bool BaseGameFieldView::addLockedView(CellPosition cell) {
    static constexpr double DIMMING_TIME = 0.2;
    static constexpr float VEIL_ALPHA = 0.5f;
    // This both tests for a veil and brings an existing one back to the gems' layer, so a second
    // call for a cell never stacks two.
    if (enableLockedView(cell))
        return false;
    const auto veil = std::make_shared<Quad>(BoardArt::CELL, BoardArt::CELL);
    // The offset by the quad's own centre puts its middle, not its corner, on the middle of the
    // cell.
    veil->setPosition(getCellCenterPoint(cell) - veil->ownBounds().center());
    veil->setAlpha(0);
    tween(clock(), veil, DIMMING_TIME).to(ALPHA, VEIL_ALPHA);
    entitisLayer().add(_lockedViews[{cell.row, cell.column}] = veil);
    return true;
}

bool BaseGameFieldView::moveLockedView(CellPosition cell, Container& layer) {
    const auto found = _lockedViews.find({cell.row, cell.column});
    if (found != _lockedViews.end())
        layer.add(found->second);
    return found != _lockedViews.end();
}

bool BaseGameFieldView::removeLockedView(CellPosition cell) {
    // The extracted node owns the veil until the method returns, so the map has forgotten it
    // before it is disposed of, and the node still tells whether there was one.
    const auto removed = _lockedViews.extract({cell.row, cell.column});
    if (removed)
        removed.mapped()->removeFromParent(true);
    return !removed.empty();
}

// The whole board

void BaseGameFieldView::clear() {
    // Motion stops first, so that no tween runs on with a target that is being disposed of.
    _clock->purge();
    _gems.clear();
    _features.clear();
    _lockedViews.clear();
    for (const auto& layer : _layers)
        layer->removeAll(true);
    _holder->setPosition({});
    _window->setClip({});
    // The old ground was disposed of with its layer, so a new one is needed for the next drawing.
    _ground = std::make_shared<BoardGround>(*_board, _art, clock());
}

void BaseGameFieldView::drawAll() {
    removeGemsThatAreGone();
    removeFeaturesThatAreGone();
    drawGround();
    for (const CellModel* cell : _board->cells()) {
        // A view that already exists may stand where its model was before, hence the position is
        // set for old and new alike.
        for (const FeaturePtr& feature : cell->getFeatures())
            addCellFeatureView(feature)->setPosition(getCellCenterPoint(cell->position()));
        if (cell->gem()) {
            const auto view = addEntity(cell->gemPtr());
            view->setPosition(view->placeIn(getCellCenterPoint(cell->position())));
        }
    }
}

// Forgets the views before it ends them, because whoever hears of an end may ask for others.
template <class Views, class IsGone> static void removeViews(Views& views, const IsGone& isGone) {
    std::vector<std::shared_ptr<FieldEntityView>> gone;
    std::erase_if(views, [&](const auto& entry) {
        if (!isGone(entry.second))
            return false;
        // The copy is taken before the entry is erased, so the views outlive their places in the
        // map until the loop below ends them.
        gone.push_back(entry.second);
        return true;
    });
    for (const auto& view : gone)
        view->removeFromParent(true);
}

void BaseGameFieldView::removeGemsThatAreGone() {
    removeViews(_gems, [this](const std::shared_ptr<GemView>& view) {
        const CellModel* cell = _board->fieldUtils().getCellByEntity(*view->gem());
        // A gem also counts as gone when the cell found for it now holds another gem.
        return !cell || cell->gemPtr() != view->gem();
    });
}

void BaseGameFieldView::removeFeaturesThatAreGone() {
    removeViews(_features, [this](const std::shared_ptr<CellFeatureView>& view) {
        const CellModel* cell = _board->fieldUtils().getCellByEntity(*view->feature());
        return !cell || std::ranges::count(cell->getFeatures(), view->feature()) == 0;
    });
}

void BaseGameFieldView::drawGround(std::span<CellModel* const> without) {
    std::vector<BoardGround::Tile> tiles;
    for (CellModel* cell : _board->cells())
        if (std::ranges::find(without, cell) == without.end())
            tiles.push_back({cell, cell->position()});
    // Markers live in the effects layer, so emptying the ground layer would leave them behind. The
    // cast requires that nothing but `BoardGround` objects is ever put into the ground layer.
    for (const auto& shown : cellsGroundLayer().children())
        static_cast<BoardGround&>(*shown).markers()->removeFromParent();
    // Unlike in `clear`, the children are not disposed of, because `_ground` goes straight back
    // in.
    cellsGroundLayer().removeAll();
    addGround(_ground);
    _ground->show(std::move(tiles));
}

void BaseGameFieldView::addGround(const std::shared_ptr<BoardGround>& ground) {
    cellsGroundLayer().add(ground);
    gemsEffectsLayer().insert(ground->markers(), 0);
}
