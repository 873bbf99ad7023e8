// The game comes with its first locations. The rest is fetched while the player plays: over Wi-Fi by itself,
// over any network when the player asks for it.
#pragma once

#include "resource/AssetsDownload.h"

#include <deque>

class MobileBackloadAssetsUpdater : public EventDispatcher {
public:
    static constexpr const char *LOG = "LOG", *FOLDER = "content/";

    struct Count {
        int totalAssets = 0, loadedAssets = 0;
    };
    static constexpr Event<Count> LOADING_COMPLETE{"loading_complete"}; // after each file
    static constexpr Event<Json> CONTENT_COMPLETE{"contentComplete"};   // with all locations there are now
    // The server keeps failing. The player's wish, or the next level won, starts it again.
    static constexpr Event<> LOADING_FAILED{"loadingFailed"};
    // "START" and "FINISHED", for the statistics.
    static constexpr Event<std::string> LOAD_STEP{"contentLoadStep"};

    static MobileBackloadAssetsUpdater& getInstance();

    static bool isBaseContentUsed(); // the rest is not there yet
    static bool isBaseContentKnown();
    static void setIsBaseContentUsed(bool isUsed);
    // Puts the rest into place once all of it has arrived, also where an earlier run was killed while it did.
    static bool takeRest();

    // Gets ready; what decides is the first level won. `forced`: the player asked, so it starts at once.
    void initializeAndStart(bool forced = false);
    void mapUpdated();  // after every level won
    void stopLoading(); // the player asks no longer: after the file under way it goes on only over Wi-Fi
    // When all is there, and something of it was found damaged. False where that waits for the next start.
    bool fetchDamaged();

    bool loadingStarted() const { return _state == State::LOADING || _state == State::PAUSED; }
    // False without a network or the server's address, and after the server has kept failing.
    bool canLoad() const;
    int loadingCountTotal() const { return _count.totalAssets; }
    int loadingCount() const { return _count.loadedAssets; }

private:
    enum class State : uint8_t {
        IDLE,
        ARMED,   // until the next level is won
        WAITING, // for a network that it may use
        LOADING, // the list of all content, and then one file after the other
        PAUSED,  // for a moment after a failure, before it tries again
        COMPLETE,
    };

    void start();
    void checkConnection();
    bool isAllowed() const;
    void goOn();
    void loadList();
    void compare(VersionRecord record, std::vector<VersionLoader::Missing> missing);
    void loadFile();
    void fileDone(bool success);
    void tryAgainOrGiveUp();
    void giveUpForNow();
    void giveUp(State next);
    void stopWatching();
    void finish();
    void takeAll();

    VersionLoader _versionLoader;
    AssetsDownload _download{FOLDER, 1, 3}; // between tries it waits for a network that it may use
    VersionRecord _record;
    std::deque<VersionLoader::Missing> _files;
    Count _count;
    State _state = State::IDLE;
    bool _isForced = false, _hasGivenUp = false;
    int _failures = 0; // in a row
    Listener _internetListener;
    CallId _poll = 0;
    Alive _alive;
};
