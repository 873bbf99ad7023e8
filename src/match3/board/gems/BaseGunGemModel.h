// A gun: gathers charge from matches of its colour beside it, then shoots along its aim.
#pragma once

#include "match3/board/cells/DirectionType.h"
#include "match3/board/gems/BaseGemModel.h"
#include "match3/board/level/FieldEditorVO.h"
#include "platform/basics/Geometry.h"

class CellModel;
struct BoardContext;

class BaseGunGemModel : public BaseGemModel {
public:
    static constexpr Event<> COLOR_CHANGE{"BaseGunGemModel.colorChange"};
    static constexpr Event<> SHOOT{"BaseGunGemModel.shoot"};
    static constexpr Event<> ROTATION_CHANGE{"BaseGunGemModel.rotationChange"};
    static constexpr Event<> CHARGED{"BaseGunGemModel.charged"};
    static constexpr int ROTATE_ANGLE = 45;

    explicit BaseGunGemModel(BoardContext& context);

    // Passes a match made in a cell to the guns beside it.
    static void checkGunAroundAndChargeIt(CellModel& cell, const MatchDataVO& data);

    // The colour that charges it now; -1 for a gun without colours, which only boosters and shots charge.
    int getCurrentMatchColor() const { return _color; }
    // Matches still needed; 0 or less for a charged gun.
    int chargeCount() const { return _chargeCount; }
    int getMaxChargeCount() const { return _maxChargeCount; }
    // Charged and not yet shot. A gun that was never charged is idle, whatever its count.
    bool isCharged() const { return _matched; }
    bool isCanCharge() const { return _canCharge; }
    bool isCanRotate() const { return _rotatable; }
    bool isShooted() const { return _shooted; }
    int angleDegree() const { return _angle; }
    int aimDirection() const { return _aimDirection; }
    // The order in which guns were charged; the last one shoots first.
    int priority = 0;
    // Where the cells ahead of it were shown at its first shot; none before that.
    std::optional<std::vector<Point>> targetPositions;

    void matchMeBy(const MatchDataVO& data) override;
    bool shoot();
    // Takes the next colour once its charge is used up.
    virtual void changeMarker();
    void resetCharge();
    void rotate();
    void rotateTo(int direction);

    bool isRequiredBy(const LevelObjectiveVO& objective) const override;

protected:
    void modifyInternalAfter(const GemRecord& record) override;
    void charge(int color, int amount = 1);
    void nextColor();
    int directionOf(int angle) const;

    BoardContext& _context;
    std::vector<ColorCount> _actualColors;
    int _colorIndex = -1;
    int _color = -1;
    int _chargeCount = 0;
    int _maxChargeCount = 0;
    int _angle = 0;
    int _aimDirection = DirectionType::UP;
    bool _rotatable = false;
    bool _canCharge = true;
    bool _canChargeAtOnce = false;
    bool _shooted = false;
};
