// The box that a player ticks to tell friends, with its word. It starts ticked.
#pragma once

#include "framework/widgets/CheckBox.h"

class ShareBox : public CheckBox {
public:
    ShareBox() {
        viewNameCheck = "CheckBox.IconCheck";
        setChecked(true);
    }

private:
    void beginView() override {
        CheckBox::beginView();
        expandTouchRegion(1.1f, 1.2f); // its word can be touched, too
    }
};
