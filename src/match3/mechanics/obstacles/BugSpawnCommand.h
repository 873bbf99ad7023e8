// Turns gems on the spawns of bugs into bugs, when it is time or too few are there.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"

class BugSpawnCommand : public BaseGameCommand {
protected:
    // Completes with whether any bug was born.
    void executeExt() override { commandComplete(spawnBugs()); }

private:
    bool spawnBugs();
};
