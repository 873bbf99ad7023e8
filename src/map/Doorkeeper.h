// Says how far the player has come, and where in the game they are. Whatever waits for its turn asks here,
// and what is open asks again when another player comes.
#pragma once

#include "framework/dialogs/ShowRequest.h"
#include "platform/basics/Event.h"

class SystemManager;

class Doorkeeper : public IDoorkeeper {
public:
    // The player, the heroes and the secret paths must be registered before.
    explicit Doorkeeper(SystemManager& systemManager);

    bool admits(const Needs& needs) const override;

private:
    bool isAt(Needs::Place place) const;
    bool hasHero(int heroID) const;

    SystemManager& _systemManager;
    Listener _playerListener;
};
