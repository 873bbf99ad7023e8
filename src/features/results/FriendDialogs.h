// After a won level: a friend was overtaken on the map, or beaten in the level. Both can be told to all.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class TopFriendsList;

class OvertakeFriendDialog : public DialogFor<OvertakeFriend> {
public:
    OvertakeFriendDialog() { setViewClassName("PopupsPack_2.PopupFriendOvertaking"); }

private:
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void updateTexts() override;
};

class BeatFriendRecordDialog : public DialogFor<BeatFriendRecord> {
public:
    BeatFriendRecordDialog() { setViewClassName("PopupsPack_2.PopupBeatRecord"); }

private:
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void updateTexts() override;
    void centerDialog() override;
    std::string userID(size_t place) const; // "" where nobody stands there

    std::shared_ptr<TopFriendsList> _friends;
};
