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
    MapPlayerAvatar() : MapAvatar("CommonElements.AvatarMap") {}

private:
    void assignView() override;
};

class MapFriendAvatar : public MapAvatar {
public:
    explicit MapFriendAvatar(const PlayerModel& player);

private:
    void assignView() override;

    const std::string _photo;
    const bool _isVIP;
};
