// Shows the player's friends, three at a time. The player finds them by name, chooses some or all, and sends
// them what the dialog is for.
#pragma once

#include "features/friends/FriendChoice.h"
#include "features/friends/FriendItem.h"
#include "framework/dialogs/Dialog.h"

class FriendSearch;
class Pager;

class FriendPicker : public Dialog {
protected:
    // What a dialog says of itself.
    struct Purpose {
        RequestType type;
        const char *title, *description; // texts
    };
    virtual Purpose purpose() const = 0;
    virtual std::string firstFriendID() const = 0;

    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void unassignView() override;
    void updateTexts() override;
    void hideStart() override;

    // A button that needs somebody to be chosen.
    ZButton& attachSendButton(std::string_view path, std::function<void()> click);
    const FriendChoice::Friends& chosen() const { return _choice->chosen(); }

private:
    void setUpPages();
    void turnTo(int page);
    void showFriends(int page);
    void showChoice();
    void press(const std::string& friendID);
    void send(RequestType type, const FriendChoice::Friends& friendIDs);

    std::optional<FriendChoice> _choice;
    ItemList<FriendItem, std::string> _rows;
    int _page = 0; // that is shown
    Pager* _pager = nullptr;
    FriendSearch* _search = nullptr;
    ZButton* _checkAll = nullptr;
    std::vector<ZButton*> _sendButtons;
    bool _isSendAll = true; // else the network takes one request at a time, and a touch sends it
};
