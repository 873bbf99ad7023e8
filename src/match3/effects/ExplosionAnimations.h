// How special gems go off.
#pragma once

#include "match3/effects/EffectsFactory.h"

class Image;

// A line bomb's blast that shows nothing. Its position is the bomb's, its rotation that of the line.
class BaseLinearExplosionAnimation : public BaseAnimation {
public:
    static constexpr int TYPE = AnimationType::MATCH3_LINEAR_EXPLOSION;

    // How far the line reaches to either side, in points of the board.
    void init(float before, float after);

protected:
    void startPlay() override { onAnimationComplete(); }

    float _length = 0;
};

// Light runs from the bomb along its line.
class LinearExplosionAnimation : public BaseLinearExplosionAnimation {
public:
    void init(float before, float after);

protected:
    void startPlay() override;

private:
    static constexpr int STRIPES_TOTAL = 3;
    std::shared_ptr<Image> _stripes[STRIPES_TOTAL];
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

// The same for a painter bomb, whose scraps bring its colour.
class PainterBombActivateAnimation : public ColorBombActivateAnimation {
public:
    static constexpr int TYPE = AnimationType::MATCH3_PAINTER_BOMB_ACTIVATION;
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
