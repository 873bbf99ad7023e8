/*
 * Lays a shade and a sheet of paper over the stage and builds titles, sentences and buttons on the
 * paper. The constructor makes the game inactive and the destructor wakes it again. In between,
 * every frame refits the sheet to the window and keeps it on top, while its listeners hold touches
 * and keys back from what lies beneath.
 */
#include "backstage/phone/Sheet.h"

#include "core/SystemManager.h"
#include "framework/texts/LanguageManager.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/machine/Files.h"
#include "platform/motion/Tween.h"
#include "platform/text/Text.h"

namespace backstage {

namespace {

constexpr float SHEET_WIDTH = 1000, SHEET_HEIGHT = 860;
constexpr Color SHADE = 0x241a35, CREAM = 0xfff3d6, BROWN = 0x5b2b1b;
constexpr const char *TITLE_FACE = "Comfortaa Bold Brown", *SENTENCE_FACE = "Andika";

std::shared_ptr<Text> placedText(Rect place, const std::string& words, TextStyle style) {
    auto text = std::make_shared<Text>(place.width, place.height, words, std::move(style));
    text->setPosition({place.x, place.y});
    return text;
}

}

Sheet::Sheet(Stage& stage, const Folder& content, const std::string& drawing, std::function<void()> back)
    : _stage(stage),
      _content(content),
      _root(std::make_shared<Container>()),
      _paper(std::make_shared<Container>()),
      _shade(std::make_shared<Quad>(1, 1, SHADE)) {
    constexpr int BEFORE_THE_GAME = 1000;
    constexpr double SWING_SECONDS = 0.35;
    // The game stops here, but the stage's clock is still used for the swing below, which turns
    // the paper from 0.12 back to 0.
    stage.setActive(false);
    _shade->setAlpha(0.85f);
    _paper->add(picture(drawing));
    _paper->setPivot({SHEET_WIDTH / 2, 0});
    _paper->setRotation(0.12f);
    tween(stage.clock(), _paper, SWING_SECONDS, Ease::OUT_BACK).to(ROTATION, 0);
    _root->add(_shade);
    _root->add(_paper);
    // Fits once by hand, so that the sheet is on the stage and in place before the first frame
    // event.
    fit();

    _listeners.push_back(stage.on(Stage::FRAME, [this] { fit(); }));
    _listeners.push_back(_root->on(DisplayObject::TOUCH, [&stage] { stage.stopTouch(); }));
    _listeners.push_back(stage.on(
        Stage::KEY_DOWN,
        [&stage, back = std::move(back)](const Key& key) {
            // Stopped for every key, not just the back key, so that listeners of lower priority
            // don't get it. `back` comes last, as it may destroy the sheet.
            stage.stopEvent();
            if (key.back)
                back();
        },
        BEFORE_THE_GAME));
}

Sheet::~Sheet() {
    // The listeners go first: a frame event that still reached fit() would put the removed sheet
    // back on the stage.
    _listeners.clear();
    // A stage that has dropped the sheet already is ending, and must not wake the game.
    if (_stage.remove(_root.get()))
        _stage.setActive(true);
}

// The sheet stays over whatever the game shows meanwhile, in a window of any shape.
void Sheet::fit() {
    const float width = _stage.stageWidth(), height = _stage.stageHeight();
    // The tighter side decides. On a stage of 1000 by 860 the scale is min(0.94, 0.8) = 0.8, the
    // paper is 688 high and its top lies at (860 - 688) / 2 = 86.
    const float scale = std::min(0.94f * width / SHEET_WIDTH, 0.8f * height / SHEET_HEIGHT);
    // Adding again lifts the sheet above whatever the game has put on the stage since the last
    // frame. The parent is asked too, since on an empty stage the last index would be -1, which
    // may also stand for "not found".
    if (_stage.indexOf(_root.get()) != _stage.count() - 1 || !_root->parent())
        _stage.add(_root);
    // The shade is a quad of 1 by 1, so its scale is its size.
    _shade->setScaleX(width);
    _shade->setScaleY(height);
    _paper->setScale(scale);
    _paper->setPosition({width / 2, (height - SHEET_HEIGHT * scale) / 2});
}

std::shared_ptr<DisplayObject> Sheet::picture(const std::string& drawing) const {
    const std::string name = "server/backstage/" + drawing + ".png";
    // A drawing that can't be read becomes empty bytes. Without a texture an empty container takes
    // its place, so the sheet and its buttons still work, just without that picture.
    if (auto texture = Texture::fromBytes(_content.read(name).value_or(Bytes()), name))
        return std::make_shared<Image>(std::move(texture));
    return std::make_shared<Container>();
}

std::string Sheet::translate(std::string_view key, const std::string& value) {
    return SystemManager::getInstance()->languageManager()->get(key, {value});
}

void Sheet::addTitle(Rect place, const std::string& words) {
    _paper->add(placedText(place, words, {.font = TITLE_FACE, .size = 60, .color = CREAM}));
}

// The reference stays good only as long as the sheet, whose paper holds the text.
Text& Sheet::addSentence(Rect place, const std::string& words) {
    auto text = placedText(place, words, {.font = SENTENCE_FACE, .size = 42, .color = BROWN});
    _paper->add(text);
    return *text;
}

void Sheet::addButton(const std::string& name, const std::string& drawing, Point middle,
                      const std::string& words, std::function<void()> pressed) {
    constexpr float WIDTH = 360, HEIGHT = 140, SINK = 6;
    auto button = std::make_shared<Container>();
    button->setName(name);
    button->add(picture(drawing));
    button->add(placedText({36, 22, WIDTH - 72, HEIGHT - 56}, words,
                           {.font = TITLE_FACE, .size = 48, .color = CREAM, .wrap = false}));
    button->setPivot({WIDTH / 2, HEIGHT / 2});
    button->setPosition(middle);
    _paper->add(button);
    _listeners.push_back(
        button->on(DisplayObject::TOUCH, [button = button.get(), middle, pressed](const Touch& touch) {
            if (touch.phase == TouchPhase::BEGAN)
                button->setY(middle.y + SINK);
            if (touch.phase != TouchPhase::ENDED)
                return;
            button->setY(middle.y);
            // A press counts only if the finger lifts over the button. The button is moved back
            // before this, because `pressed` may destroy the sheet and the button with it.
            if (!touch.cancelled && button->ownBounds().contains(touch.in(*button)))
                pressed();
        }));
}

}
