// Between the game and its server: decides who answers a request. A guest, and whoever has lost the
// connection, is answered from the save, which the server gets when it can be reached.
#pragma once

#include "server/GuestSynchronizer.h"
#include "server/PlayerSynchronizer.h"

class GameServerManager : public EventDispatcher {
public:
    static constexpr const char* LOG = "GameServerManager";
    static constexpr const char* PROFILE = "profile"; // the section of a save with coins, lives and level
    static constexpr Event<Json> SAVE_UPDATED{"mobile_gamesave_updated"}; // the whole save
    static constexpr Event<Json> REAL_PACK_BONUS = DeviceIntroduction::REAL_PACK_BONUS;
    // The server has let in a player who was answered from the save so far, or has refused them.
    static constexpr Event<Json> SESSION_OPENED = ServerSession::OPENED_LATE;
    static constexpr Event<std::string> SESSION_REFUSED = ServerSession::REFUSED_LATE;
    static constexpr Event<> SYNCHRONIZED = PlayerSynchronizer::SYNCHRONIZED;

    // {"data": {...}} or {"error": ...}
    using Done = std::function<void(const Json& response)>;

    explicit GameServerManager(MobileConfigVO config);
    ~GameServerManager() override;

    const MobileConfigVO& config() const { return _config; }
    GameServerQueue& queue() { return _transport.queue(); }

    // The answer holds all that belongs to the player; without a connection it is the save. It is dropped
    // when somebody else logs in before it comes.
    void authorize(ServerLogin login, Done done);
    void authorize(const std::string& network, const std::string& socialID, Done done) {
        authorize({network, socialID}, std::move(done));
    }
    // The same player sends "auth" again, with these friends.
    void authorizeAgain(std::vector<std::string> friendIDs, std::function<void()> done) {
        _session.openAgain(std::move(friendIDs), std::move(done));
    }
    // What the server knows of the player and their friends is asked for anew, where the game has known it
    // for so long. Everybody is told.
    void refresh(int64_t seconds) { _session.refresh(seconds); }
    bool isRefreshing() const { return _session.isRefreshing(); }
    // Of the last login that has ended, "no" for a guest and empty before the first.
    const std::string& socialNetworkCodeAuthorized() const { return _authorizedNetwork; }
    bool isGuest() const { return _session.isGuest(); }
    const std::string& socialID() const { return _transport.socialID(); }
    const PlayerID& player() { return _books.current().player(); }
    // What is guarded by this ends when another account logs in: nothing that one player has begun, chosen or
    // won reaches the next.
    const Alive& whilePlaying() const { return _whilePlaying; }

    // ServerConnection calls these for the whole game. Done comes exactly once.
    void sendRequestToSocialServer(const std::string& method, const Json& parameters, Done done);
    void sendRequestToMobileServer(const std::string& method, const Json& parameters, Done done);
    // To the address that checks the store's receipts; the game never answers this one itself.
    void verifyPurchase(const Json& parameters, Done done);
    void setCryptKey(std::string key) { _transport.setCryptKey(std::move(key)); }

    // The save of whoever plays; made when there is none.
    const Json& getOfflineSave() { return book().save(); }
    Json getGameSaveData() { return book().now(); } // a copy whose lives and time are those of this moment
    OfflineGameModel& offlineGameModel() { return _books.files(); }
    // Takes over each section of `sections`, of which the server need not hear. With `update` everybody is
    // told what the save holds now.
    void saveOfflineSave(const Json& sections, bool flush = false, bool update = true);
    // For what the game gives by itself. It is written at once, everybody is told, and the server hears of it
    // as soon as it can, if it is in a section that SaveChange knows.
    void change(const std::function<void(SaveEditor& save)>& edit);
    void saveOfflineSaveAndSync(const Json& sections); // the same for whole sections
    // For what a player gets once: the goods of an order, a present. Whoever gives them may forget it when
    // this is true: then they are on the disk. Else nothing has changed. The player need not be there.
    bool give(const std::string& once, const std::function<void(SaveEditor& save)>& edit,
              const PlayerID& player);
    bool give(const std::string& once, const std::function<void(SaveEditor& save)>& edit) {
        return give(once, edit, player());
    }
    bool hasGot(const std::string& once) { return book().hasGot(once); }
    bool hasGot(const std::string& once, const PlayerID& player) { return _books.of(player).hasGot(once); }
    // The server has it, too, so it outlives this phone. At once where the player has no server.
    bool isKept(const std::string& once, const PlayerID& player);
    // A win is the player's from the moment when the goals are reached. These are the values of the
    // "level/end" that is to follow.
    void keepWin(const Json& parameters);
    void setShopItems(const Json& records) { _books.setShopItems(records); } // what is sold from the save

    // A guest's save and the one the server keeps become one: `rewrite` makes it ours, `reset` a new one.
    void synchronize(std::function<void(bool success)> done = nullptr, bool rewrite = false,
                     bool reset = false) {
        _guest.synchronize(std::move(done), rewrite, reset);
    }
    // Sends what the server doesn't know yet.
    void syncOnline() { _account.synchronize(); }

protected:
    // What the server would have said, made from the save and changing it.
    virtual Json emulate(const std::string& method, const Json& parameters, SaveEditor& save) = 0;

private:
    SaveBook& book() { return _books.current(); }

    // When a player asked for something, by the clock that nobody can set and by that of the save.
    struct Moment {
        int64_t uptime, time;
    };
    void send(const std::string& method, const Json& parameters, Done done, const std::string& number,
              Moment asked, bool mayWait = true);
    void sendLetter(const std::string& method, const Json& parameters, Done done, const std::string& number,
                    double pause = 0);
    int64_t timeOf(Moment asked);
    std::string enterResult(const std::string& method, const Json& parameters);
    void sendTo(const std::string& url, const std::string& method, const Json& parameters, Done done);
    Json answerFromSave(const std::string& method, const Json& parameters, const std::string& number = "",
                        int64_t askedAt = 0, bool mayBeHeard = false);
    void internetChanged();
    void synchronizeSoon();
    void tellSave();

    MobileConfigVO _config;
    SaveBooks _books;
    GameServerTransport _transport;
    DeviceIntroduction _device;
    ServerSession _session;
    GuestSynchronizer _guest;
    PlayerSynchronizer _account;
    std::string _authorizedNetwork;
    bool _isLoggingIn = false;
    Alive _whilePlaying, _alive;
    // A win that was kept, whose level has not ended yet: the number of the request that will tell of it.
    struct {
        int level = 0;
        std::string number;
    } _win;
    std::vector<Listener> _listeners;
};
