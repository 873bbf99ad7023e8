// Each chain gem of a finished chain draws in the plain gems that follow it, and then swells and fades, or
// flies to the goal that they count toward. The board keeps all their views, for the match that comes next.
#pragma once

#include "match3/view/BaseGameFieldView.h"

// It only sets things in motion; they go on by the board's clock when it is gone.
class ChainGemCollectAnimator {
public:
    ChainGemCollectAnimator(BaseGameFieldView& field, const std::vector<GemPtr>& chain)
        : _field(field),
          _chain(chain) {}

    void play(std::function<void()> complete);

private:
    void drawIn(const GemPtr& gem, const GemView& collector);
    double leave(const std::shared_ptr<GemView>& collector, const BaseGemModel& partner, double delay);

    BaseGameFieldView& _field;
    const std::vector<GemPtr>& _chain;
};
