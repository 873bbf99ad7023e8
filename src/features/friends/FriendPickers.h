// The dialogs in which the player chooses friends: to invite, and to ask for lives or presents. Each stays
// open until the player closes it.
#pragma once

#include "features/friends/FriendPicker.h"
#include "player/DialogRequests.h"

// The three dialogs in this header differ only in their view, in the Purpose they hand to
// FriendPicker and in the few hooks they override. Behaviour common to all of them belongs in that
// base.
class InviteFriendDialog : public DialogFor<InviteFriends, FriendPicker> {
public:
    InviteFriendDialog() { setViewClassName("PopupsPack_2.PopupInviteFriends"); }

private:
    Purpose purpose() const override { return {RequestType::INVITE, "friend_2", "invite_text_1"}; }
    // The friend comes from the request the dialog was shown with, so whoever opens the dialog
    // decides it.
    std::string firstFriendID() const override { return arguments().friendID; }
    void hideStart() override;
};

class AskLifeFriendDialog : public DialogFor<AskLives, FriendPicker> {
public:
    AskLifeFriendDialog() { setViewClassName("PopupsPack_2.PopupAskLifes"); }

private:
    Purpose purpose() const override { return {RequestType::LIFE_ASK, "ask_life_friends", "ask_life_tex_1"}; }
    std::string firstFriendID() const override { return arguments().friendID; }
    void assignView() override;
    void updateTexts() override;
};

// NotEnoughResourcesDialog::ask() opens this one with a request whose `next` is HeroSkills for the
// same hero, which keeps the way back to the skills.
class AskResourceFriendDialog : public DialogFor<AskResources, FriendPicker> {
public:
    AskResourceFriendDialog() { setViewClassName("PopupsPack_2.PopupAskResources"); }

private:
    Purpose purpose() const override {
        return {RequestType::RESOURCE_ASK, "ask_gift_from_friend", "ask_resorces"};
    }
    std::string firstFriendID() const override { return arguments().friendID; }
    void hideStart() override;
};
