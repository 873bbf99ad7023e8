/*
 * Lets the player edit one line of text, kept as single characters in `_characters` and shown by a
 * Text. While the field has the keyboard, press() turns keys into edits or moves of the caret.
 * Edits pass through replace(), which keeps the limit, then setCaret() and refresh(), which places
 * words, caret and selection anew. All fields share `writer`, so that one at most has the
 * keyboard; focus() and unfocus() keep it in step with the listeners and SDL's text input.
 */
#include "platform/text/TextInput.h"

#include "platform/basics/Utf8.h"
#include "platform/display/Stage.h"

#include <SDL.h>
#include <algorithm>

namespace {

constexpr double BLINK = 0.5;
constexpr float CARET_WIDTH = 3;
constexpr Color SELECTION = 0x8fb8ff;

// The one that has the keyboard.
TextInput* writer = nullptr;

std::string clipboardText() {
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

}

// The words get a width of 0, which means no box to align in: refresh() moves the whole line
// instead. The children are added from back to front.
TextInput::TextInput(float width, float height, TextStyle style, int limit)
    : _width(width),
      _height(height),
      _limit(limit),
      _selection(std::make_shared<Quad>(1, 1, SELECTION)),
      _line(std::make_shared<Quad>(CARET_WIDTH, 1)),
      _words(std::make_shared<Text>(0, height, "", style)) {
    add(_selection);
    add(_words);
    add(_line);
    _line->setVisible(false);
    setStyle(std::move(style));
    _touches = on(TOUCH, [this](const Touch& touch) {
        if (touch.phase != TouchPhase::ENDED || touch.cancelled)
            return;
        focus();
        setCaret(_words->characterAt(touch.in(*_words)));
    });
}

TextInput::~TextInput() {
    dispose();
}

void TextInput::dispose() {
    unfocus();
    Container::dispose();
}

std::string TextInput::text() const {
    return toUtf8(_characters);
}

void TextInput::setText(std::string_view text) {
    replace(0, static_cast<int>(_characters.size()), fromUtf8(text));
}

// What the player does.
void TextInput::write(int first, int end, std::u32string_view by) {
    if (replace(first, end, by))
        dispatch(CHANGED);
}

// True when that changed anything.
bool TextInput::replace(int first, int end, std::u32string_view by) {
    int size = static_cast<int>(_characters.size());
    // Callers may pass places outside the text: backspace at the very start asks for -1 to 0,
    // which becomes an empty range and changes nothing.
    first = std::clamp(first, 0, size);
    end = std::clamp(end, first, size);
    std::u32string fitting;
    // Control characters, such as line breaks in pasted text, are left out and use up no room.
    // What is replaced makes room: with a limit of 200 and 198 characters, 2 more fit, or 5 if 3
    // are replaced.
    for (char32_t character : by)
        if (character >= ' ' && size - (end - first) + static_cast<int>(fitting.size()) < _limit)
            fitting += character;
    bool changes = _characters.compare(first, end - first, fitting) != 0;
    _characters.replace(first, end - first, fitting);
    setCaret(first + static_cast<int>(fitting.size()));
    return changes;
}

void TextInput::setCaret(int character) {
    _caret = std::clamp(character, 0, static_cast<int>(_characters.size()));
    _allSelected = false;
    refresh();
}

void TextInput::selectAll() {
    _caret = static_cast<int>(_characters.size());
    _allSelected = _caret > 0;
    refresh();
}

void TextInput::resize(float width, float height) {
    _width = width;
    _height = height;
    _words->resize(0, height);
    refresh();
}

void TextInput::setStyle(TextStyle style) {
    style.wrap = style.shrink = false;
    _line->setColor(style.color);
    _words->setStyle(std::move(style));
    refresh();
}

std::shared_ptr<DisplayObject> TextInput::hitTest(Point local, bool forTouch) {
    bool open = !forTouch || (visible() && touchable());
    return open && ownBounds().contains(local) ? shared_from_this() : nullptr;
}

void TextInput::tellStage(Event<> event) {
    if (event.name == REMOVED_FROM_STAGE.name)
        unfocus();
    Container::tellStage(event);
}

void TextInput::focus() {
    Stage* stage = this->stage();
    if (_focused || !stage)
        return;
    // The other field goes first, because its unfocus() clears `writer` and stops SDL's text
    // input, which would undo what follows here.
    if (writer)
        writer->unfocus();
    writer = this;
    _focused = true;
    constexpr int BEFORE_OTHERS = 1000;
    _keys = stage->on(
        Stage::KEY_DOWN,
        [this, stage](const Key& key) {
            if (press(key))
                stage->stopEvent();
        },
        BEFORE_OTHERS);
    _otherTouches = stage->on(TOUCH, [this](const Touch& touch) {
        if (touch.phase == TouchPhase::BEGAN && !touch.on(*this))
            unfocus();
    });
    SDL_StartTextInput();
    refresh();
}

void TextInput::unfocus() {
    if (!_focused)
        return;
    // Cleared before refresh(), which would otherwise start the caret blinking again. FOCUS_OUT
    // comes last, when listeners find the field settled.
    _focused = _allSelected = false;
    writer = nullptr;
    _keys.stop();
    _otherTouches.stop();
    SDL_StopTextInput();
    refresh();
    dispatch(FOCUS_OUT);
}

// True when the key was meant for this field.
bool TextInput::press(const Key& key) {
    int end = static_cast<int>(_characters.size());
    // Pasting is treated like typing. With an empty clipboard the key falls through to the last
    // branch, which leaves it to other listeners.
    const std::string typed = key.control && key.code == SDLK_v ? clipboardText() : key.typed;
    if (!typed.empty()) {
        write(_allSelected ? 0 : _caret, _allSelected ? end : _caret, fromUtf8(typed));
    } else if (key.back) {
        unfocus();
    } else if (key.control && key.code == SDLK_a) {
        selectAll();
    } else if (key.code == SDLK_BACKSPACE || key.code == SDLK_DELETE) {
        int first = key.code == SDLK_BACKSPACE ? _caret - 1 : _caret;
        write(_allSelected ? 0 : first, _allSelected ? end : first + 1, {});
    } else if (key.code == SDLK_LEFT || key.code == SDLK_RIGHT) {
        setCaret(_caret + (key.code == SDLK_LEFT ? -1 : 1));
    } else if (key.code == SDLK_HOME || key.code == SDLK_END) {
        setCaret(key.code == SDLK_HOME ? 0 : end);
    } else if (key.code == SDLK_RETURN || key.code == SDLK_KP_ENTER) {
        dispatch(ENTERED);
    } else {
        // Letters come once more as typed text; nothing else may hear of them meanwhile.
        return key.code >= SDLK_SPACE && key.code < SDLK_DELETE && !key.control;
    }
    return true;
}

void TextInput::refresh() {
    _words->setText(text());
    int end = static_cast<int>(_characters.size());
    Rect caret = _words->caret(_caret);
    // Spaces at the end take room, too; where the letters run to the left, the end is not on the right.
    float full = std::max({_words->textBounds().width, _words->caret(end).x, caret.x});
    // Room for the caret is kept at the right end. With a width of 203 and a full length of 300,
    // `free` is -100; a caret at 250 then allows x from -100 to -50, so a line at 0 moves to -50
    // and one at -80 stays. As `full` is at least `caret.x`, the lower bound does not pass the
    // upper one, which std::clamp demands.
    float free = _width - CARET_WIDTH - full;
    // A line that is too long moves as little as the caret needs to be seen.
    float x = free >= 0 ? free * static_cast<float>(style().alignX) / 2
                        : std::clamp(_words->x(), std::max(free, -caret.x),
                                     std::min(0.0f, _width - CARET_WIDTH - caret.x));
    _words->setX(x);
    setClip(Rect(0, 0, _width, _height));

    _line->setPosition({x + caret.x, caret.y});
    _line->resize(CARET_WIDTH, caret.height);
    _selection->setVisible(_allSelected);
    _selection->setPosition({x, caret.y});
    _selection->resize(full, caret.height);
    // Hidden first because blink() flips it: so the caret is seen at once after each edit or move.
    _line->setVisible(false);
    _blinking.reset();
    if (_focused)
        blink();
}

void TextInput::blink() {
    _line->setVisible(!_line->visible());
    // The stage is there because refresh() blinks only while focused: focus() demands a stage, and
    // tellStage() ends the focus when the field leaves it.
    stage()->clock().call(BLINK, _blinking.guard([this] { blink(); }));
}
