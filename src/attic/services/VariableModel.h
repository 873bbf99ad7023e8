// What the game server remembers of the player beside the profile, by name.
#pragma once

#include "platform/basics/Event.h"

#include <map>
#include <string>

class SystemManager;

class VariableModel {
public:
    // The player must be registered before.
    explicit VariableModel(SystemManager& systemManager);

    std::string get(const std::string& name) const; // "" where there is none

private:
    std::map<std::string, std::string> _values;
    Listener _sectionListener, _playerListener;
};
