// Friends who have bought already, three at a time at the edge of the screen. A guest can log in there.
#pragma once

#include "framework/components/GUIComponentExt.h"
#include "hud/friends/FriendAvatarItem.h"

class BuyedFriendsPanel : public GUIComponentExt {
public:
    static constexpr double NEXT_FRIEND_SECONDS = 3;

    BuyedFriendsPanel() { setViewClassNames("CommonElementsBox.TopListV", "CommonElementsBox.TopListH"); }
    static std::shared_ptr<BuyedFriendsPanel> make(Pack pack, std::shared_ptr<Container> layer);

private:
    void assignView() override;
    void unassignView() override;
    void updateTexts() override;
    void placeParts() override;

    void assignList();
    void assignPermission();
    void showLoginState();
    void showFriends(const std::vector<PlayerModel*>& friends);

    std::string _panel, _title; // paths in the present view
    bool _isPortrait = false;
    ItemList<FriendAvatarItem, const PlayerModel*> _faces;
    CallId _timer = 0;
};
