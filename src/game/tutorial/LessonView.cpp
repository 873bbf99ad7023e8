/*
 * Changes the game screen for one step of a lesson and restores it when the step's object is
 * destroyed. showGems(), add(), pointAt() and letTouch() first collect what is highlighted,
 * pointed at or touchable; layOut() then builds mask, hand and words from these lists, so it has
 * to come after them. Hand and words are placed in the coordinates of the dialogs layer, and
 * whatever they point at or avoid is converted to that layer first.
 */
#include "game/tutorial/LessonView.h"

#include "core/SystemManager.h"
#include "framework/layouts/GUIUtil.h"
#include "framework/texts/LanguageManager.h"
#include "game/GameScreen.h"
#include "platform/text/Text.h"

static constexpr float DIM = 0.3f;

// Where hand and words lie, among the dialogs.
static const Container* lessonLayer() {
    return SystemManager::getInstance()->dialogsLayer();
}

// Gems and thorns are held weakly, since the board may have removed some during the step. Those
// that remain get fixed values, enabled and fully opaque, not the ones they had before the step.
LessonView::~LessonView() {
    if (_mask)
        _mask->removeFromParent(true);
    for (const auto& held : _gems)
        if (const auto gem = held.lock()) {
            gem->disabled = false;
            gem->setAlpha(1);
        }
    for (const auto& dimmed : _thorns)
        if (const auto thorns = dimmed.lock())
            thorns->setAlpha(1);
}

// What the step is about

void LessonView::showGems(const LessonStep& stepBefore) {
    const TQGameFieldView& view = *_screen.board()->view();
    // A step without a field yields NO_MARK for every cell, so all gems that have a view are
    // dimmed and locked and _hasGems stays false.
    for (const CellModel* cell : _screen.board()->model().cells()) {
        const auto gem = cell->gem() ? view.getEntityViewByModel(*cell->gem()) : nullptr;
        if (!gem)
            continue;
        const auto mark = _step.markAt({cell->rowAtStart, cell->columnAtStart});
        const bool isClickable = mark == LessonStep::CLICKABLE || mark == LessonStep::CLICKABLE_WITH_HINT;
        _gems.push_back(gem);
        // Locking and dimming are separate: a gem marked NOT_CLICKABLE (0) keeps its full alpha
        // but is disabled, while one without a mark is both dim and disabled.
        gem->disabled = !isClickable;
        gem->setAlpha(mark == LessonStep::NO_MARK ? DIM : 1);
        if (mark == LessonStep::NO_MARK) {
            dimThorns(*cell);
            continue;
        }
        _highlighted.push_back(gem);
        _hasGems = true;
        if (mark == LessonStep::CLICKABLE_WITH_HINT || mark == LessonStep::NOT_CLICKABLE_WITH_HINT)
            gem->animate(GemRocking{.repeatCount = 2});
        // After a step about a booster or skill, the hand shows where to aim it. With several
        // clickable gems the last one in the order of the cells is taken.
        if (isClickable && stepBefore.isAboutBoosterOrSkill())
            _pointed = gem;
    }
}

void LessonView::dimThorns(const CellModel& cell) {
    for (const FeaturePtr& feature : cell.getFeatures())
        if (feature->type() == CellFeatureTypes::GRID_FEATURE_ELEMENT)
            if (const auto thorns = _screen.board()->view()->getCellFeatureByModel(*feature)) {
                thorns->setAlpha(DIM);
                _thorns.push_back(thorns);
            }
}

// Whoever taps the hand or the words means what they are about.
bool LessonView::isTapped(Point global) const {
    const Point place = lessonLayer()->toLocal(global);
    if ((_arrow && _arrow->area().contains(place)) || (_bubble && _bubble->area().contains(place)))
        return true;
    // These areas are measured without a layer and compared with the global point, unlike hand and
    // words above, which need the converted one.
    return std::ranges::any_of(_highlighted, [global](const auto& thing) {
        return !dynamic_cast<GemView*>(thing.get()) && TutorialMask::areaOf(*thing).contains(global);
    });
}

// How it is shown

void LessonView::layOut(const std::shared_ptr<DisplayObject>& ground) {
    // With nothing highlighted there is no mask either, so touches are not held back. Otherwise
    // the ground must have a parent, because the mask is added there.
    if (isEmpty())
        return;
    _ground = ground;
    _bubble = nullptr;
    // May run again for another ground: the old mask is removed, and hand and words are built
    // anew. The hand comes before the words, because showBubble() keeps its area free.
    showMask(*ground->parent());
    showArrow();
    showBubble(); // it is inserted below the hand
}

void LessonView::close() {
    _arrow = nullptr;
    if (_mask)
        _mask->close();
}

// The mask is invisible and only stops touches, because the dim gems show what the lesson is about.
void LessonView::showMask(Container& layer) {
    TutorialMask::Objects touchable = _highlighted;
    touchable.insert(touchable.end(), _touchable.begin(), _touchable.end());
    // While gems are highlighted, these two buttons must stay within reach, or the mask would stop
    // the taps on them. A button that isn't found is left out.
    for (const char* path : {"BoostersAction.BtnAccept", "BoostersAction.BtnCancel"})
        if (const auto button = _hasGems ? partOfScreen(path) : nullptr)
            touchable.push_back(button);
    if (_mask)
        _mask->removeFromParent(true);
    layer.add(_mask = std::make_shared<TutorialMask>(layer, std::move(touchable), 0));
}

