// A level on the map, with its number and the stars that were won in it. A touch opens it.
#pragma once

#include "framework/components/GUIComponent.h"

class FrameClip;
class LevelPreview;
class MapFriendAvatar;
class PlayerModel;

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

    // What is hidden here stays hidden through update(), until createStars() or setVisibility() shows it.
    void hideStars();
    void createStars(std::function<void()> onComplete); // one after the other
    void setVisibility(bool isVisible);

    // A glow that marks the player's level, or with `force` any other.
    void initLevelPulseContainer(bool force = false);
    void removeLevelPulseContainer();

    // Nothing uses these yet.
    void showPreview(); // the shape of its board, on a card above it
    void hidePreview();
    void createShineForOpenLevel();            // sparks fly up from its preview, or else from itself
    void addFriend(const PlayerModel& player); // two at most

private:
    void assignView() override;
    void unassignView() override;
    void checkAvailability();
    void removePreview();
    void showStars();
    void dropStar(int number);
    int stars() const;
    void touched(const Touch& touch);

    const int _level;
    const Rect _slot;
    bool _enabled = true, _isHidden = false, _areStarsHidden = false;
    std::shared_ptr<DisplayObject> _socket;
    std::shared_ptr<FrameClip> _pulse;
    std::shared_ptr<LevelPreview> _preview;
    std::vector<std::shared_ptr<MapFriendAvatar>> _friends;
};
