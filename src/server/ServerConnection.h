// Asks the game server, and hands out what it says:
//
//     server->apiRequest("level/gettop", {{"id", 7}}, _alive.guard([this](const ServerAnswer& answer) {
//         if (answer.ok())
//             showTop(answer.data);
//     }));
//
// Whatever part of an answer a feature has registered for reaches it as an event before that callback runs,
// whoever had asked:
//
//     static constexpr Event<Json> HEROES_CHANGE{"heroes_change"};
//     server->registerServiceEvent("heroes", HEROES_CHANGE);
//     _heroesListener = server->on(HEROES_CHANGE, [this](const Json& heroes) { take(heroes); });
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <map>
#include <string>

class GameServerManager;

// It stands only during the call; whoever needs `data` later keeps a copy.
struct ServerAnswer {
    const Json& data;        // an object, empty after an error
    std::string error;       // such as "no life"; empty when all went well
    bool isEmulated = false; // the game answered itself, from the save on this device

    bool ok() const { return error.empty(); }
};

class ServerConnection : public EventDispatcher {
public:
    static constexpr const char* LOG = "ServerConnection";
    static constexpr Event<> DUBLICATE_GAME{"eventDublicateGameTab"};

    using Callback = std::function<void(const ServerAnswer& answer)>;

    explicit ServerConnection(std::shared_ptr<GameServerManager> gameServerManager);

    // Calls back exactly once: a guest before this returns, anybody else when the server has answered or has
    // failed to. Who is asked for is known; "social_id" may be left out.
    void apiRequest(std::string_view method, const Json& parameters, Callback callback = nullptr);
    // Of the server that all phones share, whatever the player's network.
    void mobileApiRequest(std::string_view method, const Json& parameters, Callback callback = nullptr);

    void registerServiceEvent(std::string_view section, Event<Json> event);
    // Tells everybody what a save or an answer holds.
    void dispatchSections(Json data); // a listener may change the save that it came from

    // The same player has started a second game. This one asks nothing more.
    void duplicateGameStarted();
    // With the other part of the key, from the configuration, requests are scrambled where that is allowed.
    void setCryptKey(const std::string& keyPart);

    GameServerManager& gameServerManager() const { return *_manager; }

private:
    void answered(std::string_view method, const Json& response, const Callback& callback);

    std::shared_ptr<GameServerManager> _manager;
    std::map<std::string, Event<Json>, std::less<>> _sections;
    bool _isDuplicate = false;
    Alive _alive;
};
