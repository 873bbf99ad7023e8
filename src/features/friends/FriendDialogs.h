// The dialogs in which the player chooses friends: to invite, and to ask for lives or presents. Each stays
// open until the player closes it.
#pragma once

#include "features/friends/BaseFriendDialog.h"
#include "player/DialogRequests.h"

class InviteFriendDialog : public DialogFor<InviteFriends, BaseFriendDialog> {
public:
    InviteFriendDialog() { setViewClassName("PopupsPack_2.PopupInviteFriends"); }

private:
    Purpose purpose() const override;
    std::string firstFriendID() const override { return arguments().friendID; }
};

class AskLifeFriendDialog : public DialogFor<AskLives, BaseFriendDialog> {
public:
    AskLifeFriendDialog() { setViewClassName("PopupsPack_2.PopupAskLifes"); }

private:
    Purpose purpose() const override;
    std::string firstFriendID() const override { return arguments().friendID; }
    void assignView() override;
    void updateTexts() override;
    void pressSend() override;
    void pressSendAndShare();
    void pressPermission() override;
    void permissionAnswered(bool isGranted) override;
    void log(const std::string& step) const;
};

class AskResourceFriendDialog : public DialogFor<AskResources, BaseFriendDialog> {
public:
    AskResourceFriendDialog() { setViewClassName("PopupsPack_2.PopupAskResources"); }

private:
    Purpose purpose() const override;
    std::string firstFriendID() const override { return arguments().friendID; }
};
