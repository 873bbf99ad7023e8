// The strip of the ruler that fills, with foam on its edge. It is upright and fills from below, or it lies
// and fills from the left. It knows where the stars stand, but not what is measured.
#pragma once

#include "framework/components/Component.h"

class RulerFill : public Component {
public:
    static constexpr int MAX_STARS = 3;
    static constexpr const char* MARKERS[] = {"ProgressStar_1", "ProgressStar_2", "StarsWin"};

    // `moved` hears of each step of the edge. Its view is the ruler's.
    explicit RulerFill(std::function<void()> moved) : _moved(std::move(moved)) {}

    void showLife(bool isLife); // of a boss, or a score
    void fillTo(float length, std::function<void()> onComplete = nullptr);

    float length() const { return isHorizontal() ? _bar.width : _bar.height; }
    float lengthOf(double stars); // each star is reached at its marker
    Point pointAt(float length) const;
    Point edge() const { return pointAt(_filled); }

private:
    void assignView() override;
    void unassignView() override;
    bool isHorizontal() const { return _bar.width > _bar.height; }
    void show(float filled);

    const std::function<void()> _moved;
    Rect _bar; // the whole of it
    float _filled = 0;
    bool _isLife = false;
};
