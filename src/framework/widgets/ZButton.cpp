/*
 * Turns the touches on a display object into presses and clicks, and shows it in one of four
 * states. Touches, the end of a hover and setEnabled() all ask changeState() for a state, which
 * only notes the target and starts a motion. move() plays the tweens out of the current state,
 * switchState() then takes over the target and updates the view, and move() plays the tweens in.
 * So _currentState can lag behind _targetState while a way out is running.
 */
#include "framework/widgets/ZButton.h"

#include "core/utils/DisplayTreeUtil.h"
#include "framework/audio/AudioManager.h"
#include "framework/layouts/GUIUtil.h"
#include "framework/widgets/ButtonPictures.h"
#include "platform/display/Filter.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/text/Text.h"

namespace {

constexpr const char* STATE_NAMES[] = {"up", "over", "down", "disabled"};

// What a button looks like in a state for which nothing was drawn.
const std::shared_ptr<Filter>& defaultFilter(int state) {
    // Built once, at the first call, and shared by all buttons. The entry for STATE_UP stays null,
    // so that state shows the drawing unfiltered.
    static const std::array<std::shared_ptr<Filter>, ZButton::STATES> FILTERS = [] {
        std::array<std::shared_ptr<Filter>, ZButton::STATES> filters;
        // The identity colour matrix, four rows of five numbers, changes nothing by itself; the
        // adjustments below work on top of it.
        for (int made : {ZButton::STATE_OVER, ZButton::STATE_DOWN, ZButton::STATE_DISABLED})
            filters[made] = Filter::colors({1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0});
        filters[ZButton::STATE_OVER]->adjustContrast(0.3f);
        filters[ZButton::STATE_DOWN]->adjustContrast(-0.1f);
        filters[ZButton::STATE_DISABLED]->adjustSaturation(-0.8f).adjustContrast(-0.1f);
        return filters;
    }();
    return FILTERS[state];
}

}

ZButton& ZButton::click(std::function<void()> callback) {
    // Ids start at 1 and only grow, so the map keeps the callbacks in the order they were added,
    // and the id of a removed one is not given out again.
    _clicks[++_lastClick] = std::move(callback);
    return *this;
}

ZButton::ClickId ZButton::addClick(std::function<void()> callback) {
    return click(std::move(callback))._lastClick;
}

std::string ZButton::text() const {
    return _label ? _label->text() : "";
}

void ZButton::setText(std::string text) {
    // Kept even without a label, so that beginView() can write it once a view with one is there.
    _text = std::move(text);
    if (_label)
        _label->setText(*_text);
}

void ZButton::setEnabled(bool enabled) {
    if (_enabled == enabled)
        return;
    // Set before the press is cancelled: when disabling, changeState() then refuses STATE_UP, and
    // the button goes straight to STATE_DISABLED instead of passing through up.
    _enabled = enabled;
    cancelPress();
    changeState(enabled ? STATE_UP : STATE_DISABLED);
}

ZButton& ZButton::setStateFilter(int state, std::shared_ptr<Filter> filter) {
    // at() throws for a state outside 0 to 3. A null filter brings back the default one, unless
    // the state has a part of its own.
    _filters.at(state) = std::move(filter);
    if (state == _currentState)
        updateView();
    return *this;
}

ZButton& ZButton::setStateTween(int state, double introTime, std::vector<StateTween> properties,
                                double outroTime) {
    // The empty last member drops the noted start values, so move() reads them afresh for the new
    // properties.
    _motions.at(state) = {introTime, outroTime, std::move(properties), {}};
    return *this;
}

bool ZButton::expandTouchRegion(float factorX, float factorY) {
    if (factorX <= 0 || factorY <= 0) {
        Log::error(LOG, this, "factor cannot be less or equal to zero");
        return false;
    }
    // Factors of 1 and 1 only take an added region away. The result is true just when a new region
    // has been put in.
    bool own = factorX == 1 && factorY == 1;
    if (own && !_expanded)
        return false;
    if (_hit)
        _hit->removeFromParent(true);
    _hit = nullptr;
    _expanded = false;
    auto view = displayContainer();
    if (own || !view)
        return false;

    // Measured after the earlier region has gone, so repeated calls don't multiply their factors.
    Rect bounds = view->bounds();
    auto region = std::make_shared<Quad>(bounds.width * factorX, bounds.height * factorY);
    // Half of the growth goes to each side, which keeps the centre. With x 10, width 100 and
    // factor 1.5 the region is 150 wide and runs from -15 to 135, around the same middle of 60.
    region->setPosition(
        {bounds.x - bounds.width * (factorX - 1) / 2, bounds.y - bounds.height * (factorY - 1) / 2});
    region->setAlpha(0);
    view->insert(region, 0);
    _hit = region;
    return _expanded = true;
}

