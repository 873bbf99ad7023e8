// The round buttons at the right edge of the lands' map. Each feature adds its own; its picture stands under
// this name in the part "MapRightPanel" of both drawings of the map.
//
//     mapButtons.add({"BtnGift", [&dialogs] { dialogs.show(AskGift{}); }});
#pragma once

#include "platform/basics/Event.h"

#include <functional>
#include <string>
#include <vector>

struct MapButton {
    std::string name;
    std::function<void()> press; // none for a picture that can't be pressed, such as a tick
    std::function<bool()> isThere = [] { return true; }; // asked again with each change of the player
};

class MapButtons : public EventDispatcher {
public:
    static constexpr Event<> CHANGED{"mapButtonsChanged"}; // some may have come or gone

    void add(MapButton button) { _buttons.push_back(std::move(button)); }
    // What else than the player decides whether a button is there, such as an offer that ends.
    void follow(EventDispatcher& offer, Event<> change) {
        _listeners.push_back(offer.on(change, [this] { dispatch(CHANGED); }));
    }
    const std::vector<MapButton>& all() const { return _buttons; }

private:
    std::vector<MapButton> _buttons;
    std::vector<Listener> _listeners;
};
