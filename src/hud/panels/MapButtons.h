// The round buttons at the right edge of the lands' map. Each feature adds its own; its picture stands under
// this name in the part "MapRightPanel" of both drawings of the map.
//
//     systemManager.getModel<MapButtons>()->add({"BtnWheel", [] { dialogManager()->show(WheelOfFortune{});
//     }});
#pragma once

#include <functional>
#include <string>
#include <vector>

struct MapButton {
    std::string name;
    std::function<void()> press; // none for a picture that can't be pressed, such as a tick
    std::function<bool()> isThere = [] { return true; }; // the map asks again and again
};

class MapButtons {
public:
    void add(MapButton button) { _buttons.push_back(std::move(button)); }
    const std::vector<MapButton>& all() const { return _buttons; }

private:
    std::vector<MapButton> _buttons;
};