void ZButton::beginView() {
    // Without a container there are no parts, no hit area and no label; the states then differ by
    // filters on the whole view.
    if (auto view = displayContainer()) {
        for (int state = 0; state < STATES; ++state)
            _stateViews[state] = view->find(STATE_NAMES[state]);
        _hit = view->find("hit");
        _label = std::dynamic_pointer_cast<Text>(GUIUtil::getChildByPath(viewNameLabel, view.get()));
        DisplayTreeUtil::makeAllContainersTouchable(*view);
        if (!isGpuFiltersSupported() && view->count() > 0)
            _pictures = std::make_shared<ButtonPictures>(*view);
    }
    viewObject()->setTouchable(true);
    viewObject()->setPressable(true);
    // A text that was never set empties the label, so the words in the drawing don't show.
    if (_label)
        _label->setText(_text.value_or(""));
    updateView();
    keep(viewObject()->on(DisplayObject::TOUCH, [this](const Touch& touch) { onTouch(touch); }));
    keep(viewObject()->on(DisplayObject::REMOVED_FROM_STAGE, [this] { cancelPress(); }));
    // The stage also hears touches beside the button, and those are the ones that end a hover.
    if (Stage* stage = systemManager()->stage())
        keep(stage->on(DisplayObject::TOUCH, [this](const Touch& touch) {
            if (_isOver && _enabled && !viewObject()->hitTest(touch.in(*viewObject()), false))
                endHover();
        }));
}

void ZButton::endView() {
    // The tweens leave the clock first, so that none goes on moving parts of a view that is given
    // up.
    for (auto& tween : std::exchange(_tweens, {}))
        clock().remove(tween.get());
    // Takes the added region out of the drawing. It needs _hit for that, so it must come before
    // _hit is cleared.
    if (_expanded)
        expandTouchRegion();
    for (auto& stateView : _stateViews)
        if (stateView)
            stateView->setFilter(nullptr);
    viewObject()->setFilter(nullptr);
    _stateViews = {};
    _pictures = nullptr;
    _hit = nullptr;
    _label = nullptr;
    _isDown = false;
    _finger.letGo();
}

const std::shared_ptr<DisplayObject>& ZButton::stateView() const {
    return _stateViews[_currentState] ? _stateViews[_currentState] : viewObject();
}

void ZButton::updateView() {
    if (!viewObject())
        return;
    // Filters are cleared on every part and on the whole view, since the one of the last state may
    // sit on either.
    for (int state = 0; state < STATES; ++state)
        if (_stateViews[state]) {
            _stateViews[state]->setVisible(state == _currentState);
            _stateViews[state]->setFilter(nullptr);
        }
    viewObject()->setFilter(nullptr);
    // The pictures stand for the states here, so no filter is set on top.
    if (_pictures)
        return _pictures->show(_currentState);
    // A filter set by the caller wins, also over a part of the drawing. The default comes in only
    // where the state has neither.
    auto filter = _filters[_currentState];
    if (!filter && !_stateViews[_currentState])
        filter = defaultFilter(_currentState);
    stateView()->setFilter(filter);
}

void ZButton::onTouch(const Touch& touch) {
    if (!_enabled || !_finger.follows(touch))
        return;
    switch (touch.phase) {
    case TouchPhase::BEGAN:
        if (!insideHitArea(touch))
            return _finger.letGo();
        _isDown = true;
        if (_soundEnabled && audioManager())
            audioManager()->playSound(_clickSound, _clickSound);
        changeState(STATE_DOWN);
        return;
    case TouchPhase::MOVED:
        if (_isDown && farOutside(touch))
            cancelPress();
        return;
    case TouchPhase::ENDED:
        // _isDown is cleared before anybody is told, so a callback that disables the button finds
        // no press to cancel. A press given up earlier brings no click.
        if (std::exchange(_isDown, false) && !touch.cancelled) {
            dispatch(TRIGGERED);
            runClickCallbacks();
        }
        // If a callback has disabled the button, changeState() ignores this and the disabled look
        // stays.
        changeState(STATE_UP);
        return;
    default:
        return;
    }
}

