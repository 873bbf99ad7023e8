/*
 * Drops fading images into the parent of an unseen marker while a tween keeps that marker at a
 * gem's position. Kinds of particle are queued first, then startGeneration turns each into a
 * repeating clock call, and each call makes one image with a tween of its own. A kind queued after
 * the start gets no call, so that order matters.
 */
#include "match3/effects/ParticleGenerator.h"

#include "match3/board/gems/GemTypes.h"
#include "match3/effects/ColorSplash.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

void ParticleGenerator::trailBehindGem(const std::shared_ptr<DisplayObject>& gem, int color, double delay,
                                       double seconds, const BoardArt& art, Clock& clock) {
    if (!GemTypes::isTrueColorType(color) || !gem->parent())
        return;
    const auto trail = std::make_shared<ParticleGenerator>(clock);
    trail->pushParticleInQueue({art.texture("SmallParticle"), 0.2, 0.5, 1, 0.2f, 5, false, 0.75f});
    trail->pushParticleInQueue({art.texture(splashPictureOf(color)), 0.08, 0.5, 1, 2, 0, true, 0.4f});
    gem->parent()->add(trail);
    tween(clock, trail, seconds)
        .delay(delay)
        .onStart([trail] { trail->startGeneration(); })
        .onUpdate([trail, gem] { trail->setPosition(gem->position()); })
        .onComplete([trail = trail.get()] {
            // Stopping first cancels the calls, each of which holds the trail by a shared pointer
            // and would otherwise keep it ticking after its removal.
            trail->stop();
            trail->removeFromParent(true);
        });
}

void ParticleGenerator::startGeneration() {
    _generationStarted = true;
    for (const Particle& particle : _queue)
        _calls.push_back(_clock.repeat(
            particle.callDelay, [this, self = shared_from_this(), particle] { createParticle(particle); }));
}

void ParticleGenerator::stop() {
    _queue.clear();
    // The list is emptied before the first cancel, so a second stop finds nothing to cancel.
    for (const CallId call : std::exchange(_calls, {}))
        _clock.cancel(call);
}

void ParticleGenerator::createParticle(const Particle& particle) {
    if (!parent())
        return;
    const auto image = std::make_shared<Image>(particle.texture);
    image->setScale(particle.startScale);
    image->setAlpha(particle.partImageAlpha);
    image->setPosition(position());
    if (particle.centeredImage)
        image->setPivot(image->ownBounds().center());
    parent()->insert(image, 0);

    Tween& life = tween(_clock, image, particle.animateTime).to(SCALE, particle.finalScale).to(ALPHA, 0);
    life.onComplete([image, onEnd = particle.onEnd] {
        image->removeFromParent(true);
        if (onEnd)
            onEnd();
    });
    // Without an offset the image stays where it was put and only scales and fades.
    if (particle.randomNumber <= 0)
        return;
    // The sign is drawn for each axis by itself. With 5 at (100, 50) the end may be (105, 45), and
    // the image starts at (100, 45) or (105, 50), so it drifts along one axis only.
    const auto offset = [&] { return _random.below(2) ? particle.randomNumber : -particle.randomNumber; };
    const Point end = position() + Point{offset(), offset()};
    image->setPosition(_random.below(2) ? Point{x(), end.y} : Point{end.x, y()});
    life.to(X, end.x).to(Y, end.y);
}
