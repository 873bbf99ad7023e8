// Points that float up from where they were won.
#pragma once

#include "match3/effects/EffectsFactory.h"

class Text;

class FloatingScoreAnimation : public BaseAnimation {
public:
    static constexpr int TYPE = AnimationType::FLOATING_SCORE;

    void init(int points);

protected:
    void startPlay() override;

private:
    std::shared_ptr<Text> _text;
    bool _isLarge = false;
};
