// Points that float up from where they were won.
#pragma once

#include "match3/effects/EffectsFactory.h"

class Text;

class FloatingScoreAnimation : public BaseAnimation {
public:
    static constexpr int TYPE = AnimationType::FLOATING_SCORE;

    // They rise by `distance`, in points of the board.
    void init(int points, float distance, double seconds = 2, const std::string& font = "derezabold",
              float size = 70, Color color = 0xfff3d6);

protected:
    void startPlay() override;

private:
    std::shared_ptr<Text> _text;
    std::tuple<std::string, float, Color> _style; // of the text that is kept for the next time
    float _distance = 0;
    double _seconds = 0;
};
