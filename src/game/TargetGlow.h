// The light behind all gems that a booster or a skill would reach.
#pragma once

#include "match3/view/TQGameFieldView.h"

class TargetGlow {
public:
    ~TargetGlow() { clear(); }

    // In place of those before. Nothing where nobody looks on.
    void show(const TQGameFieldView* field, std::span<CellModel* const> cells) {
        clear();
        for (const CellModel* cell : cells)
            if (const auto view =
                    field && cell->gem() ? field->getEntityViewByModel(*cell->gem()) : nullptr) {
                view->animate({.kind = GemAnimation::GLOW});
                _gems.push_back(view);
            }
    }
    void clear() {
        for (const auto& view : std::exchange(_gems, {}))
            view->stopAnimation();
    }

private:
    std::vector<std::shared_ptr<GemView>> _gems;
};
