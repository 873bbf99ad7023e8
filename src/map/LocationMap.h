// One location of the map: its land in two halves, its levels, the chest, the villain, and who stands where.
#pragma once

#include "framework/components/GUIComponent.h"
#include "map/MapAvatars.h"
#include "map/TreasureChest.h"

class BossLevelModel;
class BossView;

class LocationMap : public GUIComponent {
public:
    explicit LocationMap(int index); // in the list of locations
    ~LocationMap() override;

    int index() const { return _index; }
    // Loads what it needs and stands in `layer` then. Calls back once, not at all when it is let go before.
    void build(std::shared_ptr<Container> layer, std::function<void()> onReady);
    Rect land(); // without what juts out of it
    void goOn(); // after a level was won: the player walks to the next, which opens

    // Where the player wants to look: the level that is next, was played last or begins the location.
    virtual float pointOfInterest(bool isForChest) const;
    std::function<void(const Json& drop, Point from)> onChestOpened;

protected:
    explicit LocationMap(const std::string& name, int index = -1); // without an index the list lacks it

    void assignView() override;
    // The level that the player has come to; none where another location has it.
    virtual std::shared_ptr<MapPoint> nextPoint() const;
    virtual bool canEnterLevels() const; // when the player arrives there
    const MapPoints& points() const { return *_points; }
    float middleOf(const MapPoint& point) const;

private:
    void unassignView() override;
    void addSecondHalf();
    void addChest();
    bool isLessonChest() const;
    void addBoss();
    void addPlayer();
    void arrived(int level);
    std::string number() const { return std::to_string(_index + 1); }
    int branchLevel() const; // the first of the secret path

    const int _index;
    Pack _land, _secondLand, _bossPictures;
    std::shared_ptr<MapPoints> _points;
    std::shared_ptr<TreasureChest> _chest;
    std::shared_ptr<MapPlayerAvatar> _player;
    std::function<void()> _goOn; // until it was done
    std::unique_ptr<MapFriends> _friends;
    std::unique_ptr<BossLevelModel> _bossModel;
    std::shared_ptr<BossView> _boss;
    Alive _loading;
};
