// Tells every statistics service what happens in the game:
//
//     Statistics::track(StatisticsEvents::LEVEL_UP, {{"levelUpName", "LevelUp 7"}});
//
// The player's level, coins and lives are added where an event has them and they are not given. Whatever goes
// wrong on the way, in a service or in the call, costs a line in the log and never the game.
#pragma once

#include "platform/basics/Json.h"
#include "statistics/StatisticsEvents.h"

#include <memory>
#include <string>

class StatisticsService {
public:
    virtual ~StatisticsService() = default;
    virtual void track(const std::string& event, const Json& fields) = 0;
};

class Statistics {
public:
    static constexpr const char* LOG = "Statistics";

    static void addService(std::shared_ptr<StatisticsService> service);

    static void track(const StatisticsEvent& event, Json fields);

    // A step on the way from the program's start to the first screen, and the seconds until then.
    static void trackLoadStarted(const std::string& step, int seconds);
    // The same for the web page around a browser build. A phone tells nobody.
    static void trackPreloadStep(const std::string& step);
    // Where the player is: "MISSION" in a level, else "GLOBAL_MAP", and "UNKNOWN" without a screen.
    static std::string getArea();
    // What the player has seen or pressed in a dialog.
    static void trackUIInteraction(const char* action, const char* type, const char* name,
                                   const char* location);
    // What a social network has said to a posting; one that failed is not counted.
    static void trackPostSent(const Json& result);
    static void trackInviteSent(const std::vector<std::string>& ids, const std::string& requestId,
                                const std::string& message);
    static void trackAskFor(const std::vector<std::string>& ids, const std::string& object,
                            const std::string& requestId);
    static void trackSendGift(const std::vector<std::string>& ids, const std::string& itemType,
                              const std::string& itemName, int amount);
    // The player has accepted what a friend had sent or asked for.
    static void trackGiftReceived(const std::string& senderID, const std::string& itemType,
                                  const std::string& itemName, int amount);
    static void trackMessageReceived(const std::string& senderID, const std::string& object,
                                     const std::string& id);
};
