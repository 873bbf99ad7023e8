// A dialog about a level, with the scores of friends beside it.
#pragma once

#include "framework/dialogs/Dialog.h"

class TopFriendsList;

class TopFriendsDialog : public Dialog {
public:
    // Whether it opens again after it has made room for an invitation of friends.
    virtual bool comesBack() const { return true; }

protected:
    virtual int level() const = 0;
    virtual void fillFriends(TopFriendsList& list); // with what the server knows of the level

    TopFriendsList& friends() const { return *_friends; }

private:
    void inviteFriends();
    void beginView() final;
    void showStart() final;
    void hideStart() final;
    void placeParts() final;

    std::shared_ptr<TopFriendsList> _friends;
};
