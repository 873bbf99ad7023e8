// The book of what a player has: what the server said last, with an entry on top for each deed that it has
// not confirmed. An answer replaces what lies under the entries and never an entry, so it doesn't matter
// whether it comes late, twice or not at all.
#pragma once

#include "server/OfflineGameModel.h"
#include "server/Timestamp.h"
#include "server/offline/SaveEditor.h"

#include <set>

// One account on this device: a network's player, or the guest.
struct PlayerID {
    std::string network = "no", socialID;

    bool operator==(const PlayerID&) const = default;
};

class SaveBook {
public:
    static constexpr const char* GUEST = "no";

    using Edit = std::function<void(SaveEditor&)>;

    explicit SaveBook(std::string salt);
    ~SaveBook();

    OfflineGameModel& files() { return _files; }
    void setShopItems(const Json& records); // each replaces the known item of its type and id

    // From now on this player's save is meant. Each account finds its own again. False for one of
    // whom no server has told anything here.
    bool open(PlayerID player);
    bool isGuest() const { return _file == GUEST; }
    const PlayerID& player() const { return _player; }
    int64_t time() const { return Timestamp::timeOf(_player.network); } // by which this save counts
    const Json& save(); // what the player sees; made when there is none
    Json now();         // a copy whose lives and time are those of this moment

    // A deed, which the server may not know. The entry is written together with what it tells of. `number` is
    // that of a request that nobody has answered; another entry of that number is taken back first. Where
    // a server may have heard of the request, it is told also when nothing has changed here.
    void enter(const Edit& edit, const std::string& number = "", bool flush = false, bool mayBeHeard = false);
    // What the player gets once, such as an order's goods, whoever plays now. True when it is on the disk,
    // now or since an earlier call; else nothing has changed. What comes late to a guest whose belongings
    // have moved to the account that plays now follows them.
    bool give(const std::string& once, const Edit& edit, const PlayerID& player);
    bool hasGot(const std::string& once);
    // Whoever connects an account that has won nothing yet goes on with all that this phone's guest has,
    // once. What can be spent leaves the guest.
    void bringGuestsBelongings();
    // The guest's save, if the server doesn't know all of it.
    std::optional<Json> guestsNews();
    // What the server need not be told, such as a default of the game.
    void set(const Edit& edit, bool flush = false);

    // The server's word, and those entries that it has confirmed. `deed` is what it has done beside them.
    // `data` then holds, of each section that it names or changes, what the player sees.
    void take(Json& data, const std::vector<std::string>& confirmed = {}, const Edit& deed = nullptr);

    // They were made by a clock that was behind the server's by so many seconds.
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
    struct Letter {
        Json save; // with its entries
        std::vector<std::string> numbers;
    };
    Letter letter();

private:
    struct Page;

    std::string fileOf(const PlayerID& player);
    Json load(const std::string& file);
    SaveEditor editorOf(Json& save) const { return editorOf(save, _player.network); }
    SaveEditor editorOf(Json& save, const std::string& network) const;
    bool store(const std::string& file, Page page, bool flush);
    void addEntry(Page& page, const Json& before, Json entry, bool mayBeHeard = false);
    bool enterOnce(const std::string& once, const Edit& edit, const PlayerID& player);
    void addParcel(SaveEditor& guest, const std::string& once, Json belongings) const;
    void deliverParcel();
    Json entriesToSend();

    OfflineGameModel _files;
    PlayerID _player;
    std::string _file = GUEST;
    std::unique_ptr<Json> _shopItems;
    std::string _run; // tells this run of the game from all others
    int _count = 0;
    // A guest's changes are one entry until it is sent, because nobody else plays with that save.
    std::string _open, _heldBack;
    // Entries and requests of which the server may have heard, and those that the save it told last counts.
    std::set<std::string> _told, _counted;
};
