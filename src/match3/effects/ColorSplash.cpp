/*
 * Maps gem types to paper colours and splash pictures, and plays one splash that grows and fades.
 * `init` must come before the start, since it makes the image and works out the scales. The image
 * is kept and set up afresh for the next use.
 */
#include "match3/effects/ColorSplash.h"

#include "match3/art/BoardArt.h"
#include "match3/board/gems/SorvanithGemTypes.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

Color paperColorOf(int gemType) {
    static constexpr Color PAPER[] = {0xe2383c, 0xff9a2e, 0xffc928, 0x6cc94c, 0x3d8fe0, 0xee5cb0};
    return GemTypes::isTrueColorType(gemType) ? PAPER[gemType] : 0xffffff;
}

std::string splashPictureOf(int gemType) {
    const bool isColored = GemTypes::isTrueColorType(gemType);
    return std::string("TQ_SplashSmall") + (isColored ? SorvanithGemTypes::COLOR_NAMES[gemType] : "White");
}

void ColorSplash::init(int gemType, float startSize, float endSize, double seconds) {
    // A gem without a plain colour bursts in red here, not in the white that `splashPictureOf`
    // would give.
    const int color = GemTypes::isTrueColorType(gemType) ? gemType : SorvanithGemTypes::ENTITY_RED;
    const auto& picture = art().texture(splashPictureOf(color));
    if (_splash)
        _splash->setTexture(picture);
    else
        add(_splash = std::make_shared<Image>(picture));
    _splash->setPivot({picture->width() / 2, picture->height() / 2});
    // Sizes become scales: from 128 to 448 points with a picture 256 wide is 0.5 to 1.75.
    _splash->setScale(startSize / picture->width());
    _splash->setAlpha(1);
    _endScale = endSize / picture->width();
    _seconds = seconds;
}

void ColorSplash::startPlay() {
    tween(clock(), _splash, _seconds, Ease::OUT).to(SCALE, _endScale);
    // Both tweens run equally long, so one of them is enough to report the end.
    tween(clock(), _splash, _seconds).to(ALPHA, 0).onComplete([this] { onAnimationComplete(); });
}
