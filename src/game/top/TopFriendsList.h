// The best of the player's friends in a level, beside the dialogs that open and close it: two at a time, and
// one more to invite. A guest can connect with Facebook here.
// Its pack has "CommonElements" and "CommonElementsBox" among its own.
#pragma once

#include "framework/components/GUIComponentExt.h"
#include "game/top/TopFriendsListItemRenderer.h"
#include "player/TopListService.h"

class Pager;

class TopFriendsList : public GUIComponentExt {
public:
    static constexpr int TOP_FRIENDS_COUNT = 2; // seen at a time
    static constexpr Event<> UPDATE_PERMISSION_FRIEND{"updatePermissionForFriends"};
    static constexpr Event<> INVITE{"invite"}; // the player wants to invite friends

    TopFriendsList();

    // Asks for a level's scores, and again when the player has connected with a network.
    void requestTop(int level) { requestTop(level, TopListService::downloadLevelTop); }
    // The same for whoever may play the level next: what is known of it is not to be old.
    void requestLatestTop(int level) { requestTop(level, TopListService::refreshLevelTop); }
    void updateList(std::shared_ptr<const Json> levelTop); // [{"user_id", "score"}], the best first
    // None before they have come; a level is started with them.
    const std::shared_ptr<const Json>& levelTop() const { return _levelTop; }

    void fade(bool isIn);                        // comes or goes with its dialog
    void changeStateEnterSocial(bool isEnabled); // whether the button of the network can be pressed
    // Puts a dialog into the middle of the room that the list leaves.
    void centerBeside(GUIView& dialog) const;

private:
    using Service = void (*)(int level, TopListService::Callback callback);

    void requestTop(int level, Service ask);
    void assignView() override;
    void unassignView() override;
    void updateTexts() override { translate(_panel + ".BtnSocialFb.txt", "connect_btn"); }
    void placeParts() override;
    void setUpRows();
    void setUpPermission();
    void followPlayerAndFriends();
    void showPage();
    void showInvitable();
    void showLoginState();
    bool isLandscape() const { return _panel == "TopListAvatarPanelH"; }
    static bool isConnected();

    TopFriendsListModel _model{*systemManager(), TOP_FRIENDS_COUNT};
    std::shared_ptr<const Json> _levelTop;
    int _level = 0;   // that was asked for
    float _alpha = 0; // 1 while its dialog is there
    std::string _panel;
    ItemList<TopFriendsListItemRenderer, TopFriendListItemData> _rows;
    std::shared_ptr<TopFriendsListItemRenderer> _inviteItem;
    Pager* _pager = nullptr;
    ZButton* _btnEnterSocial = nullptr;
    CallId _inviteChange = 0;
    Alive _showing; // scores that were asked for also reach the view of a turned phone
};
