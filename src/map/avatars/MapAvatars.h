// The faces that stand at the levels: the player's and those of friends.
#pragma once

#include "framework/components/GUIComponent.h"

class PlayerModel;

class MapAvatar : public GUIComponent {
public:
    void setSizeAvatar(float width) { viewObject()->setScale(width / viewObject()->ownBounds().width); }

protected:
    explicit MapAvatar(const char* view);
};

class MapPlayerAvatar : public MapAvatar {
public:
    // The names of a drawing, and of its parts for the photo and the VIP's mark.
    struct Drawing {
        const char *view, *photo, *vip;
    };
    static constexpr Drawing PIN{"CommonElements.AvatarMap", "ContainerAvatar", "VipAvatarMap"};

    explicit MapPlayerAvatar(const Drawing& drawing = PIN) : MapAvatar(drawing.view), _drawing(drawing) {}

private:
    void assignView() override;

    const Drawing _drawing;
};

class MapFriendAvatar : public MapAvatar {
public:
    explicit MapFriendAvatar(const PlayerModel& player);

private:
    void assignView() override;

    const std::string _photo;
    const bool _isVIP;
};
