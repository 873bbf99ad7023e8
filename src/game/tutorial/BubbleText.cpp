/*
 * Builds a speech bubble from a layout, fits its sheet to the words and keeps it in the layer of
 * dialogs for as long as the object lives. The view stays null for an empty text or when the
 * layout gives none, so the destructor, `area` and `place` check it first.
 */
#include "game/tutorial/BubbleText.h"

#include "core/SystemManager.h"
#include "core/config/Device.h"
#include "framework/layouts/ResizeManager.h"
#include "hud/dialogs/Curtain.h"
#include "platform/text/Text.h"

BubbleText::BubbleText(const Pack& pack, const std::string& text) {
    if (text.empty() || !(_view = GUIView::create(pack, "Tutorial.ImageBuble", {.isScale = false})))
        return;
    if (const auto words = std::dynamic_pointer_cast<Text>(_view->getChildByPath("txt"))) {
        words->setText(text);
        fitTo(*words);
    }
    _view->setScale(SystemManager::getInstance()->resizeManager()->appScale() * 1.5f);
    _view->setTouchable(false);
    SystemManager::getInstance()->dialogsLayer()->insert(_view, BetweenScreensMediator::NUM_LAYER - 1);
}

// The sheet is as large as its words need it. Its rim grows with it.
void BubbleText::fitTo(Text& words) {
    constexpr float SLACK = 4; // keeps the lines as they are
    const float margin = 18 * Device::qualityCoeff();
    const auto sheet = _view->getChildByPath("bubble_bg");
    const Rect lines = words.textBounds();
    if (!sheet || lines.empty())
        return;
    // Both compare the sheet and the words with their old box, so they are taken before the
    // resizing. For a sheet 240 wide, a box of 200 by 50 and a text 80 high with a margin of 20,
    // the rim is 40 and the growth 2.
    const float rim = sheet->width() - words.boxWidth(), growth = (lines.height + margin) / words.boxHeight();
    words.setY(words.y() * growth);
    words.resize(lines.width + SLACK, lines.height + margin);
    sheet->setWidth(words.boxWidth() + rim);
    sheet->setHeight(sheet->height() * growth);
}

BubbleText::~BubbleText() {
    if (_view)
        _view->removeFromParent(true);
}

Rect BubbleText::area() const {
    return _view ? _view->bounds(_view->parent()) : Rect{};
}

void BubbleText::place(const FreePlaces& places, const Rect& subject) {
    if (_view)
        _view->setPosition(places.placeFor({_view->width(), _view->height()}, subject.center()));
}
