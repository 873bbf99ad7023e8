// A level on the map, with its number and the stars that were won in it. A touch opens it.
#pragma once

#include "framework/components/GUIComponent.h"

class FrameClip;

class MapPoint : public GUIComponent {
public:
    static constexpr const char* LOG = "LevelMap click idLevel";
    static constexpr double STAR_SECONDS = 0.5; // between one star and the next

    // `slot` is where its drawing stands in the layer of all points.
    MapPoint(int level, Rect slot);

    int idLevel() const { return _level; }
    bool isBonus() const; // not on the main path
    bool isOfEvent() const;
    bool enabled() const { return _enabled; }
    const Rect& slot() const { return _slot; }
    void update(); // after a level was won
    void touched(const Touch& touch);

    // What is hidden here stays hidden through update(), until createStars() or setVisibility() shows it.
    void hideStars();
    void createStars(std::function<void()> onComplete); // one after the other
    void setVisibility(bool isVisible);

    // A glow that marks the player's level, or with `force` any other.
    void initLevelPulseContainer(bool force = false);
    void removeLevelPulseContainer();

protected:
    void assignView() override;
    void unassignView() override;

private:
    void checkAvailability();
    void showStars();
    void dropStar(int number);
    int stars() const;

    const int _level;
    const Rect _slot;
    bool _enabled = true, _isHidden = false;
    int _mostStars = 3; // after a win, only those that have landed
    std::shared_ptr<DisplayObject> _socket;
    std::shared_ptr<FrameClip> _pulse;
};
