// One goal of a level: how much of what, how much was collected, and how much of that the player has seen.
#pragma once

#include "match3/board/BoardEvents.h"
#include "match3/board/level/LevelTypes.h"

#include <memory>
#include <string>

struct ObjectiveRecord;

class LevelObjectiveVO : public EventDispatcher {
public:
    static constexpr Event<> CHANGE{"change"};

    LevelObjectiveVO() = default;
    explicit LevelObjectiveVO(const ObjectiveRecord& record);

    int type() const { return _type; }
    int subType() const { return _subType; }
    int objectiveType() const { return _objectiveType; }
    int objectiveCount() const { return _objectiveCount; }
    int currentCount() const { return _currentCount; }
    void setType(int type);
    void setSubType(int subType);
    void setObjectiveCount(int count);
    void setCurrentCount(int count);

    int startCount = -1;
    int order = 0;
    int iteration = 0;    // the stage it belongs to
    bool isActual = true; // takes what is collected now
    int rewardType = 0;
    int rewardSubType = 0;

    // A goal of nothing is complete.
    double percentComplete() const;
    bool hasCompleted() const { return _completed || _objectiveCount == 0; }
    // Also seen by the player.
    bool isComplete() const { return hasCompleted() && _visualCount >= _objectiveCount; }

    int visualCount() const { return _visualCount; }
    bool needUpdateVisualCount() const { return _needsVisualUpdate; }
    void updateVisualCount();
    void showWholeCount(); // nothing is on its way to the counter any more
    void dispatchRequirementChange() { dispatch(BaseGameFieldEvent::GAME_OBJECTIVE_CHANGE); }

    bool isLabel() const;

    // Where its counter stands on the stage; what was collected flies there.
    double viewPointX = 0;
    double viewPointY = 0;

    std::string toString() const;

private:
    int _type = 0;
    int _subType = 0;
    int _objectiveType = LevelObjectiveTypes::ENTITY_TYPE;
    int _objectiveCount = 0;
    int _currentCount = 0;
    int _visualCount = 0;
    int _visualSteps = 0;
    int _lastChange = 0;
    bool _completed = false;
    bool _needsVisualUpdate = false;
};

using ObjectivePtr = std::shared_ptr<LevelObjectiveVO>;
