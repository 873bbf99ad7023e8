// A button that opens the doors of its colour once that colour was matched beside it often enough.
#pragma once

#include "match3/board/gems/BaseGemModel.h"
#include "match3/board/level/FieldEditorVO.h"

class DoorButton : public BaseGemModel {
public:
    explicit DoorButton(const GemOptions& options = GAME_RULES);

    int doorCurColor() const;
    // The colour whose doors its last activation opens.
    int prevDoorCurColor() const { return _previousColor; }
    int counter() const { return _counter; }
    bool isMultiButton() const { return _type == GemTypes::DOOR_MULTI_BUTTON_TYPE; }

    void updateCount(int color, int direction) override;
    // One hit of its current colour.
    void damage();
    void activate();

protected:
    void modifyInternalAfter(const GemRecord& record) override;

private:
    std::vector<ColorCount> _colors;
    int _index = 0;
    int _counter = 0;
    int _previousColor = -1;
};
