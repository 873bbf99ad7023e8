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
    if (_tick)
        _place = _tick->position();
    ZButton::beginView();
}

void CheckBox::endView() {
    if (auto view = displayContainer(); view && _tick && _tick->parent() != view.get()) {
        view->add(_tick);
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
    auto target = std::dynamic_pointer_cast<Container>(stateView());
    if (!_checked || !target || _tick->parent() == target.get())
        return;
    target->add(_tick);
    _tick->setPosition(target->toLocal(viewObject()->toGlobal(_place)));
}

void CheckBox::runClickCallbacks() {
    toggle();
    ZButton::runClickCallbacks();
}
