/*
 * Shows a window onto a long list of coloured rows. setLines and layOut break the lines into rows
 * by the current number of columns, and scrollTo copies the rows in sight into a fixed set of text
 * fields, so the number of fields depends on the height and not on the log. Both note beforehand
 * whether the last row was in sight, because breaking the lines changes where the end is.
 */
#include "developer/widgets/LogView.h"

#include "developer/widgets/LabelButton.h"
#include "platform/basics/Utf8.h"
#include "platform/display/Image.h"

LogView::LogView()
    : _paper(std::make_shared<Quad>(1, 1)),
      _track(std::make_shared<Quad>(1, 1, 0x222222)),
      _thumb(std::make_shared<Quad>(1, 1, 0x666666)) {
    setName("LogView");
    // Invisible, but it catches the drags over the rows, whose texts don't take touches.
    _paper->setAlpha(0);
    _track->setName("scrollbar");
    _thumb->setTouchable(false);
    add(_paper);
    add(_track);
    add(_thumb);
    _paperTouches = _paper->on(TOUCH, [this](const Touch& touch) {
        // The rows follow the finger: moving up by 30 with rows 15 high scrolls two rows on.
        if (touch.phase == TouchPhase::MOVED)
            scrollTo(_topRow - (touch.global.y - touch.previous.y) / _rowHeight);
    });
    _trackTouches = _track->on(TOUCH, [this](const Touch& touch) {
        // Puts the middle of the thumb under the finger: on a track of 200 with a thumb of 40, a
        // touch at 100 gives 80 / 160, half of the way.
        if (touch.phase == TouchPhase::BEGAN || touch.phase == TouchPhase::MOVED)
            scrollTo(lastTopRow() * (touch.in(*this).y - _thumb->height() / 2) /
                     (_track->height() - _thumb->height()));
    });
}

void LogView::layOut(float width, float height, float fontSize, float scrollBarWidth) {
    constexpr float LETTER_WIDTH = 0.61F, ROW_HEIGHT = 1.25F; // of the monospaced face at the size 1
    const bool wasAtEnd = _topRow >= lastTopRow();
    const float textWidth = width - scrollBarWidth;
    _rowHeight = fontSize * ROW_HEIGHT;
    // At least one column, or breakLines would take nothing off a line and not come to an end.
    _columns = static_cast<size_t>(std::max(1.0F, textWidth / (fontSize * LETTER_WIDTH)));
    _paper->resize(textWidth, height);
    _track->resize(scrollBarWidth, height);
    _thumb->resize(scrollBarWidth, height / 5);
    _track->setX(textWidth);
    _thumb->setX(textWidth);

    for (const auto& text : std::exchange(_rowTexts, {}))
        text->removeFromParent(true);
    const TextStyle style{.font = ButtonLook::MONOSPACE,
                          .size = fontSize,
                          .alignX = AlignX::LEFT,
                          .wrap = false,
                          .shrink = false};
    // Makes a field for each row that fits whole; a remainder at the bottom stays empty.
    for (float y = 0; y + _rowHeight <= height; y += _rowHeight) {
        const auto& text = _rowTexts.emplace_back(std::make_shared<Text>(textWidth, _rowHeight, "", style));
        text->setY(y);
        text->setTouchable(false);
        add(text);
    }
    breakLines();
    scrollTo(wasAtEnd ? lastTopRow() : _topRow);
}

void LogView::setLines(std::vector<ScreenLog::Line> lines) {
    const bool follows = autoScroll && _topRow >= lastTopRow();
    _lines = std::move(lines);
    breakLines();
    scrollTo(follows ? lastTopRow() : _topRow);
}

// A row ends with a line break, or else behind the last blank that fits into it.
void LogView::breakLines() {
    _rows.clear();
    for (const auto& [color, text] : _lines) {
        std::u32string letters = fromUtf8(text);
        std::ranges::replace(letters, U'\t', U' ');
        for (std::u32string_view rest = letters; !rest.empty();) {
            std::u32string_view row = rest.substr(0, _columns);
            size_t end = row.find(U'\n');
            // A blank is looked for if text remains beyond this row. With 10 columns, "hello brave
            // world" gives "hello", "brave" and "world"; a word longer than the row is cut at its
            // edge.
            if (end == row.npos && row.size() < rest.size())
                end = row.rfind(U' ');
            _rows.push_back({color, toUtf8(row.substr(0, end))});
            // The line break or blank that ended the row is dropped; after a cut within a word
            // there is none to drop.
            rest.remove_prefix(end == row.npos ? row.size() : end + 1);
        }
    }
}

float LogView::lastTopRow() const {
    // With 50 rows and 20 fields it is 30. The minimum keeps the unsigned subtraction from
    // wrapping when all the rows fit.
    return static_cast<float>(_rows.size() - std::min(_rows.size(), _rowTexts.size()));
}

void LogView::scrollTo(float row) {
    // Keeps the fraction, so that slow drags of less than a row add up.
    _topRow = std::clamp(row, 0.0F, lastTopRow());
    // The divisor is at least 1, because lastTopRow is 0 when everything fits.
    _thumb->setY(_topRow / std::max(1.0F, lastTopRow()) * (_track->height() - _thumb->height()));
    auto index = static_cast<size_t>(_topRow);
    for (const auto& text : _rowTexts) {
        // Fields beyond the last row are emptied, or they would keep their earlier text.
        const ScreenLog::Line shown = index < _rows.size() ? _rows[index++] : ScreenLog::Line{};
        text->setText(shown.text);
        text->setColor(shown.color);
    }
}

std::string LogView::shownText() const {
    std::string shown;
    for (const auto& text : _rowTexts)
        shown += text->text() + "\n";
    return shown;
}
