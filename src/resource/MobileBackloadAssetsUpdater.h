// The game comes with its first locations. The rest is fetched while the player plays: over Wi-Fi by itself,
// over any network when the player asks for it.
#pragma once

#include "core/net/URLRequester.h"
#include "resource/PendingAssets.h"
#include "resource/VersionLoader.h"

#include <deque>

class MobileBackloadAssetsUpdater : public EventDispatcher {
public:
    static constexpr const char* LOG = "LOG";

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
    static void setIsBaseContentUsed(bool isUsed);

    // Gets ready; what decides is the first level won. `forced`: the player asked, so it starts at once.
    void initializeAndStart(bool forced = false);
    void mapUpdated(int level); // after every level won
    void stopLoading();         // the player asked no longer: goes on only over Wi-Fi

    bool loadingStarted() const { return _state == State::FETCHING || _state == State::INTERRUPTED; }
    int loadingCountTotal() const { return _count.totalAssets; }
    int loadingCount() const { return _count.loadedAssets; }

private:
    enum class State : uint8_t {
        IDLE,
        ARMED,       // until the next level is won
        WAITING,     // for a network that it may use
        COMPARING,   // the list of all content is on its way
        FETCHING,    // one file after the other
        STOPPING,    // the file under way is the last one for now
        INTERRUPTED, // offline; it goes on where it was
        COMPLETE,
    };

    void startCheck(bool isHeldBack);
    void checkConnection();
    bool isAllowed() const;
    void prepare();
    void listReceived(const HttpAnswer& answer);
    void compare(VersionRecord record);
    void startSilentLoading();
    void received(const HttpAnswer& answer);
    void stored(bool success);
    void fileDone(bool success);
    void tryAgainOrGiveUp(std::function<void()> again);
    void stopWatching();
    void finish();

    PendingAssets _pending{"content/"};
    VersionRecord _record;
    std::deque<VersionLoader::Missing> _files;
    Count _count;
    State _state = State::IDLE;
    bool _isForced = false;
    int _failures = 0; // in a row
    URLRequester _requester;
    Listener _internetListener;
    CallId _poll = 0;
    Alive _alive;
};
