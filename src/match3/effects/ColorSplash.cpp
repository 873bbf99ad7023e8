#include "match3/effects/ColorSplash.h"

#include "match3/board/gems/SorvanithGemTypes.h"
#include "match3/effects/BoardArt.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

void ColorSplash::init(int gemType, float startSize, float endSize, double seconds) {
    const int color = GemTypes::isTrueColorType(gemType) ? gemType : SorvanithGemTypes::ENTITY_RED;
    const auto& picture =
        art().texture(std::string("TQ_SplashSmall") + SorvanithGemTypes::COLOR_NAMES[color]);
    if (_splash)
        _splash->setTexture(picture);
    else
        add(_splash = std::make_shared<Image>(picture));
    _splash->setPivot({picture->width() / 2, picture->height() / 2});
    _splash->setScale(startSize / picture->width());
    _splash->setAlpha(1);
    _endScale = endSize / picture->width();
    _seconds = seconds;
}

void ColorSplash::startPlay() {
    tween(clock(), _splash, _seconds, Ease::OUT).to(SCALE, _endScale);
    tween(clock(), _splash, _seconds).to(ALPHA, 0).onComplete([this] { onAnimationComplete(); });
}
