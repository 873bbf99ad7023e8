#include "game/tutorial/BubbleText.h"

#include "core/SystemManager.h"
#include "framework/layouts/ResizeManager.h"
#include "hud/Curtain.h"
#include "platform/text/Text.h"

BubbleText::BubbleText(const Pack& pack, const std::string& text, const Rect& area, float x) {
    constexpr float HEIGHT = 200, TAIL_X = 104, SCALE = 1.5f; // as it is drawn
    const ResizeManager& screen = *SystemManager::getInstance()->resizeManager();
    const float scale = screen.appScale() * SCALE;
    const bool isBelow = area.y < HEIGHT * scale;
    _view = GUIView::create(pack, isBelow ? "Tutorial.ImageBubleBelow" : "Tutorial.ImageBuble",
                            {.isScale = false});
    if (!_view)
        return;
    if (const auto words = std::dynamic_pointer_cast<Text>(_view->getChildByPath("txt")))
        words->setText(text);
    _view->setScale(scale);
    _view->setTouchable(false);
    const float room = static_cast<float>(screen.stageWidth()) - _view->width();
    _view->setPosition({std::clamp(x - TAIL_X * scale, 0.0f, std::max(0.0f, room)),
                        isBelow ? area.bottom() : area.y - HEIGHT * scale});
    SystemManager::getInstance()->dialogsLayer()->insert(_view, BetweenScreensMediator::NUM_LAYER - 1);
}

BubbleText::~BubbleText() {
    if (_view)
        _view->removeFromParent(true);
}
