/*
 * Both effects build their pictures anew, run tweens of a third of a second on their own clock and
 * report their end once. The sheet needs init before it plays, while the sparks take just a
 * distance from it.
 */
#include "attic/gems/TransformAnimations.h"

#include "match3/effects/ColorSplash.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

#include <numbers>

void addTransformAnimations(EffectsFactory& effects) {
    effects.add<SplashTransformAnimation>();
    effects.add<SparksTransformAnimation>();
}

void SplashTransformAnimation::init(int color, float width, float height, float degrees, bool isShrinking) {
    removeAll(true);
    add(_sheet = std::make_shared<Quad>(width, height, paperColorOf(color)));
    // The pivot in the middle makes the sheet turn and shrink about its centre.
    _sheet->setPivot({width / 2, height / 2});
    _sheet->setRotation(degrees / 180 * std::numbers::pi_v<float>);
    _sheet->setScale(isShrinking ? 1.5f : 1);
    if (isShrinking)
        _sheet->setBlend(Blend::ADD);
    _isShrinking = isShrinking;
}

void SplashTransformAnimation::startPlay() {
    Tween& end = tween(clock(), _sheet, 1.0 / 3);
    // A shrinking sheet goes from 1.5 to 0.15 and keeps its alpha; the other keeps its size.
    end.to(_isShrinking ? SCALE : ALPHA, _isShrinking ? 0.15f : 0).onComplete([this] {
        onAnimationComplete();
    });
}

void SparksTransformAnimation::startPlay() {
    removeAll(true);
    for (int spark = 10; spark-- > 0;) {
        const auto scrap = art().image("SmallParticle");
        add(scrap);
        tween(clock(), scrap, 1.0 / 3)
            .to(X, static_cast<float>(random().between(-_distance, _distance)))
            .to(Y, static_cast<float>(random().between(-_distance, _distance)))
            .to(SCALE, 2)
            .to(ALPHA, 0)
            .onComplete([this, spark] {
                // Sparks count from 9 down to 0, so the one made last reports for all ten.
                if (spark == 0)
                    onAnimationComplete();
            });
    }
}
