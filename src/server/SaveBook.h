// What one player has: what the server said last, with an entry on top for each deed that it has not
// confirmed. An answer replaces what lies under the entries and never an entry, so it doesn't matter whether
// it comes late, twice or not at all. Guests are players like all others.
#pragma once

#include "core/config/Device.h"
#include "server/OfflineGameModel.h"
#include "server/Timestamp.h"
#include "server/offline/SaveEditor.h"

#include <set>

// One account on this device: a network's player, or the guest.
struct PlayerID {
    std::string network = SocialNetwork::NO, socialID;

    auto operator<=>(const PlayerID&) const = default;
};

class SaveBook {
public:
    static constexpr const char* GUEST = SocialNetwork::NO; // whose save has this name, too

    using Edit = std::function<void(SaveEditor&)>;

    // `shopItems` are what is sold from the save.
    SaveBook(OfflineGameModel& files, PlayerID player, const Json& shopItems);

    const PlayerID& player() const { return _player; }
    bool isGuest() const { return _player.network == GUEST; }
    int64_t time() const { return Timestamp::timeOf(_player.network); } // by which this save counts
    bool isKnownToServer() { return save().contains("time"); }          // it has told something of it here
    const Json& save(); // what the player sees; made when there is none
    Json now();         // a copy whose lives and time are those of this moment

    // A deed, which the server may not know. The entry is written together with what it tells of. `number` is
    // that of a request that nobody has answered; another entry of that number is taken back first. Where
    // a server may have heard of the request, it is told also when nothing has changed here.
    void enter(const Edit& edit, const std::string& number = "", bool flush = false, bool mayBeHeard = false);
    // What the player gets once, such as an order's goods. True when it is on the disk, now or since an
    // earlier call; else nothing has changed.
    bool give(const std::string& once, const Edit& edit);
    bool hasGot(const std::string& once);
    bool isConfirmed(const std::string& once); // the server has it, too
    // What the server need not be told, such as a default of the game.
    void set(const Edit& edit, bool flush = false);

    // The server's word, and those entries that it has confirmed. `deed` is what it has done beside them.
    // `data` then holds, of each section that it names or changes, what the player sees.
    void take(Json& data, const std::vector<std::string>& confirmed = {}, const Edit& deed = nullptr);

    // The server has told the time, and this run's clock was behind it by so many seconds. An entry of an
    // earlier run is right where the server had told the time in that run.
    void postponeEntries(int64_t seconds);

    // The server has done what this request asked, and the save that it told last counts it.
    bool isCounted(const std::string& number) const { return _counted.contains(number); }

    // The entries that the server is to hear of. One that is held back is still being made.
    bool isBehind();
    void holdBack(std::string number) { _heldBack = std::move(number); }
    void release(const std::string& number) {
        if (_heldBack == number)
            _heldBack.clear();
    }
    // The oldest entries that it has not confirmed, no more than a server remembers, and the save that counts
    // just these.
    struct Letter {
        Json save; // with its entries
        std::vector<std::string> numbers;
    };
    Letter letter();

private:
    struct Page;
    struct Settled {
        bool isDeedCounted = false; // the one that the answer is about
        // The answer's numbers may count a deed that the server was told of and has not confirmed. With that
        // deed's entry on top it would count twice.
        bool isInDoubt = false;
    };

    SaveEditor editorOf(Json& save) const;
    bool store(Page page, bool flush);
    void addEntry(Page& page, const Json& before, Json entry, bool isTold);
    Settled settle(Page& page, Json& known, Json& data, const std::vector<std::string>& confirmed);
    bool joinsLast(const Page& page, const Json& entry, const Json& change) const;
    bool isByThisClock(const Json& entry) const;
    std::string newNumber();

    OfflineGameModel& _files;
    const PlayerID _player;
    const std::string _file;
    const Json& _shopItems;
    const std::string _run; // tells this run of the game from all others
    int _count = 0;
    std::string _heldBack;
    std::set<std::string>
        _counted; // the entries and requests that the save counts which the server told last
};
