// What boosters and skills share: they hear every touch of the screen, and know the board's picture.
#pragma once

#include "game/PlayStage.h"
#include "match3/turn/BaseBoosterCommand.h"
#include "match3/view/TQGameFieldView.h"

template <class Base> class AimedCommand : public Base {
public:
    explicit AimedCommand(PlayStage& stage) : _stage(stage) {}

protected:
    PlayStage& stage() const { return _stage; }
    // Both are none where nobody looks on.
    TQGameFieldView* fieldView() const { return dynamic_cast<TQGameFieldView*>(this->view()); }
    std::shared_ptr<GemView> viewOf(const CellModel& cell) const {
        return fieldView() && cell.gem() ? fieldView()->getEntityViewByModel(*cell.gem()) : nullptr;
    }

private:
    bool forceTouchHandler() const override { return true; }

    PlayStage& _stage;
};
