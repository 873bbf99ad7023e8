// One of the lands: its picture in two halves, its secret path, the chest, the villains and the airship.
#pragma once

#include "map/SubLocationMap.h"
#include "map/chests/FlyingResourceAnimator.h"

class AirShipController;
class Armature;
class BossLevelModel;
class DragAndMove;
class TreasureChest;

class LocationMap : public SubLocationMap {
public:
    static constexpr Event<> CREATE_SECOND_PART_MAP{"createSecondPartMap"};
    static constexpr Event<ChestReward> SHOW_FLYING_RESOURCES{"showFlyingResources"};

    explicit LocationMap(int index); // in the list of locations
    ~LocationMap() override;

    // Scrolls to the chest, or to the level that is next, was played last or begins the location. Says how
    // far from the land's left edge the window will be.
    float centre(DragAndMove& drag, bool isForChest, bool isAnimated);
    // Scrolls to that level only where it lies right of the middle.
    void bringIntoView(DragAndMove& drag);

    std::optional<Point> chestMouth() const; // on the stage
    // It keeps to `window`, the part of the land that is seen.
    void showAirShip(Rect window);

private:
    void assignView() override;
    void unassignView() override;
    Way wayAfterWin(int unlockedLevel) override;

    void addSecondHalf();
    void addBosses();
    void addBoss(const MapPoint& point);
    void addDecoration();

    void addChest();
    void showChest();
    void chestTouched();
    void openChest();
    bool isLessonChest() const;

    int levelOfInterest() const;
    float pointOfInterest(bool isForChest);
    bool isBranchFinished() const;
    void branchWasShown();
    std::string named(const char* part) const { return part + std::to_string(_number); }

    const int _number; // counted from 1
    Pack _secondHalf, _bossPictures;
    Hold _secondHalfSpinner;
    std::shared_ptr<TreasureChest> _chest;
    std::vector<std::unique_ptr<BossLevelModel>> _bosses;
    std::shared_ptr<Armature> _decoration;
    std::shared_ptr<AirShipController> _airShip;
    int _centredBonusLevel = 0; // opened by the last win, where that was on the secret path
};
