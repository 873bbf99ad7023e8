// All lands one above the other, the first at the bottom, of which only those near the window are built.
// No screen shows it yet. One that does fills its controller's locations and gives the map a container:
//
//     const vertical::MapSetup setup{controller, pack, getModel<ILevelModel>(), vertical::describeDigits};
//     const auto map = makeComponent<vertical::Map>(setup);
//     map->setViewObject(container);
#pragma once

#include "attic/vertical/LocationMap.h"
#include "attic/vertical/ScrollerMap.h"

namespace vertical {

class Map : public Component {
public:
    static constexpr const char* LOG = "map";
    static constexpr float OVERLAP = 758;      // of a land by the one below it
    static constexpr float SHIFT_MAP_WEB = 55; // of a newly opened land by the sky

    explicit Map(MapSetup setup) : _setup(std::move(setup)) {}

    void updateLocations(bool isOpenNewLocation = false);
    void onAppResize();
    void onUpdate();
    LocationMap* location(int id) const;

private:
    void assignView() override;
    void unassignView() override;
    void createHiddenLayer();
    void createLocations();
    void centreOnPlayer();
    void keepBuilt(const std::vector<int>& pool);
    void putInOrder();
    void loadOriginalLocation();
    void moveHiddenLayer(const IMapLocation& opened);

    const MapSetup _setup;
    std::shared_ptr<Container> _layer, _pointsLayer, _skyContainer;
    std::shared_ptr<HiddenLayer> _sky;
    std::shared_ptr<ScrollerMap> _scroller;
    std::vector<std::shared_ptr<LocationMap>> _locations; // from the top down
    bool _isOpenNewLocation = false, _isCentred = false, _lockLoad = false;
    Listener _openedListener;
};

}
