// What a board, a goal, a boss and a played action could also hold and do, although nothing in the game asks
// for it.
#pragma once

#include "match3/actions/FieldAction.h"
#include "match3/board/GameFieldModel.h"
#include "match3/board/level/BossLevelModel.h"

class SpareBoard : public GameFieldModel {
public:
    using GameFieldModel::GameFieldModel;

    std::string id_bonus;
    int bordeWidth = 0;
    int bordeHeight = 0;
    std::vector<GemPtr> matchEntities;
    bool isBlocked = false;

    // What this board says of its level: its type, its lesson or its texts. The level itself and other boards
    // keep theirs.
    void changeLevel(const std::function<void(FieldEditorVO&)>& change);
    void updateGravity(std::span<const int> gravity); // one direction for each cell, row by row

private:
    std::vector<std::shared_ptr<const FieldEditorVO>>
        _earlierLevels; // what stands on the board refers to them
};

class SpareGoal : public LevelObjectiveVO {
public:
    using LevelObjectiveVO::LevelObjectiveVO;

    // Where a reward starts from, and how the goal is presented.
    double rewardFromX = 0;
    double rewardFromY = 0;
    std::string label, icon, source;

    bool isThorn() const;
    Json serialize() const;
};

class SpareBoss : public BossLevelModel {
public:
    using BossLevelModel::BossLevelModel;

    // Without telling anybody.
    void setCooldown(int turns) { _cooldown = turns; }
    void setCooldownCounter(int turns) { _cooldownCounter = turns; }
};

struct SpareAction : FieldAction {
    GemPtr transformedGem;   // what a gem turns into
    std::string boosterType; // the id of a booster that was used
};
