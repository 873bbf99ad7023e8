// Shows the player's friends, three at a time. The player finds them by name, chooses some or all, and sends
// them what the dialog is for.
#pragma once

#include "features/friends/FriendChoice.h"
#include "features/friends/FriendItemList.h"
#include "framework/dialogs/Dialog.h"

class Pager;
class SearchFriendText;

class BaseFriendDialog : public Dialog {
public:
    FriendItemList& friendItemList() { return *_list; } // while it has a view

protected:
    struct Purpose {
        RequestType type;
        std::string title;
        const char *description, *permissionText; // keys of texts
        const char* messageOfATap = "";           // where it is not the usual one
        ShowRequest next = {};                    // what was promised for afterwards
    };
    virtual Purpose purpose() const = 0;
    virtual std::string firstFriendID() const = 0;

    void beginShowing() override;
    void assignView() override;
    void unassignView() override;
    void updateTexts() override;
    void hideStart() override;

    virtual void pressSend();
    virtual void pressPermission();
    virtual void permissionAnswered(bool isGranted);

    // A button that needs somebody to be chosen.
    void attachSendButton(std::string_view path, std::function<void()> click);
    const FriendChoice::Friends& chosen() const { return _choice->chosen(); }
    // The buttons rest until the result of this is called.
    std::function<void(bool isSent)> beginSending();

private:
    void setUpPages();
    void showFriends(int page);
    void showChoice();
    void press(const std::string& friendID);

    std::optional<FriendChoice> _choice;
    std::optional<FriendItemList> _list;
    Pager* _pager = nullptr;
    SearchFriendText* _search = nullptr;
    ZButton* _checkAll = nullptr;
    std::vector<ZButton*> _sendButtons;
    bool _isSendAll = true; // else the network takes one request at a time, and a touch sends it
};
