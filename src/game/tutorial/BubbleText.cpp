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
    if (const auto words = std::dynamic_pointer_cast<Text>(_view->getChildByPath("txt"))) {
        words->setText(text);
        fitTo(*words);
    }
    _view->setScale(bubbleScreen().appScale() * 1.5f);
    _view->setTouchable(false);
    SystemManager::getInstance()->dialogsLayer()->insert(_view, BetweenScreensMediator::NUM_LAYER - 1);
}

// The sheet is as large as its words need it.
void BubbleText::fitTo(Text& words) {
    constexpr float SLACK = 4; // keeps the lines as they are
    const auto sheet = _view->getChildByPath("bubble_bg");
    const Rect lines = words.textBounds();
    if (!sheet || lines.empty())
        return;
    const Point border{sheet->width() - words.boxWidth(), sheet->height() - words.boxHeight()};
    words.resize(lines.width + SLACK, lines.height + SLACK);
    sheet->setWidth(words.boxWidth() + border.x);
    sheet->setHeight(words.boxHeight() + border.y);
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

void BubbleText::placeWhereFree(const Rect& subject, const Rect& board, const std::vector<Rect>& others) {
    constexpr float MARGIN = 12, WORST = 100; // the subject counts for more than all else
    const float right = static_cast<float>(bubbleScreen().stageWidth()) - size().x - MARGIN;
    const float low = static_cast<float>(bubbleScreen().stageHeight()) - size().y - MARGIN;
    const auto hidden = [&](Point place) {
        const auto shared = [bubble = Rect{place.x, place.y, size().x, size().y}](const Rect& other) {
            const Rect both = bubble.intersected(other);
            return both.width * both.height;
        };
        float area = WORST * shared(subject) + shared(board);
        for (const Rect& other : others)
            area += shared(other);
        return area;
    };
    std::vector<Point> places;
    for (const float y : {board.y - size().y - MARGIN, low, MARGIN})
        for (const float x : {(right + MARGIN) / 2, right, MARGIN})
            places.push_back({x, std::clamp(y, MARGIN, std::max(MARGIN, low))});
    moveTo(*std::ranges::min_element(places, {}, hidden));
}

void BubbleText::placeBeside(const Rect& object, std::string_view stepName) {
    const float width = size().x, height = size().y, centred = object.center().x - width / 2;
    if (object.x >= 2 * width / bubbleScreen().appScale())
        moveTo({object.x - 3 * width, object.y});
    else if (stepName == "highlightForClickHeroPanelSkill1")
        moveTo({object.right(), object.y - 1.1f * height});
    else if (stepName == "highlightCoins")
        moveTo({object.right() - 0.1f * width, object.y + 2.3f * height});
    else if (stepName == "highlightBuyButton")
        moveTo({centred, object.bottom() + 0.1f * height});
    else if (stepName == "text")
        moveTo({centred, object.y + 1.5f * object.height});
    else
        moveTo({object.right() + 0.1f * width, object.y});
}
