// Asks the player to rate the game at a happy moment: after ten wins at the earliest, when the last one was
// narrow, long awaited or one of many, or when the wheel of fortune was kind.
#pragma once

#include "platform/basics/Event.h"

#include <optional>
#include <vector>

class Mobile;
class SystemManager;

class RateGameController {
public:
    static constexpr const char* LOG = "RATE";

    struct Rule {
        int levelRequiredToShowDialog = 11;
        int conditionLoseCount = 2, conditionWinCount = 3;
        std::pair<int, int> conditionMovesRemain{1, 5}; // a win with so many moves left was narrow
        int registeredTimeSecondsRequired = 86400;
        std::optional<int> shortcutLevel; // winning it counts as much as all the wins that are required
    };
    // This game asks a little sooner than the usual rule does.
    static Rule ownRule() {
        return {.levelRequiredToShowDialog = 10, .conditionMovesRemain = {0, 5}, .shortcutLevel = 10};
    }

    // The player, the game and the wheel must be registered before.
    RateGameController(SystemManager& systemManager, Rule rule);

    void onGameWin(int level, int countAfterWin);
    void onGameLose();

    // Called by the dialog.
    void playerRated() { _playerRated = true; } // nothing more is asked in this run
    void showRateBox();                         // the game's page in the store
    void onCloseRateDialog();                   // from now on the next ten wins are counted

private:
    void wheelRolled();
    void showRateGameDialog(const char* reason);
    bool hasPlayedEnough() const;

    SystemManager& _systemManager;
    Mobile& _mobile;
    const Rule _rule;
    int _winCounter = 0;  // in a row
    int _loseCounter = 0; // since the player was asked
    bool _playerRated = false;
    std::vector<Listener> _listeners;
};
