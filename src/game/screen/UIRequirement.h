// One goal on the game screen: its picture and how much of it is there. What was collected flies here.
#pragma once

#include "framework/components/Component.h"
#include "match3/board/level/LevelObjectiveVO.h"
#include "resource/AssetManagerExt.h"

class UIRequirement : public Component {
public:
    // A goal of a boss level shows no count.
    UIRequirement(ObjectivePtr objective, Pack pictures, bool isOfBoss);

    void setFlyPosition();

private:
    void assignView() override;
    void unassignView() override;
    void showCount();

    const ObjectivePtr _objective;
    const Pack _pictures;
    const bool _isOfBoss;
    std::shared_ptr<DisplayObject> _picture;
};
