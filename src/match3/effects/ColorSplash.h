// A burst of a gem's colour that grows and fades.
#pragma once

#include "match3/effects/EffectsFactory.h"

class Image;

// The colour of torn paper, and the picture of a splash, for a type of gem. Both are white for a gem without
// a plain colour.
Color paperColorOf(int gemType);
std::string splashPictureOf(int gemType);

class ColorSplash : public BaseAnimation {
public:
    static constexpr int TYPE = AnimationType::COLOR_SPLASH;

    // Sizes are across, in points of the board.
    void init(int gemType, float startSize, float endSize, double seconds);

protected:
    void startPlay() override;

private:
    std::shared_ptr<Image> _splash;
    float _endScale = 1;
    double _seconds = 0;
};
