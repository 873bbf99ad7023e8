// A player with friends who stand on the map.
#pragma once

#include "framework/TestFramework.h"
#include "map/FriendListPanelController.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "server/offline/MobileServerManager.h"
#include "social/SmartViralQueueController.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

struct Befriended : testing::Test, TestFramework {
    Befriended() {
        // The two controllers that befriend() feeds must be registered before its first call:
        // PlayerController takes the friends, ServerConnection their levels.
        systemManager.registerController(
            std::make_shared<ServerConnection>(std::make_shared<MobileServerManager>(MobileConfigVO{})));
        systemManager.registerController(std::make_shared<PlayerController>(systemManager));
        systemManager.registerController(std::make_shared<LockController>(systemManager));
        systemManager.registerController(std::make_shared<SmartViralQueueController>(systemManager));
    }

    // Those who play stand at these levels; the others are called "a", "b" and so on.
    void befriend(const std::vector<int>& levels, int others) {
        // Three lists describe the same people: friends holds everybody, players the ids of those
        // who play, profiles their levels. After befriend({40, 12}, 1) the friends are "40", "12"
        // and "a", but only "40" and "12" are in the other two.
        Json friends = Json::array(), players = Json::array(), profiles = Json::array();
        for (int level : levels) {
            // The level serves as the id too, so that a list of ids reads as a list of levels. Two
            // equal levels would therefore give two friends with one id.
            const std::string id = std::to_string(level);
            friends.push_back({{"id", id}, {"first_name", id}});
            players.push_back(id);
            profiles.push_back({{"social_id", id}, {"level", level}});
        }
        // The ids are single letters counted from 'a', so ten others are "a" to "j"; more than 26
        // would run past "z".
        for (int i = 0; i < others; ++i)
            friends.push_back({{"id", std::string(1, char('a' + i))}, {"first_name", "Somebody"}});
        systemManager.getController<PlayerController>()->updateMeFromMobile(
            {{"friends", friends}, {"app_friend_ids", players}});
        systemManager.getController<ServerConnection>()->dispatchSections({{"friends", profiles}});
    }
};

// Ids are joined by spaces and an empty one becomes "-", so {"40", "a", ""} reads "40 a -". As
// even an empty id adds a character, text is empty only before the first.
inline std::string toText(const FriendListPanelController::Friends& friends) {
    std::string text;
    for (const std::string& id : friends)
        text += (text.empty() ? "" : " ") + (id.empty() ? "-" : id);
    return text;
}
