/*
 * Holds a checked flag and shows or hides a tick to match it. Clicks and direct calls both go
 * through setChecked(), which redraws before it sends CHANGE, so listeners find the view up to
 * date.
 */
#include "framework/widgets/CheckBox.h"

#include "framework/layouts/GUIUtil.h"

void CheckBox::setChecked(bool checked) {
    if (_checked == checked)
        return;
    _checked = checked;
    updateView();
    dispatch(CHANGE);
}

bool CheckBox::toggle() {
    setChecked(!_checked);
    return _checked;
}

void CheckBox::beginView() {
    _tick = GUIUtil::getChildByPath(viewNameCheck, viewObject().get());
    if (_tick) {
        _home = _tick->parent();
        _place = _tick->position();
    }
    ZButton::beginView();
}

void CheckBox::endView() {
    // updateView() may have moved the tick into the view of a state.
    if (_tick && _tick->parent() != _home) {
        _home->add(_tick);
        _tick->setPosition(_place);
    }
    _tick = nullptr;
    ZButton::endView();
}

void CheckBox::updateView() {
    ZButton::updateView();
    if (!_tick || !viewObject())
        return;
    _tick->setVisible(_checked);
    // The tick takes part in the look of the state, and stays where it was drawn.
    auto* target = stateView() == viewObject() ? _home : dynamic_cast<Container*>(stateView().get());
    if (!_checked || !target || _tick->parent() == target)
        return;
    target->add(_tick);
    // _place counts from _home, so it goes by way of global coordinates to keep the tick where it
    // was drawn.
    _tick->setPosition(target->toLocal(_home->toGlobal(_place)));
}

void CheckBox::runClickCallbacks() {
    toggle();
    ZButton::runClickCallbacks();
}
