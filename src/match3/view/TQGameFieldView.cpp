#include "match3/view/TQGameFieldView.h"

#include "core/Device.h"
#include "match3/board/gems/BaseGunGemModel.h"
#include "match3/effects/BoardOverlay.h"
#include "match3/effects/BoardSound.h"
#include "platform/motion/Tween.h"

#include <algorithm>
#include <cmath>

static constexpr const char* LAYER_NAMES[] = {"_cellsGroundLayer", "_middleLayer",       "_entitysLayer",
                                              "_gravitationLayer", "_cellsFeatureLayer", "_gemsEffectsLayer",
                                              "_layerFlight"};

TQGameFieldView::TQGameFieldView(std::shared_ptr<Container> parent, std::shared_ptr<GameFieldModel> board,
                                 std::shared_ptr<const BoardArt> art, Clock& clock, BoardScreen& screen,
                                 std::shared_ptr<EffectsFactory> effects)
    : _parent(std::move(parent)),
      _board(std::move(board)),
      _art(std::move(art)),
      _screen(screen),
      _effects(std::move(effects)),
      _gameClock(clock) {
    _effects->setArt(_art);
    _gameClock.add(_clock);
    _parent->add(_whole);
    _whole->add(_window);
    _window->add(_holder);
    for (size_t layer = 0; layer < _layers.size(); ++layer) {
        _layers[layer] = std::make_shared<Container>();
        _layers[layer]->setName(LAYER_NAMES[layer]);
        _layers[layer]->setTouchable(layer == 0);
        // What flies may leave the window.
        (_layers[layer] == _layers.back() ? _whole : _holder)->add(_layers[layer]);
    }
    _touches = cellsGroundLayer().on(DisplayObject::TOUCH, [this](const Touch& touch) {
        if (_arrows && touch.phase == TouchPhase::ENDED)
            _arrows->wait();
        const std::shared_ptr<Container> ground = _layers[0];
        if (_screen.boardTouched(touch.phase, getCellAt(touch.global), touch.global))
            ground->stopEvent();
    });
}

TQGameFieldView::~TQGameFieldView() {
    _arrows = nullptr;
    _clock->purge();
    _gameClock.remove(_clock.get());
    _whole->removeFromParent(true);
    _effects->setArt(nullptr);
}

void TQGameFieldView::resize(const Rect& area) {
    static constexpr float MARGIN = 96; // for the frame
    const float largest = Device::isHD() ? 1.4f : 1;
    const Point size{static_cast<float>(_board->columnCount()) * BoardArt::CELL,
                     static_cast<float>(_board->rowCount()) * BoardArt::CELL};
    const float scale = std::min({area.width / (size.x + MARGIN), area.height / (size.y + MARGIN), largest});
    _parent->setScale(scale);
    _parent->setPosition(area.center() - size * (scale / 2));
}

CellModel* TQGameFieldView::getCellAt(Point global) const {
    const Point place = cellsGroundLayer().toLocal(global) * (1 / BoardArt::CELL);
    return _board->fieldUtils().getCellAt(static_cast<int>(std::floor(place.y)),
                                          static_cast<int>(std::floor(place.x)));
}

// The views

Container& TQGameFieldView::layerNamed(std::string_view name) const {
    for (const auto& layer : _layers)
        if (layer->name() == name)
            return *layer;
    return entitisLayer();
}

Container& TQGameFieldView::layerOf(const BaseGemModel& gem) const {
    switch (gem.type()) {
    case GemTypes::REED_GENERATOR:
        return cellsFeatureLayer();
    case GemTypes::GUN:
    case GemTypes::WITCH_GUN:
        return gemsEffectsLayer();
    }
    return entitisLayer();
}

std::shared_ptr<GemView> TQGameFieldView::getEntityViewByModel(const BaseGemModel& gem) const {
    if (const auto found = _gems.find(&gem); found != _gems.end())
        return found->second;
    // A label's view is a part of its gem's.
    for (const auto& [model, view] : _gems)
        if (GemTypes::isLabelType(gem.type()) && view->labelView() && view->labelView()->gem().get() == &gem)
            return view->labelView();
    return nullptr;
}

std::shared_ptr<GemView> TQGameFieldView::addEntity(const GemPtr& gem) {
    std::shared_ptr<GemView>& view = _gems[gem.get()];
    if (!view) {
        view = std::make_shared<GemView>(gem, _art, _clock);
        view->setPosition(getCellCenterPoint({gem->row(), gem->column()}));
        layerOf(*gem).add(view);
        if (const auto gun = std::dynamic_pointer_cast<BaseGunGemModel>(gem);
            gun && gem->type() == GemTypes::GUN)
            _guns.push_back(gun->on(BaseGunGemModel::SHOOT, [this, gun = gun.get()] { showShot(*gun); }));
    }
    return view;
}

void TQGameFieldView::removeEntity(const BaseGemModel& gem) {
    if (const auto view = pullOutEntity(gem))
        view->removeFromParent(true);
}

std::shared_ptr<GemView> TQGameFieldView::pullOutEntity(const BaseGemModel& gem) {
    const auto found = _gems.find(&gem);
    if (found == _gems.end())
        return getEntityViewByModel(gem);
    const std::shared_ptr<GemView> view = found->second;
    _gems.erase(found);
    return view;
}

