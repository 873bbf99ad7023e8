/*
 * Counts matches of its current colour down and opens the doors of that colour at zero. A multi
 * button then moves on to its next colour and starts over, while a plain one becomes an element to
 * collect.
 */
#include "match3/board/gems/DoorButton.h"

#include "match3/board/BoardEvents.h"

DoorButton::DoorButton(const GemOptions& options) : BaseGemModel(options) {
    indestructible = true;
}

void DoorButton::modifyInternalAfter(const GemRecord& record) {
    if (!record.details)
        return;
    for (const ColorCount& entry : record.details->doorButtonConfig) {
        if (entry.count <= 0)
            continue;
        // A colour that comes again keeps its last count.
        for (ColorCount& earlier : _colors)
            if (earlier.color == entry.color)
                earlier.count = entry.count;
        _colors.push_back(entry);
    }
    if (_colors.empty())
        return;
    _previousColor = _colors.front().color;
    _counter = _colors.front().count;
}

int DoorButton::doorCurColor() const {
    return _colors.empty() ? 0 : _colors[_index].color;
}

void DoorButton::updateCount(int color, int) {
    if (color == doorCurColor() && _counter > 0) {
        --_counter;
        dispatch(GemEvent::COUNT_CHANGE);
    }
    if (_counter == 0)
        activate();
}

void DoorButton::damage() {
    // Passes its own colour, so the hit counts whatever caused it.
    if (!activated)
        updateCount(doorCurColor(), DirectionType::NO);
}

void DoorButton::activate() {
    // A button that no level gave a colour opens nothing.
    if (_colors.empty())
        return;
    ++_changes;
    activated = true;
    // Sent before the index moves, so listeners get the colour that was just completed.
    dispatch(BaseGameFieldEvent::OPEN_DOORS, {doorCurColor(), isMultiButton()});
    if (isMultiButton()) {
        _previousColor = doorCurColor();
        // Goes round without end: of three colours, index 2 is followed by 0.
        _index = (_index + 1) % static_cast<int>(_colors.size());
        _counter = _colors[_index].count;
        dispatch(GemEvent::DOOR_COLOR_CHANGE);
    } else {
        _counter = 0;
        // Its work is done, so it may now leave the board.
        indestructible = false;
        isElementReadyFroCollectAny = true;
    }
}
