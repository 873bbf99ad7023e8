// Asks the player to rate the game at a happy moment: after ten wins at the earliest, when the last one was
// narrow, long awaited or one of many, or when the wheel of fortune was kind.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <vector>

class RateService;
class SystemManager;

class RateGameController {
public:
    static constexpr const char* LOG = "RATE";
    static constexpr int FIRST_LEVEL = 10, ACTIONS_REQUIRED = 10;

    // The player, the game and the wheel must be registered before.
    explicit RateGameController(SystemManager& systemManager);

    // Called by the dialog.
    void playerRated() { _playerRated = true; } // nothing more is asked in this run
    void showRateBox();                         // the game's page in the store
    void onCloseRateDialog();                   // from now on the next ten wins are counted

private:
    void onGameWin(const Json& game);
    void onGameLose();
    void wheelRolled();
    bool mayAsk(); // and then counts anew
    bool isPatientEnough() const;

    SystemManager& _systemManager;
    RateService& _rating;
    int _winCounter = 0;  // in a row
    int _loseCounter = 0; // since the player was asked
    bool _playerRated = false, _isWaitingForMap = false;
    std::vector<Listener> _listeners;
};