// The hand

void LessonView::makeArrow() {
    const Container& ground = _screen.board()->view()->cellsGroundLayer();
    // The size of a cell is measured as it appears in the lesson's layer, so the hand scales with
    // the board: a cell 80 wide there gives a hand of 96.
    const float cell = ground.matrixTo(lessonLayer()).map({0, 0, BoardArt::CELL, 0}).width;
    _arrow = std::make_unique<HelpArrow>(pack()->getTexture("BgArrowTutorial"), cell * 1.2f);
}

// Beside a number, the hand would lie on the picture of what is counted.
static Rect areaToPointAt(const DisplayObject& thing) {
    const bool isNumber = dynamic_cast<const Text*>(&thing) && thing.parent();
    return TutorialMask::areaOf(isNumber ? *thing.parent() : thing, lessonLayer());
}

void LessonView::showArrow() {
    _arrow = nullptr;
    const std::vector<CellPosition>& cells = _step.arrow;
    if (cells.empty() && !_pointed)
        return;
    makeArrow();
    // Cells named by the step take precedence over _pointed, which serves only when the list is
    // empty.
    if (cells.empty())
        return _arrow->pointAt(areaToPointAt(*_pointed), freePlaces());
    std::vector<Point> path;
    for (CellPosition cell : cells)
        path.push_back(stagePlace(cell));
    // The first two cells decide for the whole list. From (2, 3) to (2, 4) the difference is (0,
    // 1), neighbours, so the hand follows a path; from (2, 3) to (5, 3) it is (3, 0), and the
    // cells become separate points. A single cell counts as a path.
    const CellPosition way = cells.size() > 1 ? cells[1] - cells[0] : CellPosition{};
    if (std::abs(way.row) > 1 || std::abs(way.column) > 1)
        _arrow->setPoints(std::move(path));
    else
        _arrow->setPath(std::move(path));
}

// Leaves _pointed and the step's cells alone, so a later showArrow() returns the hand to the
// step's own target.
void LessonView::moveArrowTo(const DisplayObject& thing) {
    makeArrow();
    _arrow->pointAt(TutorialMask::areaOf(thing, lessonLayer()), freePlaces());
}

void LessonView::hideHints() {
    _arrow = nullptr;
    _bubble = nullptr;
}

void LessonView::nextPoint() {
    if (_arrow)
        _arrow->nextPoint();
}

// The words

void LessonView::showBubble() {
    if (_step.text.empty())
        return;
    const std::string words = SystemManager::getInstance()->languageManager()->get(_step.text);
    FreePlaces places = freePlaces();
    if (_arrow)
        places.mark(_arrow->area(), FreePlaces::SUBJECT);
    Rect subject;
    // The words are placed by all that is highlighted, but if no gems are among it and one thing
    // is pointed at, by that thing alone.
    for (const auto& thing : _hasGems || !_pointed ? _highlighted : TutorialMask::Objects{_pointed})
        subject = subject.united(TutorialMask::areaOf(*thing, lessonLayer()));
    _bubble = std::make_unique<BubbleText>(pack(), words);
    _bubble->place(places, subject);
}

// Neither the hand nor the words hide what the step is about. The other gems are dim, and may be hidden
// first.
FreePlaces LessonView::freePlaces() const {
    FreePlaces places;
    places.see(*_screen.viewObject());
    places.mark(TutorialMask::areaOf(_screen.board()->view()->entitisLayer(), lessonLayer()),
                FreePlaces::GEMS);
    // Until layOut() has set _ground, or once that dialog is gone, only the screen and its board
    // are taken into account.
    if (const auto dialog = _ground.lock(); dialog && dialog != _screen.viewObject()) {
        places.mark(TutorialMask::areaOf(*dialog, lessonLayer()), FreePlaces::NOTHING);
        places.see(*dialog);
    }
    for (const auto& thing : _highlighted)
        places.mark(TutorialMask::areaOf(*thing, lessonLayer()), FreePlaces::SUBJECT);
    return places;
}

// The screen

const Pack& LessonView::pack() const {
    // The cast isn't checked at run time, so the game screen's view has to be a GUIView.
    return static_cast<const GUIView&>(*_screen.viewObject()).assetManager();
}

std::shared_ptr<DisplayObject> LessonView::partOfScreen(std::string_view path) const {
    return GUIUtil::getChildByPath(path, _screen.viewObject().get());
}

// A lesson names cells by where they were when the level began, and some may have moved since.
Point LessonView::stagePlace(CellPosition cellAtStart) const {
    const auto& cells = _screen.board()->model().cells();
    const auto found = std::ranges::find_if(cells, [cellAtStart](const CellModel* cell) {
        return CellPosition{cell->rowAtStart, cell->columnAtStart} == cellAtStart;
    });
    // If the cell named (4, 2) now lies at (5, 2), the hand goes to (5, 2). A position that no
    // cell started from is used as it is.
    const CellPosition cell = found == cells.end() ? cellAtStart : (*found)->position();
    const TQGameFieldView& view = *_screen.board()->view();
    return view.cellsGroundLayer().matrixTo(lessonLayer()).map(view.getCellCenterPoint(cell));
}
