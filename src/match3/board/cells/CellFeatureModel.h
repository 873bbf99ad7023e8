// Something on a cell besides its gem: a reed, a grid, a part of a tracery, a door on one side.
#pragma once

#include "match3/board/FieldEntity.h"
#include "match3/board/cells/CellTypes.h"
#include "match3/board/cells/DirectionType.h"

#include <memory>

class CellFeatureModel;
struct BoardContext;
struct FeatureRecord;

using FeaturePtr = std::shared_ptr<CellFeatureModel>;

class CellFeatureModel : public FieldEntity {
public:
    // The features that mechanics add during play, and those of a level. Doors start closed.
    static FeaturePtr create(int type, int count = 0);
    static FeaturePtr create(const FeatureRecord& record, BoardContext& context);
    static FeaturePtr createDoor(int direction, int color);

    explicit CellFeatureModel(int type, int count = 0);

    void setPosition(int row, int column) {
        _row = row;
        _column = column;
    }

    int count() const { return _count; }
    // Never below 0. Most kinds say it only when asked to, once their animation shows it.
    virtual void setCount(int count);
    void updateCountChange();
    bool countChanged() const { return _countChanged; }
    int startCount() const { return _startCount; }
    bool canBeDestroyed() const { return _count == 0; }

    bool isCanAffectToGem() const { return has(CellFeatureTypes::COVERS_GEM); }
    bool isCanBlockGem() const { return has(CellFeatureTypes::HOLDS_GEM); }
    bool isCanBlockSwap() const { return has(CellFeatureTypes::HOLDS_GEM); }
    bool isCanBlockMatch() const { return has(CellFeatureTypes::HIDES_GEM); }
    bool isCanReplaceGem() const { return has(CellFeatureTypes::HIDES_GEM); }
    bool isCanDestroyByNeighborMatch() const { return has(CellFeatureTypes::HIT_FROM_BESIDE); }
    bool isReadyForDestroy = false;
    int priority = 0;

    // The board layer its picture lies on.
    const char* layerName() const { return _layerName; }

    // Doors: the side of the cell it stands on, its colour, and whether it is closed.
    int direction() const { return _direction; }
    int color() const { return _color; }
    bool isActive() const { return _active; }
    void setActive(bool active);

    void matchMeBy(const MatchDataVO& data) override;
    bool isRequiredBy(const LevelObjectiveVO& objective) const override;
    bool isPreviousRequiredBy(const LevelObjectiveVO& objective) override;

    bool isDestroyed() const { return _destroyed; }
    virtual void destroy();
    std::string toString() const override;

protected:
    bool has(int trait) const { return _traits & trait; } // of CellFeatureTypes::Trait
    void changeCount(int count);

    int _count = 0;
    int _startCount = 0;
    int _direction = DirectionType::NO;
    int _color = 0;
    const char* _layerName = nullptr;
    bool _countChanged = false;
    int _traits = 0;
    bool _active = false;
    bool _destroyed = false;
};