bool ZButton::insideHitArea(const Touch& touch) const {
    return !_hit || _hit->hitTest(touch.in(*_hit), false) != nullptr;
}

bool ZButton::farOutside(const Touch& touch) const {
    auto& area = _hit ? _hit : viewObject();
    // The bounds are mapped to compare with the touch's global place. An area from x 100 to 200
    // keeps its press from 50 to 250; at 251 it is lost.
    Rect bounds = area->matrixTo(nullptr).map(area->bounds());
    return touch.global.x < bounds.x - MAX_DRAG_DIST || touch.global.x > bounds.right() + MAX_DRAG_DIST ||
           touch.global.y < bounds.y - MAX_DRAG_DIST || touch.global.y > bounds.bottom() + MAX_DRAG_DIST;
}

void ZButton::endHover() {
    if (!std::exchange(_isOver, false))
        return;
    if (Stage* stage = systemManager()->stage())
        stage->setPointer(false);
    // While the finger is down the pressed look stays, and the end of the press brings back up.
    if (!_isDown)
        changeState(STATE_UP);
}

void ZButton::cancelPress() {
    // Runs while _isDown is still set, so it leaves the state alone and the change is made once,
    // below.
    endHover();
    _finger.letGo();
    if (std::exchange(_isDown, false))
        changeState(STATE_UP);
}

// Goes through a copy, so callbacks may add or remove others without upsetting the loop; such
// changes count from the next click.
void ZButton::runClickCallbacks() {
    // They may end the button.
    for (auto& [id, click] : std::map(_clicks))
        click();
}

void ZButton::changeState(int state) {
    if ((!_enabled && state != STATE_DISABLED) || state == _targetState)
        return;
    _targetState = state;
    // A way out that is running is not started again: a new target is just noted, and
    // switchState() picks up the latest. If the target is the current state again, as when a
    // finger lifts before up has been left, the way out turns back into a way in.
    if (_currentState != state && (_tweens.empty() || _appearing))
        move(false, [this] { switchState(); });
    else if (_currentState == state && !_appearing)
        move(true, nullptr);
}

void ZButton::switchState() {
    if (_currentState == _targetState)
        return;
    _currentState = _targetState;
    updateView();
    move(true, nullptr);
}

// Plays the way into the current state, or out of it. Without motions it is done at once.
void ZButton::move(bool appearing, std::function<void()> done) {
    _appearing = appearing;
    // Two motions must not pull at the same property, so the old one stops where it is.
    for (auto& tween : std::exchange(_tweens, {}))
        clock().remove(tween.get());

    auto& motion = _motions[_currentState];
    // Start values are read once, at the state's first move, and kept. Read again later they could
    // be half-played values, and the way out would end in the wrong place.
    bool known = motion.from.size() == motion.properties.size();
    for (size_t index = 0; viewObject() && index < motion.properties.size(); ++index) {
        auto& [path, property, value] = motion.properties[index];
        auto target = path.empty() ? stateView() : GUIUtil::getChildByPath(path, stateView().get());
        // A missing part gets a 0 and still gets a tween, so that the indexes of the three lists
        // match.
        if (!known)
            motion.from.push_back(target ? (target.get()->*property.get)() : 0);
        auto tween = std::make_shared<Tween>(target, appearing ? motion.introTime : motion.outroTime);
        if (target)
            tween->to(property, appearing ? value : motion.from[index]);
        _tweens.push_back(tween);
    }
    if (_tweens.empty()) {
        if (done)
            done();
        return;
    }
    // All tweens of a motion last equally long, so the first one speaks for all. The list is
    // emptied before done(), which may start the next motion and fill it.
    _tweens.front()->onComplete(forView([this, done] {
        _tweens.clear();
        if (done)
            done();
    }));
    // A copy, so that the loop holds even if a tween completes while being added and the list is
    // cleared.
    for (auto& tween : std::vector(_tweens))
        clock().add(tween);
}
