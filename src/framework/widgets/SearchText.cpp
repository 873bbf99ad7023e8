/*
 * Lets a drawn text double as an input field. A tap hides the text and shows a focused TextInput
 * laid over it; when the input loses focus, its content goes back into the text and the two swap
 * again. _searchingText carries the query between them, and handleSearch() receives it with each
 * change event and from clean().
 */
#include "framework/widgets/SearchText.h"

#include "platform/basics/Utf8.h"

namespace {

constexpr int LONGEST = 200;
constexpr float SMALLER = 2; // than the drawn text

bool isRussian(char32_t letter) {
    // Ё and ё lie outside the unbroken Unicode run from А to я, so a range test alone would miss
    // them.
    return (letter >= U'А' && letter <= U'я') || letter == U'Ё' || letter == U'ё';
}

}

void SearchText::beginView() {
    _text = std::dynamic_pointer_cast<Text>(viewObject());
    if (!_text || !_text->parent()) {
        Log::warn(LOG, this, "a search field needs a text of the drawing");
        return;
    }
    // The drawing's own words become the placeholder, which stopWriting() puts back when the query
    // is empty.
    _placeholder = _text->text();
    _text->setTouchable(true);

    TextStyle style = _text->style();
    style.size -= SMALLER;
    _input = std::make_shared<TextInput>(_text->boxWidth(), _text->boxHeight(), style, LONGEST);
    align();
    _input->setVisible(false);
    _text->parent()->add(_input);
    keep(_input->on(TextInput::CHANGED, [this] {
        _searchingText = _input->text();
        handleSearch(_searchingText);
    }));
    keep(_input->on(TextInput::FOCUS_OUT, [this] { stopWriting(); }));
    _text->setPressable(true);
    keep(_text->on(DisplayObject::TOUCH, [this](const Touch& touch) {
        if (touch.phase == TouchPhase::ENDED && !touch.cancelled)
            write();
    }));
}

void SearchText::endView() {
    removeTextField();
    _text = nullptr;
    _searchingText.clear();
}

void SearchText::align() {
    if (_input)
        _input->setMatrix(_text->matrix());
}

void SearchText::write() {
    if (!_input)
        return;
    align();
    _text->setVisible(false);
    _input->setVisible(true);
    _input->setText(_searchingText);
    _input->focus();
}

void SearchText::stopWriting() {
    if (!_input)
        return;
    Log::log(LOG, this, "onTextFocusOut_handler");
    _searchingText = _input->text();
    _text->setText(_searchingText.empty() ? _placeholder : _searchingText);
    _input->setVisible(false);
    _text->setVisible(true);
}

void SearchText::clean() {
    if (_input)
        _input->setText("");
    // This copies the emptied input into _searchingText, so it has to come before handleSearch().
    stopWriting();
    handleSearch(_searchingText);
}

void SearchText::removeTextField() {
    // The member is null before the removal starts, so a focus-out raised by it makes
    // stopWriting() return at once. A second call does nothing.
    if (auto input = std::exchange(_input, nullptr))
        input->removeFromParent(true);
}

bool SearchText::skipRu(std::string_view text) {
    std::u32string letters = fromUtf8(text);
    // Empty text has no Russian letter either, so it gives false.
    if (languageManager()->currentLanguageCode() == "ru" || std::ranges::none_of(letters, isRussian))
        return false;
    if (_input)
        _input->setText("");
    return true;
}
