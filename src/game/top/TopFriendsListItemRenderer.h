// One friend in the list of a level's best players, with a button that sends a life or an invitation.
#pragma once

#include "framework/widgets/ItemList.h"
#include "game/top/TopFriendsListModel.h"

class ImageLoader;
class ZButton;

class TopFriendsListItemRenderer : public BaseItem<TopFriendListItemData> {
public:
    std::function<void()> onInvite;

    TopFriendsListItemRenderer() {
        setViewClassName("CommonElements.ItemTopFriendsPane");
        viewOptions.isScale = false;
    }

private:
    void assignView() override;
    void updateTexts() override { refreshData(); }
    void refreshData() override;
    void showLocks();
    void sendGift();

    ImageLoader* _picture = nullptr;
    ZButton *_inviteButton = nullptr, *_giftButton = nullptr;
};
