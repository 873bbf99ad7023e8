// The light behind the gems that a booster or a skill would reach.
#pragma once

#include "match3/view/TQGameFieldView.h"

class TargetGlow {
public:
    ~TargetGlow() { clear(); }

    // Nothing is shown where nobody looks on.
    void add(const TQGameFieldView* field, const CellModel& cell, GemGlow glow = {});
    // The gem also begins to rock after a while, unless it is something that lies still.
    void addRocking(const TQGameFieldView* field, const CellModel& cell, double delay);
    void clear();

private:
    std::vector<std::shared_ptr<GemView>> _gems;
};
