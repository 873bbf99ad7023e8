// A line of text that the player writes.
#pragma once

#include "platform/display/Image.h"
#include "platform/text/Text.h"

struct Key;

class TextInput : public Container {
public:
    static constexpr Event<> CHANGED{"change"}; // by the player, not by `setText`
    static constexpr Event<> ENTERED{"enter"};  // the player is done; the field keeps the keyboard
    static constexpr Event<> FOCUS_OUT{"focusOut"};

    TextInput(float width, float height, TextStyle style, int limit = 200);
    ~TextInput() override;

    std::string text() const;
    void setText(std::string_view text); // the caret goes behind it
    int caret() const { return _caret; }
    void setCaret(int character);
    void selectAll();

    // A touch gives it the keyboard, and a touch anywhere else or the back key takes it away.
    bool focused() const { return _focused; }
    void focus();
    void unfocus();

    void resize(float width, float height);
    const TextStyle& style() const { return _words->style(); }
    void setStyle(TextStyle style);

    std::shared_ptr<DisplayObject> hitTest(Point local, bool forTouch = true) override;
    Rect ownBounds() const override { return {0, 0, _width, _height}; }
    void dispose() override;

protected:
    void tellStage(Event<> event) override;

private:
    bool press(const Key& key);
    void write(int first, int end, std::u32string_view by);
    bool replace(int first, int end, std::u32string_view by);
    void refresh();
    void blink();

    float _width, _height;
    int _limit, _caret = 0;
    bool _focused = false, _allSelected = false;
    std::u32string _characters;
    std::shared_ptr<Quad> _selection, _line; // behind the words, and the caret
    std::shared_ptr<Text> _words;
    Listener _touches, _keys, _otherTouches;
    Alive _blinking;
};
