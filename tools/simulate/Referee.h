// Looks on while a level is played: no gem may go twice, and nobody may see more points than were won.
#pragma once

#include "match3/turn/LevelPlay.h"

#include <string>

class Referee : IFieldActionsPlayer {
public:
    explicit Referee(LevelPlay& play);
    ~Referee() override { _play.controller().fieldActions().setPlayer(nullptr); }

    // The first rule that was broken; empty while all were kept.
    std::string brokenRule() const;

private:
    void look(const GemCombinationModel& combination);
    void play(FieldAction& head, std::function<void()> released) override;
    void stop() override {}

    LevelPlay& _play;
    Listener _listener;
    int _scoreBefore;
    int _shown = 0;
    std::string _brokenRule;
};
