// Brings the guest's save together with the one that the server keeps for this device.
#pragma once

#include "server/GameServerTransport.h"
#include "server/SaveBook.h"

class GuestSynchronizer : public EventDispatcher {
public:
    static constexpr Event<> MERGED{"guestSaveMerged"}; // the save has changed
    // What the store's products bring beside their coins: {"coins_pack_135": [{"type", "count", "id"}]}.
    static constexpr Event<Json> REAL_PACK_BONUS{"real_pack_bonus"};

    GuestSynchronizer(GameServerTransport& transport, SaveBook& book) : _transport(transport), _book(book) {}

    // `rewrite` makes the server take ours as it is, `reset` makes it forget its own.
    void synchronize(std::function<void(bool success)> done, bool rewrite, bool reset);
    void synchronizeSoon(); // together with whatever else changes in the next seconds
    void sendForLater();    // before somebody else plays; the answer is of no use then
    // Once in a run the server hears of the device, whoever plays, and tells the packs' bonuses.
    void introduceDevice();

private:
    void merge(Json theirs);

    GameServerTransport& _transport;
    SaveBook& _book;
    enum class Introduction { NONE, ON_ITS_WAY, DONE } _introduction = Introduction::NONE;
    static constexpr double GATHER_SECONDS = 3, LONGEST_SECONDS = 300;
    double _pause = GATHER_SECONDS;
    CallId _timer = 0;
    Alive _alive;
};
