/*
 * Turns a named preset into a burst of sparks and moves it frame by frame until its life is over.
 * createParticles takes a pack from the pool, fills it by setParam and puts it on the layer; the
 * manager's doFrame then steps each live pack, which rebuilds the corners that draw hands to the
 * painter as one batch. Packs that are over are emptied and go back to the pool. One listener on
 * the stage drives all bursts and exists while at least one is live.
 */
#include "attic/map/Particles.h"

#include "attic/map/ParticlesPreset.h"
#include "core/Log.h"
#include "platform/display/Painter.h"
#include "platform/display/Stage.h"
#include "platform/display/Texture.h"
#include "resource/AssetManagerExt.h"

#include <numbers>

static constexpr float PI = std::numbers::pi_v<float>;

static float within(ParticlesPreset::Range range, Random& random) {
    return range.from + (range.to - range.from) * static_cast<float>(random.unit());
}

static Point inDirection(float radians) {
    return {std::cos(radians), std::sin(radians)};
}

// Picks x first and then y on the chord at that x, so the point never leaves the circle, but
// points lie denser towards its left and right ends.
static Point inCircle(float radius, Random& random) {
    const float x = within({-radius, radius}, random);
    const float height = std::sqrt(radius * radius - x * x);
    return {x, within({-height, height}, random)};
}

void ParticleState::doFrame() {
    // The place moves by the old speed, before the acceleration changes it.
    place = place + speed;
    speed = speed + acceleration;
    rotation += rotationSpeed;
    scale += sizeChangeSpeed;
}

// Appends to _particles, so the pack must be new or emptied by utilization.
void ParticlePack::setParam(const ParticlesPreset& preset, std::shared_ptr<Texture> picture, Point start,
                            float startRotation, Random& random) {
    const ParticlesPreset::Options& options = preset.options;
    _picture = std::move(picture);
    // A longest life of 2 seconds with a smallest part of 0.5 gives 60 to 120 frames, shared by
    // all sparks of the burst.
    _lifeTimeFrames = static_cast<int>(preset.lifeTimeMaxSeconds *
                                       within({options.lifeTimeMinPart, 1}, random) * FRAMES_PER_SECOND);
    _frameCounter = _lifeTimeFrames;
    const auto frames = static_cast<float>(_lifeTimeFrames);
    _opacity = preset.alpha.from;
    _isSizeCycled = options.isSizeCycled;
    _isAlphaCycled = options.isAlphaCycled;
    // A cycled value covers its whole way in half the life, hence the double speed, and doFrame
    // turns it round in the middle.
    _opacityChangeSpeed = (preset.alpha.to - preset.alpha.from) / frames * (_isAlphaCycled ? 2.0f : 1.0f);
    setBlend(options.blend.value_or(random.unit() > 0.5 ? Blend::ADD : Blend::NORMAL));

    const Point gravity{0, options.gravity / FRAMES_PER_SECOND};
    for (int number = 0; number < preset.particlesCount; ++number) {
        ParticleState& particle = _particles.emplace_back();
        particle.place = start + inCircle(preset.startRadius, random);
        particle.speed = inDirection(within(preset.direction, random) * PI / 180) *
                         (within(preset.speed, random) / FRAMES_PER_SECOND);
        // Spreads the loss of speed evenly over the life: with a coefficient of 0.25 and 60
        // frames, each frame takes 0.0125 of the starting speed. Gravity comes on top.
        particle.acceleration = particle.speed * ((preset.endSpeedCoef - 1) / frames) + gravity;
        particle.rotation = startRotation;
        // A start rotation of 0 counts as not given, so the preset may choose a random one.
        if (startRotation == 0 && options.randomAngle)
            particle.rotation = within({0, 2 * PI}, random);
        particle.rotationSpeed = within(preset.rotationSpeed, random) / FRAMES_PER_SECOND;
        particle.scale = within(preset.startSizeCoef, random);
        particle.sizeChangeSpeed =
            particle.scale * (preset.endSizeMultiplier - 1) / frames * (_isSizeCycled ? 2.0f : 1.0f);
    }
}

void ParticlePack::doFrame() {
    --_frameCounter;
    // For 60 frames this is true when the counter reaches 29, in the 31st step, so 30 steps go one
    // way and 30 go back.
    const bool isMidLife = _frameCounter == (_lifeTimeFrames - 1) / 2;
    if (_isAlphaCycled && isMidLife)
        _opacityChangeSpeed *= -1;
    // The opacity is shown before it changes, and each spark is stamped before it moves, so the
    // first step shows the starting values.
    setAlpha(_opacity);
    _opacity += _opacityChangeSpeed;
    _corners.clear();
    for (ParticleState& particle : _particles) {
        stamp(particle);
        if (_isSizeCycled && isMidLife)
            particle.sizeChangeSpeed *= -1;
        particle.doFrame();
    }
    changed();
}

void ParticlePack::stamp(const ParticleState& particle) {
    // These are the picture's own axes, turned and scaled; the second is the first after a quarter
    // turn.
    const Point right = inDirection(particle.rotation) * particle.scale, down{-right.y, right.x};
    const Rect& content = _picture->content;
    // The middle of the whole picture, not of its content, so a spark with trimmed edges still
    // turns about its full centre.
    const Point middle{_picture->width() / 2, _picture->height() / 2};
    for (int corner = 0; corner < 4; ++corner) {
        // The low bit of the number chooses right over left and the next one bottom over top, an
        // order that must agree with the texture's corners.
        const Point place =
            Point{corner % 2 ? content.right() : content.x, corner / 2 ? content.bottom() : content.y} -
            middle;
        _corners.push_back({particle.place + right * place.x + down * place.y, _picture->corners[corner]});
    }
}

void ParticlePack::utilization() {
    removeFromParent();
    // A pack waiting in the pool must not keep its texture alive. The cleared vectors keep their
    // memory for the next burst.
    _picture.reset();
    _particles.clear();
    _corners.clear();
}

void ParticlePack::draw(Painter& painter) {
    painter.quads(_picture.get(), _corners);
}

void ParticleManager::createParticles(Container& layer, const AssetManagerExt& pictures,
                                      std::string_view presetName, Point start, float startRotation) {
    if (pause)
        return;
    const ParticlesPreset* preset = ParticlesPreset::find(presetName);
    if (!preset)
        return Log::error(LOG, this, "there is no preset", presetName);
    const char* pictureName = textureNameOf(preset->particlesType);
    auto picture = pictures.getTexture(pictureName);
    if (!picture)
        return Log::error(LOG, this, "there is no picture", pictureName, "in the pack", pictures.name());
    Stage* stage = Stage::current();
    if (!stage)
        return Log::error(LOG, this, "there is no stage");

    // The pool is touched after all the checks, so an early return never loses a pack.
    if (_pool.empty())
        _pool.push_back(std::make_shared<ParticlePack>());
    const auto pack = std::move(_pool.back());
    _pool.pop_back();
    pack->setParam(*preset, std::move(picture), start, startRotation, _random);
    layer.add(pack);
    // Just the first live burst subscribes; later ones are moved by the same listener.
    if (_live.empty())
        _frames = stage->on(Stage::FRAME, [this] { doFrame(); });
    _live.push_back(pack);
}

void ParticleManager::doFrame() {
    if (pause)
        return;
    for (const auto& pack : _live)
        pack->doFrame();
    std::erase_if(_live, [this](const auto& pack) {
        if (!pack->isOver())
            return false;
        pack->utilization();
        // The pool takes its own share of the pack before erase_if drops the one in _live.
        _pool.push_back(pack);
        return true;
    });
    if (_live.empty())
        _frames = {};
}
