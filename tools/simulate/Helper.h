// A booster or a hero's skill in the hands of chance: what it is and what it hits follows from a number
// alone. It needs no finger and shows nothing of its own.
#pragma once

#include "match3/turn/BaseBoosterCommand.h"
#include "platform/basics/Random.h"

class Helper : public BaseBoosterCommand {
public:
    explicit Helper(uint64_t seed) : _random(seed), _kind(static_cast<Kind>(_random.below(KIND_COUNT))) {}

    const char* kind() const;

private:
    // The boosters, in the order of their table, and then the skills.
    enum Kind { BOW, MIRROR, LAMP, CROSS, EXCHANGE, THREE_GEMS, NEW_CELL, CHAIN, KIND_COUNT };

    void executeExt() override;
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    CellModel* chooseCell();
    void use(CellModel& aim);
    void exchange();
    void drawChain(CellModel& start);

    Random _random;
    Kind _kind;
};