std::shared_ptr<CellFeatureView>
TQGameFieldView::getCellFeatureByModel(const CellFeatureModel& feature) const {
    const auto found = _features.find(&feature);
    return found == _features.end() ? nullptr : found->second;
}

std::shared_ptr<CellFeatureView> TQGameFieldView::addCellFeatureView(const FeaturePtr& feature) {
    std::shared_ptr<CellFeatureView>& view = _features[feature.get()];
    if (!view) {
        view = std::make_shared<CellFeatureView>(feature, _art, _clock);
        view->setPosition(getCellCenterPoint({feature->row(), feature->column()}));
        layerNamed(feature->layerName()).insert(view, 0);
    }
    return view;
}

void TQGameFieldView::removeCellFeatureView(const CellFeatureModel& feature) {
    const auto found = _features.find(&feature);
    if (found == _features.end())
        return;
    const std::shared_ptr<CellFeatureView> view = found->second;
    _features.erase(found);
    view->removeFromParent(true);
}

// What the board's commands tell

void TQGameFieldView::draw() {
    _clock->purge();
    _arrows = nullptr;
    for (const auto& layer : _layers)
        layer->removeAll(true);
    _holder->setPosition({});
    _window->setClip({});
    _guns.clear();
    _hinted.clear();
    _chain.clear();
    _selected = nullptr;
    _gems.clear();
    _features.clear();
    cellsGroundLayer().add(_ground = std::make_shared<BoardGround>(_art, clock()));
    drawAll();
    // The gems unfold in a wave.
    for (const auto& [gem, view] : _gems) {
        view->setScale(0);
        tween(clock(), view, 0.4, Ease::OUT_BACK).delay(0.03 * (gem->row() + gem->column())).to(SCALE, 1);
    }
}

// What the model has, where the model has it, and nothing else.
void TQGameFieldView::drawAll() {
    std::erase_if(_gems, [this](const auto& entry) {
        const CellModel* cell = _board->fieldUtils().getCellByEntity(*entry.first);
        const bool isGone = !cell || cell->gem() != entry.first;
        if (isGone)
            entry.second->removeFromParent(true);
        return isGone;
    });
    std::erase_if(_features, [this](const auto& entry) {
        const bool isGone = entry.first->isDestroyed() || !_board->fieldUtils().getCellByEntity(*entry.first);
        if (isGone)
            entry.second->removeFromParent(true);
        return isGone;
    });
    drawGround();
    _arrows = nullptr;
    _arrows = std::make_unique<GravityArrows>(*_board, *_art, _layers[3], clock());
    for (const CellModel* cell : _board->cells()) {
        for (const FeaturePtr& feature : cell->getFeatures())
            addCellFeatureView(feature)->setPosition(getCellCenterPoint(cell->position()));
        if (cell->gem())
            addEntity(cell->gemPtr())->setPosition(getCellCenterPoint(cell->position()));
    }
}

void TQGameFieldView::drawGround(std::span<CellModel* const> without) {
    std::vector<BoardGround::Tile> tiles;
    for (CellModel* cell : _board->cells())
        if (std::ranges::find(without, cell) == without.end())
            tiles.push_back({cell, cell->position()});
    cellsGroundLayer().removeAll();
    cellsGroundLayer().add(_ground);
    _ground->show(std::move(tiles));
}

void TQGameFieldView::showBonusTime(std::function<void()> complete) {
    BoardOverlay::show(BoardOverlay::BONUS_TIME, _screen.heroName(), clock(), std::move(complete));
}

void TQGameFieldView::showVictory(std::function<void()> complete) {
    BoardOverlay::show(BoardOverlay::VICTORY, {}, clock(), std::move(complete));
}

void TQGameFieldView::gemRemoved(const GemPtr& gem) {
    removeEntity(*gem);
}

void TQGameFieldView::featureAdded(const FeaturePtr& feature) {
    addCellFeatureView(feature);
}

void TQGameFieldView::cellChanged(CellModel& cell) {
    std::vector<const CellFeatureModel*> gone;
    for (const auto& [feature, view] : _features)
        if (feature->isDestroyed() && feature->row() == cell.row() && feature->column() == cell.column())
            gone.push_back(feature);
    for (const CellFeatureModel* feature : gone)
        removeCellFeatureView(*feature);
    drawGround();
}

bool TQGameFieldView::isGemLocked(const BaseGemModel& gem) const {
    const auto view = getEntityViewByModel(gem);
    return view && view->disabled;
}

void TQGameFieldView::showSelected(const GemPtr& gem, bool isKept) {
    if (isKept)
        return BoardSound::play(AudioName::CHOOSE);
    const auto view = gem ? getEntityViewByModel(*gem) : nullptr;
    if (_selected)
        _selected->setSelected(false);
    if ((_selected = view))
        view->setSelected(true);
}

void TQGameFieldView::showHint(const std::vector<GemPtr>& gems, std::function<void()> complete) {
    for (const auto& view : std::exchange(_hinted, {}))
        view->stopAnimation();
    for (const GemPtr& gem : gems)
        if (const auto view = getEntityViewByModel(*gem))
            _hinted.push_back(view);
    for (const auto& view : _hinted)
        view->animate(
            {.repeatCount = 2, .fps = 15, .onComplete = view == _hinted.back() ? complete : nullptr});
}
