// The levels of a location on the vertical map, each with its type, number, stars and friends.
#pragma once

#include "attic/vertical/Animations.h"
#include "attic/vertical/MapControllerBase.h"
#include "map/avatars/MapAvatars.h"

namespace vertical {

// Describes the font in a picture that holds the ten digits side by side.
std::string describeDigits(const Texture& digits);

class MapPoint : public GUIComponent {
public:
    MapPoint(MapSetup setup, int level);

    int idLevel() const { return _level; }
    bool isCurrentLevel() const { return _level == _setup.controller.playerLevel(); }
    bool isAvailableLevel() const { return _level <= _setup.controller.playerLevel(); }
    bool enabled() const { return _enabled; }
    void setEnabled(bool isEnabled);
    void highlightHoveredLevel(bool isHovered); // the player's own level stays highlighted
    Rect getBounds(const DisplayObject& space) { return part("BgPoint").bounds(&space); }
    void update();
    void addSalute();

    void hideStars();
    void createStars(bool animate = false, std::function<void()> onComplete = nullptr);

    // Friends stand behind one another until they are fanned out.
    void addFriend(const PlayerModel& player);
    void showAllFriendAvatar() { shiftFriends(-1); }
    void hideAllFriendAvatar() { shiftFriends(1); }
    // A tap on this face fans the friends out, and the next one folds them back.
    [[nodiscard]] Listener fanFriendsOnTap(DisplayObject& face);

private:
    void assignView() override;
    void unassignView() override;
    void createLabel();
    void chooseBackground();
    void shiftFriends(float direction);
    DisplayObject& star(int index) { return part("Star" + std::to_string(index + 1)); }
    Rect bounds() { return getBounds(*viewObject()); }

    static inline bool _isFontRegistered = false;
    const MapSetup _setup;
    const int _level;
    bool _enabled = true, _highlighted = false;
    std::shared_ptr<Text> _label;
    std::optional<LevelPointAnimation> _animation;
    std::vector<std::shared_ptr<MapFriendAvatar>> _friendAvatars;
    Listener _tapListener;
    bool _areFriendsFanned = false;
};

// Builds a point in each place "Point_N" of its view.
class MapPoints : public Component {
public:
    explicit MapPoints(MapSetup setup) : _setup(std::move(setup)) {}

    MapPoint* getPointByLevelId(int level) const; // none where another location has it
    MapPoint* pointUnder(const Touch& touch) const;
    void update();

private:
    void assignView() override;
    void unassignView() override { _points.clear(); }

    const MapSetup _setup;
    std::map<int, std::shared_ptr<MapPoint>> _points;
};

}
