// Plays the combinations that a search found, one after another.
#pragma once

#include "match3/actions/FieldActionsModel.h"
#include "match3/mechanics/queue/BaseGameCommand.h"

#include <functional>
#include <utility>

class MatchEntitiesCombination : public BaseGameCommand {
public:
    // `collected` is told each combination when it starts.
    MatchEntitiesCombination(FieldActionsModel& actions,
                             std::function<void(const GemCombinationModel&)> collected)
        : _actions(actions),
          _collected(std::move(collected)) {}

protected:
    void executeExt() override;
    void destroyExt() override;

private:
    void playNext();
    void play(GemCombinationModel& combination, std::function<void()> released);

    FieldActionsModel& _actions;
    std::function<void(const GemCombinationModel&)> _collected;
    size_t _count = 0; // what is found later is not played
    size_t _next = 0;
};
