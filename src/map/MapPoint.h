// A level on the map, with its number and the stars that were won in it. A touch opens it.
#pragma once

#include "framework/components/GUIComponent.h"

class MapPoint : public GUIComponent {
public:
    static constexpr double STAR_SECONDS = 0.5; // between one star and the next

    explicit MapPoint(int level);

    int idLevel() const { return _level; }
    bool isBonus() const; // not on the main path
    void update();        // after a level was won

    void hideStars();
    void createStars(std::function<void()> onComplete); // one after the other
    void createShineForOpenLevel();                     // sparks fly up from it
    void setVisibility(bool isVisible) { viewObject()->setVisible(isVisible); }

    // Where its drawing stands in the layer of all points.
    Rect slot() const { return viewContainer()->bounds(viewContainer()->parent()); }

private:
    bool isOfEvent() const;
    void assignView() override;
    void checkAvailability();
    void showStars();
    int stars() const;
    void touched(const Touch& touch);

    int _level;
    bool _enabled = true;
};

// All levels of a location.
class MapPoints : public Component {
public:
    explicit MapPoints(Pack pictures) : _pictures(std::move(pictures)) {}

    std::shared_ptr<MapPoint> getPointByLevelId(int level) const; // none where another location has it
    const std::vector<std::shared_ptr<MapPoint>>& points() const { return _points; }
    void update();

    // The secret path comes to light, one level after the other.
    void hideBonusPoints();
    void revealBonusPoints(std::function<void()> onComplete);

private:
    void assignView() override;
    void unassignView() override { _points.clear(); }

    const Pack _pictures;
    std::vector<std::shared_ptr<MapPoint>> _points;
};
