// After a won level: a friend was overtaken on the map, or beaten in the level. Both can be told to all.
#pragma once

#include "game/top/TopFriendsDialog.h"
#include "player/DialogRequests.h"

class OvertakeFriendDialog : public DialogFor<OvertakeFriend> {
public:
    OvertakeFriendDialog() { setViewClassName("PopupsPack_2.PopupFriendOvertaking"); }

private:
    void assignView() override;
    void updateTexts() override;
};

class BeatFriendRecordDialog : public DialogFor<BeatFriendRecord, TopFriendsDialog> {
public:
    BeatFriendRecordDialog() { setViewClassName("PopupsPack_2.PopupBeatRecord"); }

private:
    int level() const override { return arguments().level; }
    void fillFriends(TopFriendsList& list) override;
    void assignView() override;
    void updateTexts() override;
    std::string userID(size_t place) const; // "" where nobody stands there
};
