// What boosters could do besides.
#pragma once

#include "game/boosters/BoosterViews.h"

class BoosterPanel;
class CellModel;

namespace laterBoosters {

// Charges a gun to the full. The bow's arrow does that by itself.
void shotGun(const CellModel& cell);

// The one view of its kind, made in `parent` unless it is still shown. The boosters' commands make their own
// instead, because the view of the use before may be about to release itself.
template <class View> std::shared_ptr<View> theOnly(Pack pictures, Container& parent) {
    static std::weak_ptr<View> instance;
    std::shared_ptr<View> view = instance.lock();
    if (!view || !view->parent()) {
        instance = view = std::make_shared<View>(std::move(pictures));
        parent.add(view);
    }
    return view;
}

// Puts back the booster in hand, and takes the one whose button is there.
void switchAt(BoosterPanel& panel, Point global);
void rebuildInto(BoosterPanel& panel, const Container& places);
void resetHeight(BoosterPanel& panel);

}
