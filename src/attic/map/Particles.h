// Bursts of paper sparks on the map.
#pragma once

#include "platform/basics/Random.h"
#include "platform/display/DisplayObject.h"

#include <string_view>
#include <vector>

class AssetManagerExt;
class Texture;
struct ParticlesPreset;

// One spark.
struct ParticleState {
    Point place, speed, acceleration; // in points and frames
    float rotation, rotationSpeed;
    float scale, sizeChangeSpeed;

    void doFrame();
};

// A burst: many sparks with one picture, drawn as one batch. It takes no room where it is shown.
class ParticlePack : public DisplayObject {
public:
    ParticlePack() { setTouchable(false); }

    // A burst moves one step a frame, so slow frames slow it down instead of making it jump.
    static constexpr float FRAMES_PER_SECOND = 60;

    void setParam(const ParticlesPreset& preset, std::shared_ptr<Texture> picture, Point start,
                  float startRotation, Random& random);
    void doFrame();
    bool isOver() const { return _frameCounter <= 0; }
    void utilization(); // leaves the stage, to be filled again

    void draw(Painter& painter) override;
    Rect ownBounds() const override { return {}; }

private:
    void stamp(const ParticleState& particle);

    std::shared_ptr<Texture> _picture;
    std::vector<ParticleState> _particles;
    std::vector<Vertex> _corners; // as they are shown now
    int _frameCounter = 0, _lifeTimeFrames = 0;
    float _opacity = 1, _opacityChangeSpeed = 0;
    bool _isSizeCycled = false, _isAlphaCycled = false;
};

// Starts bursts, moves them with every frame, and keeps those that are over for the next ones.
class ParticleManager {
public:
    static constexpr const char* LOG = "createParticles:";

    bool pause = false; // all stand still, and none starts

    // On top of what `layer` holds. The burst ends by itself. A rotation of 0 leaves it to the preset.
    void createParticles(Container& layer, const AssetManagerExt& pictures, std::string_view presetName,
                         Point start, float startRotation = 0);

private:
    void doFrame();

    std::vector<std::shared_ptr<ParticlePack>> _live, _pool;
    Listener _frames; // only while there are any
    Random _random;
};
