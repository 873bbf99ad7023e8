// What support needs to know when a player asks for help: which game on which device, who plays it, and how
// far they are. It goes with their mail and with reports of errors, and never into the log.
#pragma once

#include "platform/basics/Json.h"

#include <string>

class SystemManager;

class SupportData {
public:
    // `startHeader`: the build and the device, as the log of this run begins.
    SupportData(SystemManager& systemManager, std::string startHeader)
        : _systemManager(systemManager),
          _bottomLogData(std::move(startHeader)) {}

    // Stands beneath every log that is sent.
    const std::string& bottomLogData() const { return _bottomLogData; }
    void supportCalled(); // adds how far the player is now

    Json userData() const; // "user_id", "name", "lang" and so on
    // `logAddress`: where the log was uploaded to.
    std::string mailBody(const std::string& logAddress) const;

private:
    SystemManager& _systemManager;
    std::string _bottomLogData;
};
