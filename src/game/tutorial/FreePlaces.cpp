/*
 * Lays a grid of squares over the stage and looks for the place where a sheet hides the least
 * worth. `see` walks a display tree and passes what is visible to `mark`, which writes a worth
 * into squares; `placeFor` then lets `hiddenBy` add up the squares under each place it tries. A
 * later mark replaces an earlier one even if it is worth less, so what matters most has to be
 * marked last.
 */
#include "game/tutorial/FreePlaces.h"

#include "core/SystemManager.h"
#include "framework/layouts/ResizeManager.h"
#include "platform/display/Container.h"
#include "platform/text/Text.h"

static Point stageSize() {
    const ResizeManager& screen = *SystemManager::getInstance()->resizeManager();
    return {static_cast<float>(screen.stageWidth()), static_cast<float>(screen.stageHeight())};
}

// The columns and rows are computed from `_square`, so it must stay declared before them. A stage
// of 1200 by 600 gets squares of 10, in 120 columns and 60 rows.
FreePlaces::FreePlaces()
    : _square(std::max(1.0f, std::min(stageSize().x, stageSize().y) / SQUARES)),
      _columns(static_cast<int>(stageSize().x / _square)),
      _rows(static_cast<int>(stageSize().y / _square)),
      _worths(_columns * _rows, NOTHING) {}

void FreePlaces::see(const DisplayObject& part) {
    constexpr float GROUND = 0.25f; // of the stage; a picture that is larger lies behind others
    if (!part.visible() || part.alpha() == 0)
        return;
    if (const auto* parts = dynamic_cast<const Container*>(&part)) {
        for (const auto& inner : parts->children())
            see(*inner);
        return;
    }
    const auto* words = dynamic_cast<const Text*>(&part);
    const Rect area = part.matrixTo(SystemManager::getInstance()->dialogsLayer())
                          .map(words ? words->textBounds() : part.ownBounds());
    if (area.width * area.height < GROUND * stageSize().x * stageSize().y)
        mark(area, words ? WORDS : PICTURE);
}

void FreePlaces::mark(const Rect& area, Worth worth) {
    if (area.empty())
        return;
    const auto [left, top, right, bottom] = squaresUnder(area);
    for (int row = std::max(0, top); row <= std::min(bottom, _rows - 1); ++row)
        for (int column = std::max(0, left); column <= std::min(right, _columns - 1); ++column)
            _worths[row * _columns + column] = worth;
}

FreePlaces::Squares FreePlaces::squaresUnder(const Rect& area) const {
    // Rounds down, so that -5 falls into square -1, off the stage, and not into 0 as with a bare
    // cast. The last square counts as covered: with squares of 10, an area from 20 to 40 takes 2,
    // 3 and 4.
    const auto square = [this](float place) { return static_cast<int>(std::floor(place / _square)); };
    return {square(area.x), square(area.y), square(area.right()), square(area.bottom())};
}

float FreePlaces::hiddenBy(const Rect& sheet) const {
    int hidden = 0;
    const auto [left, top, right, bottom] = squaresUnder(sheet);
    for (int row = top; row <= bottom; ++row)
        for (int column = left; column <= right; ++column) {
            const bool isOnStage = row >= 0 && column >= 0 && row < _rows && column < _columns;
            hidden += isOnStage ? _worths[row * _columns + column] : SUBJECT;
        }
    return static_cast<float>(hidden);
}

// Among places that are equally good, the words stand by what they are about.
Point FreePlaces::placeFor(Point size, Point neighbor) const {
    constexpr float WAY = 0.5f; // what a square of the distance counts
    Point best;
    float least = std::numeric_limits<float>::max();
    // The first row and column are tried even if the sheet doesn't fit, so a sheet larger than the
    // stage still gets a place.
    for (float y = _square; y == _square || y + size.y < stageSize().y; y += _square)
        for (float x = _square; x == _square || x + size.x < stageSize().x; x += _square) {
            const Rect sheet{x, y, size.x, size.y},
                withRim{x - _square / 2, y - _square / 2, size.x + _square, size.y + _square};
            const float cost = hiddenBy(withRim) + WAY * (sheet.center() - neighbor).length() / _square;
            if (cost < least) {
                least = cost;
                best = {x, y};
            }
        }
    return best;
}
