// Between the game and its server: knows who plays, puts the common keys around each request, keeps the
// player's save on this device and brings it together with the server's. A guest, and whoever has lost the
// connection, is answered from that save.
#pragma once

#include "server/GameServerQueue.h"
#include "server/MobileConfigVO.h"
#include "server/OfflineGameModel.h"

class GameServerManager : public EventDispatcher {
public:
    static constexpr const char* LOG = "GameServerManager";
    static constexpr Event<Json> SAVE_UPDATED{"mobile_gamesave_updated"}; // the whole save
    static constexpr const char* PROFILE = "profile"; // the section of a save with coins, lives and level
    // What the store's products bring beside their coins: {"coins_pack_135": [{"type", "count", "id"}]}.
    static constexpr Event<Json> REAL_PACK_BONUS{"real_pack_bonus"};

    // {"data": {...}} or {"error": ...}
    using Done = std::function<void(const Json& response)>;

    explicit GameServerManager(MobileConfigVO config);
    ~GameServerManager() override;

    const MobileConfigVO& config() const { return _config; }

    // Logs in as a user of a network, or with "no" as a guest. The answer holds all that belongs to the
    // player; without a connection it is the save. It is dropped when somebody else logs in before it comes.
    void authorize(const std::string& network, const std::string& socialID, Done done);
    // Of the last login that has ended, "no" for a guest and empty before the first.
    const std::string& socialNetworkCodeAuthorized() const { return _authorizedNetwork; }
    bool isGuest() const { return _network == "no"; }
    const std::string& socialID() const { return _socialID; }

    // ServerConnection calls these for the whole game. Done comes exactly once.
    void sendRequestToSocialServer(const std::string& method, const Json& parameters, Done done);
    void sendRequestToMobileServer(const std::string& method, const Json& parameters, Done done);
    void setCryptKey(std::string key);

    // Sent when the game is online again, unless cancelled before. A guest needs none of it.
    void addPendingRequest(std::string method, const Json& parameters, Done done = nullptr);
    void cancelPendingRequest(std::string_view method);

    // The save of whoever plays; made when there is none.
    const Json& getOfflineSave();
    // Takes over each section of `sections`. With `update` everybody is told what the save holds now.
    void saveOfflineSave(const Json& sections, bool flush = false, bool update = true);
    // It is on the disk before this returns, and the server hears of it as soon as it can.
    void saveOfflineSaveAndSync(Json sections);
    OfflineGameModel& offlineGameModel() { return _saves; }

    // Of records {level, score, stars}. They are the player's from now on, whatever happens before the server
    // hears of them.
    void keepWin(const Json& levels);

    // A guest's save and the one the server keeps become one: `rewrite` makes it ours, `reset` a new one.
    void synchronize(std::function<void(bool success)> done = nullptr, bool rewrite = false,
                     bool reset = false);
    // Sends what was played without a connection. False when there is nothing to send, or no connection.
    bool syncOnline();

    std::function<void(const std::string& method, bool isWaiting)>& onLongWait() { return _queue.onLongWait; }

protected:
    // What the server would have said, made from the save and changing it.
    virtual Json emulate(const std::string& method, const Json& parameters, Json& save) = 0;
    virtual void countLives(Json& save) = 0; // gives those that have come back with time
    virtual void onNewOfflineSaveCreated(Json& save) = 0;

private:
    struct Pending;

    void openSave();
    void send(const std::string& method, std::string url, Json parameters, GameServerQueue::Done done);
    HttpValues formOf(const Json& parameters) const;

    Json answerOffline(const std::string& method, const Json& parameters);
    void takeAnswer(Json& response);
    void keepUnsentWins(Json& data, Json& unsent);
    void forgetSent(const Json& levels);

    void internetChanged();
    void sendPending();
    void tellSave();
    void synchronizeSoon();
    void mergeGuestSave(Json theirs);

    MobileConfigVO _config;
    OfflineGameModel _saves;
    GameServerQueue _queue;
    std::string _network = "no", _socialID, _authorizedNetwork;
    int _player = 0; // counts the logins: what one asked for does not reach the next
    std::string _sessionKey, _cryptKey;
    std::string _instance; // tells this run of the game from all others
    int64_t _requestNumber = 0;
    std::vector<std::shared_ptr<Pending>> _pending;
    bool _isMobileAuthorized = false;
    CallId _syncTimer = 0;
    Listener _internetListener;
    Alive _alive;
};
