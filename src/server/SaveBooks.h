// The books of all who have played on this device, and what moves from the guest's to that of an account.
#pragma once

#include "server/SaveBook.h"

#include <map>

class SaveBooks {
public:
    explicit SaveBooks(std::string salt);

    OfflineGameModel& files() { return _files; }
    void setShopItems(const Json& records); // each replaces the known item of its type and id

    SaveBook& of(const PlayerID& player);
    SaveBook& guest() { return of({}); }
    SaveBook& current() { return _current ? *_current : guest(); } // of whoever plays
    void open(const PlayerID& player);

    // What a player gets once, whoever plays now. What comes late to a guest whose belongings have moved to
    // the account that plays now follows them.
    bool give(const std::string& once, const SaveBook::Edit& edit, const PlayerID& player);
    // The server has it, wherever it went.
    bool isConfirmed(const std::string& once, const PlayerID& player);
    // Whoever connects an account that has won nothing yet goes on with all that this phone's guest has. What
    // can be spent leaves the guest.
    void bringGuestsBelongings();
    // The guest's server must not hear yet of what has left: until that of the account has it, a lost phone
    // would take it along. After a day it does, because the account may never play here again.
    bool isMoving();

private:
    bool isParcelOnItsWay();
    void deliverParcel();
    bool isUntold(const Json& parcel); // by the account that has got it

    OfflineGameModel _files;
    std::unique_ptr<Json> _shopItems;
    std::map<PlayerID, std::unique_ptr<SaveBook>> _books;
    SaveBook* _current = nullptr;
};
