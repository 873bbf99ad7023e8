// The box that a player ticks to tell friends. It starts ticked.
#pragma once

#include "framework/widgets/CheckBox.h"

class ShareBox : public CheckBox {
public:
    ShareBox() {
        viewNameCheck = "IconCheck";
        setChecked(true);
    }
};
