// One land of the vertical map. While it is far from the window, a flat placeholder of its size stands in.
#pragma once

#include "attic/vertical/MapAvatarController.h"

namespace vertical {

class LocationMap : public GUIComponent, public IMapLocation {
public:
    static constexpr Event<> BUILT{"built"};
    static constexpr float WIDTH = 1800, FIRST_LOCATION_HEIGHT = 2600, LOCATION_HEIGHT = 2350;

    // It begins as a placeholder at `y` of `layer`. Its points will lie in `pointsLayer`, above all lands.
    LocationMap(MapSetup setup, int id, float y, std::shared_ptr<Container> layer,
                std::shared_ptr<Container> pointsLayer);

    bool isFake() const { return !viewObject(); }
    bool isLoading() const { return _spinner != nullptr; }
    const DisplayObject* view() const override { return (isFake() ? _fakeQuad : viewObject()).get(); }
    MapPoint* point(int level) const { return _points ? _points->getPointByLevelId(level) : nullptr; }

    void buildIfAtHand(); // where the map's own pack holds its drawing and puppets; else it warns
    void load();
    void release(); // gives its view and its pack back
    void update() override;

private:
    void assignView() override;
    void unassignView() override;
    void requestPack(int triesLeft);
    void build();
    void addPlayer();
    void addFriends();
    void touched(const Touch& touch);

    const MapSetup _setup;
    const std::shared_ptr<Container> _pointsLayer;
    const std::shared_ptr<DisplayObject> _fakeQuad;
    std::shared_ptr<MapPoints> _points;
    std::shared_ptr<MapAvatarController> _avatar;
    MapPoint* _hovered = nullptr;
    Hold _spinner, _touchHold;
    Alive _alive;
};

}
