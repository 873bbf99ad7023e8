// A friend's picture with the first name below it, and a ribbon for a VIP. It needs the pack CommonElements.
//
//     auto face = makeComponent<FriendAvatarItem>();
//     face->initialize(assetManager(), holder);
//     face->setDataProvider(friendModel);
#pragma once

#include "framework/widgets/ItemList.h"

class ImageLoader;
class PlayerModel;

class FriendAvatarItem : public BaseItem<const PlayerModel*> {
public:
    FriendAvatarItem();

private:
    void assignView() override;
    void refreshData() override;

    ImageLoader* _picture = nullptr;
};
