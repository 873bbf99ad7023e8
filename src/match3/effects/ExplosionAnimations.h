// How special gems go off.
#pragma once

#include "match3/effects/EffectsFactory.h"

class Image;
class Quad;

// Light runs from a bomb along its line. Its position is the bomb's, its rotation that of the line.
class LinearExplosionAnimation : public BaseAnimation {
public:
    static constexpr int TYPE = AnimationType::MATCH3_LINEAR_EXPLOSION;

    // How far the line reaches to either side, in points of the board.
    void init(float before, float after);

protected:
    void startPlay() override;

private:
    static constexpr int STRIPES_TOTAL = 3;
    std::shared_ptr<Image> _stripes[STRIPES_TOTAL];
    float _length = 0;
};

// A ring of paper that spreads round its position.
class WaveAnimation : public BaseAnimation {
public:
    static constexpr int TYPE = AnimationType::WAVE;

    void init(float radius) { _radius = radius; }

protected:
    void startPlay() override;

private:
    std::shared_ptr<Image> _ring;
    float _radius = 0;
};

// Scraps fly from a bomb to each of its targets, one after the other. It lies at its layer's origin.
class ColorBombActivateAnimation : public BaseAnimation {
public:
    static constexpr int TYPE = AnimationType::MATCH3_COLOR_BOMB_ACTIVATION;

    // `onHit` is called with each target's number, the last one last. Of this gem type, or of any colour for
    // -1.
    void init(Point bomb, std::vector<Point> targets, int color, std::function<void(size_t target)> onHit);
    void empty() override;

protected:
    void startPlay() override;

private:
    void throwScrap(size_t target);

    Point _bomb;
    std::vector<Point> _targets;
    int _color = -1;
    std::function<void(size_t)> _onHit;
    std::vector<std::shared_ptr<Image>> _scraps; // kept for the next time
};

// A sheet of a gem's colour that shrinks away or fades.
class SplashTransformAnimation : public BaseAnimation {
public:
    static constexpr int TYPE = AnimationType::MATCH3_SPLASH_FOR_TRANSFORM;

    void init(int color, float width, float height, float degrees = 0, bool isShrinking = false);

protected:
    void startPlay() override;

private:
    std::shared_ptr<Quad> _sheet;
    bool _isShrinking = false;
};

// Ten scraps that fly apart.
class SparksTransformAnimation : public BaseAnimation {
public:
    static constexpr int TYPE = AnimationType::MATCH3_SPARKS_FOR_TRANSFORM;

    void init(int distance) { _distance = distance; }

protected:
    void startPlay() override;

private:
    int _distance = 0;
};

// A clip of scraps that burst apart in a cell.
class SequenceSparks : public BaseAnimation {
public:
    static constexpr int TYPE = AnimationType::SEQUENCE_SPARKS;

    void init(float size) { _size = size; }

protected:
    void startPlay() override;

private:
    std::shared_ptr<class FrameClip> _clip;
    Listener _end;
    float _size = 0;
};
