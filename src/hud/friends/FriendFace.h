// The picture of the player or a friend in its frame, with a ribbon for a VIP.
#pragma once

#include "framework/components/Component.h"

class ImageLoader;
class PlayerModel;

class FriendFace : public Component {
public:
    void show(const PlayerModel* player); // none: nobody is seen

private:
    void assignView() override;

    ImageLoader* _picture = nullptr;
};
