#include "game/tutorial/BubbleText.h"

#include "core/SystemManager.h"
#include "framework/layouts/ResizeManager.h"
#include "hud/dialogs/Curtain.h"
#include "platform/text/Text.h"

static const ResizeManager& bubbleScreen() {
    return *SystemManager::getInstance()->resizeManager();
}

BubbleText::BubbleText(const Pack& pack, const std::string& text) {
    if (text.empty() || !(_view = GUIView::create(pack, "Tutorial.ImageBuble", {.isScale = false})))
        return;
    if (const auto words = std::dynamic_pointer_cast<Text>(_view->getChildByPath("txt")))
        words->setText(text);
    _view->setScale(bubbleScreen().appScale() * 1.5f);
    _view->setTouchable(false);
    SystemManager::getInstance()->dialogsLayer()->insert(_view, BetweenScreensMediator::NUM_LAYER - 1);
}

BubbleText::~BubbleText() {
    if (_view)
        _view->removeFromParent(true);
}

Point BubbleText::size() const {
    return _view ? Point{_view->width(), _view->height()} : Point{};
}

// The place is corrected so that the whole bubble stays on the stage.
void BubbleText::moveTo(Point place) {
    const Point room{static_cast<float>(bubbleScreen().stageWidth()) - size().x,
                     static_cast<float>(bubbleScreen().stageHeight()) - size().y};
    if (_view)
        _view->setPosition(
            {std::max(0.0f, std::min(place.x, room.x)), std::max(0.0f, std::min(place.y, room.y))});
}

void BubbleText::placeAtEdge(const Rect& subject) {
    constexpr float MARGIN = 20;
    const float left = (static_cast<float>(bubbleScreen().stageWidth()) - size().x) / 2;
    const float low = static_cast<float>(bubbleScreen().stageHeight()) - size().y - MARGIN;
    const bool wouldCover =
        subject.y < MARGIN + size().y && subject.right() > left && subject.x < left + size().x;
    moveTo({left, wouldCover && subject.bottom() < low ? low : MARGIN});
}

void BubbleText::placeBeside(const Rect& object, std::string_view stepName) {
    const float width = size().x, height = size().y, centred = object.center().x - width / 2;
    if (object.x >= 2 * width / bubbleScreen().appScale())
        moveTo({object.x - 3 * width, object.y});
    else if (stepName == "highlightForClickHeroPanelSkill1")
        moveTo({object.right(), object.y - 1.1f * height});
    else if (stepName == "highlightCoins")
        moveTo({object.right() - 0.1f * width, object.y + 1.5f * height});
    else if (stepName == "highlightBuyButton")
        moveTo({centred, object.y - 1.2f * height});
    else if (stepName == "text")
        moveTo({centred, object.y + 1.5f * object.height});
    else
        moveTo({object.right() + 0.1f * width, object.y});
}
