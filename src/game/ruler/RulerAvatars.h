// The people on the score ruler: friends at their best scores, the player on the edge of the fill, and the
// champion at the far end.
#pragma once

#include "framework/components/Component.h"
#include "resource/AssetManagerExt.h"

class ImageLoader;
class PlayerModel;

// A face in a frame. It builds its view from the game screen's drawing, and takes it away again.
class UserAvatar : public Component {
public:
    enum Type { TOP, PLAYER, FRIEND };

    UserAvatar(Type type, const Pack& pictures, Container& ruler);

    void setModel(const PlayerModel* model);
    void breatheEffect(); // as soon as the picture is there

private:
    void unassignView() override { _container->removeFromParent(true); }

    std::shared_ptr<DisplayObject> _container;
    ImageLoader* _picture = nullptr;
    Listener _loadListener;
};

class RulerAvatars : public Component {
public:
    struct Friend {
        const PlayerModel* model;
        double needScore; // in stars
        Point place;      // on the ruler
    };

    // Its view is the ruler's, on which the fill begins at `start`.
    RulerAvatars(Pack pictures, Point start) : _pictures(std::move(pictures)), _start(start) {}

    void showFriends(std::span<const Friend> friends); // in place of those before
    void dropFriendsUpTo(double stars);
    void movePlayer(Point place);
    // Without a champion the place and the crown are hidden. A champion doesn't ride the fill as well.
    void showChampion(const PlayerModel* champion, bool hasJustWon = false);
    void setHiddenByBoss(bool isHidden);

private:
    struct ProgressBarItem {
        std::shared_ptr<UserAvatar> avatar;
        double needScore;
        bool needFallDown = true;
    };

    void assignView() override;
    void unassignView() override;
    Point positionAt(Point place);
    void updateVisibility();

    const Pack _pictures;
    const Point _start;
    std::vector<ProgressBarItem> _friends;
    std::shared_ptr<UserAvatar> _player, _top;
    bool _hasChampion = false, _hasPlayerWon = false, _isHiddenByBoss = false;
};
