/*
 * Keeps the latest log lines at all times and draws them only on demand. Each key goes through
 * typed(), which switches the view when the end of what was typed equals the keys. While the view
 * is there, a frame listener refreshes its text from the same lines that write() adds to.
 */
#include "app/DebugConsole.h"

#include "core/StringUtil.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/text/Text.h"

// It hears keys last, so digits that are written into a field don't open it.
DebugConsole::DebugConsole(Stage& stage, std::string keys)
    : _stage(stage),
      _keys(std::move(keys)),
      _keyListener(stage.on(
          Stage::KEY_DOWN, [this](const Key& key) { typed(key.typed); }, -1)) {}

void DebugConsole::typed(const std::string& letters) {
    _typed += letters;
    // Keeps just as many letters as the keys have: with "123" as the keys, "412" and then "3"
    // leaves "123", which matches. The minimum stops the unsigned subtraction from wrapping while
    // less has been typed.
    _typed.erase(0, _typed.size() - std::min(_typed.size(), _keys.size()));
    if (_keys.empty() || _typed != _keys)
        return;
    // Without this, keys such as "111" would switch again at a fourth 1.
    _typed.clear();
    setVisible(!_view);
}

void DebugConsole::write(int, const std::string& line) {
    constexpr size_t MOST_LINES = 30, LONGEST_LINE = 160;
    // A UTF-8 character has at most four bytes, so the first cut leaves enough for 160 characters
    // and spares the second a huge line.
    _lines.push_back(
        StringUtil::limitStringLength(std::string_view(line).substr(0, 4 * LONGEST_LINE), LONGEST_LINE));
    if (_lines.size() > MOST_LINES)
        _lines.pop_front();
}

void DebugConsole::setVisible(bool visible) {
    // The old view always goes first, so showing it twice leaves one view, built for the present
    // size of the stage. The destructor comes this way too, which ends the listener that holds
    // `this`.
    _frameListener.stop();
    if (const auto old = std::exchange(_view, nullptr))
        old->removeFromParent(true);
    if (!visible)
        return;
    const float width = _stage.stageWidth(), height = _stage.stageHeight();
    const auto ground = std::make_shared<Quad>(width, height, 0x000000);
    ground->setAlpha(0.8f);
    const auto words = std::make_shared<Text>(width, height, text(),
                                              TextStyle{.font = "Andika",
                                                        .size = 16,
                                                        .color = 0xffffff,
                                                        .alignX = AlignX::LEFT,
                                                        .alignY = AlignY::BOTTOM});
    _view = std::make_shared<Container>();
    _view->setName("console");
    _view->add(ground);
    _view->add(words);
    _stage.add(_view);
    _frameListener = _stage.on(Stage::FRAME, [this, words] { words->setText(text()); });
}

std::string DebugConsole::text() const {
    std::string all;
    for (const std::string& line : _lines)
        all.append(all.empty() ? "" : "\n").append(line);
    return all;
}
