/*
 * Shows a single hint box that is built at the first use and then reused with a new text. Touches
 * on the stage keep the pointer's last place, which the show methods read when they are called; a
 * hint on display does not move with the pointer. Each public show method first calls show(),
 * which makes sure that the box exists, and then positions it.
 */
#include "attic/foundations/HintManager.h"

#include "platform/display/Image.h"
#include "platform/display/Stage.h"

namespace {

constexpr float HINT_WIDTH = 100, HINT_HEIGHT = 30;

// The bounds are mapped out of the view's own coordinates, so that they can be compared with the
// global place of the pointer.
Rect onScreen(const DisplayObject& view) {
    return view.matrixTo(nullptr).map(view.bounds());
}

}

void HintManager::initialize(SystemManager& systemManager) {
    BaseManager::initialize(systemManager);
    // Without a stage nothing is listened to and the pointer keeps its initial place.
    if (auto* stage = systemManager.stage())
        _touches = stage->on(DisplayObject::TOUCH, [this](const Touch& touch) { _pointer = touch.global; });
}

void HintManager::dispose() {
    // The listener holds this manager, so it is stopped before the rest is taken down.
    _touches.stop();
    hide();
    BaseManager::dispose();
}

void HintManager::show(const std::string& text) {
    if (!_hint) {
        _hint = std::make_shared<Container>();
        // The box lies above the views and must not take the touches meant for them.
        _hint->setTouchable(false);
        _hint->add(std::make_shared<Quad>(HINT_WIDTH, HINT_HEIGHT, 0x666666));
        _text = std::make_shared<Text>(HINT_WIDTH, HINT_HEIGHT, "", TextStyle{"Dom BoldC BT", 20, 0xFF8822});
        _hint->add(_text);
    }
    _text->setText(text);
    systemManager()->hintLayer()->add(_hint);
}

void HintManager::hide() {
    // The box is null until the first show. It is only taken off its layer and stays ready for the
    // next one.
    if (_hint)
        _hint->removeFromParent();
}

void HintManager::place(Point middle) {
    // Takes the middle of the box and sets its upper left corner. Half the sizes are 50 and 15, so
    // the truncated middle gives whole coordinates.
    _hint->setPosition({std::trunc(middle.x) - HINT_WIDTH / 2, std::trunc(middle.y) - HINT_HEIGHT / 2});
}

// The pointer's place along the edges of a view.
Point HintManager::besideEdge(const Rect& bounds, bool follows) const {
    if (!follows)
        return bounds.center();
    // A pointer beyond the view is drawn to its nearest end. The bounds must not have a negative
    // size, since std::clamp needs ordered limits.
    return {std::clamp(_pointer.x, bounds.x, bounds.right()),
            std::clamp(_pointer.y, bounds.y, bounds.bottom())};
}

void HintManager::showOnMouse(const std::string& text) {
    auto fit = [](float pointer, float size, float extent) {
        // On a stage 800 wide, a pointer at 750 would need 860, so the box starts at 640 and ends
        // 10 before the pointer; a pointer at 100 gives 110.
        return pointer + extent + HINT_OFFSET > size ? pointer - extent - HINT_OFFSET : pointer + HINT_OFFSET;
    };
    show(text);
    auto* stage = systemManager()->stage();
    _hint->setPosition({fit(_pointer.x, stage->stageWidth(), HINT_WIDTH),
                        fit(_pointer.y, stage->stageHeight(), HINT_HEIGHT)});
}

void HintManager::showInside(const DisplayObject& view, const std::string& text) {
    show(text);
    place(onScreen(view).center());
}

void HintManager::showLeftOf(const DisplayObject& view, const std::string& text, bool follows) {
    Rect bounds = onScreen(view);
    show(text);
    place({bounds.x - HINT_OFFSET - HINT_WIDTH / 2, besideEdge(bounds, follows).y});
}

void HintManager::showRightOf(const DisplayObject& view, const std::string& text, bool follows) {
    Rect bounds = onScreen(view);
    show(text);
    place({bounds.right() + HINT_OFFSET + HINT_WIDTH / 2, besideEdge(bounds, follows).y});
}

void HintManager::showUnderOf(const DisplayObject& view, const std::string& text, bool follows) {
    Rect bounds = onScreen(view);
    show(text);
    // For a view whose top is at 200 the middle is 175, so the box spans 160 to 190.
    place({besideEdge(bounds, follows).x, bounds.y - HINT_OFFSET - HINT_HEIGHT / 2});
}

void HintManager::showDownOf(const DisplayObject& view, const std::string& text, bool follows) {
    Rect bounds = onScreen(view);
    show(text);
    place({besideEdge(bounds, follows).x, bounds.bottom() + HINT_OFFSET + HINT_HEIGHT / 2});
}
