// Follows every finger and the mouse from object to object and tells the display tree about them.
//
// A touch ends as cancelled where the system took the finger away, and where what it came down on can't be
// pressed any more: it has gone, something covers it, or it means something else by now.
#pragma once

#include "platform/display/Touch.h"

#include <memory>
#include <vector>

class Stage;

class Fingers {
public:
    static constexpr int MOUSE = 0;        // the finger it counts as
    static constexpr float REACH = 0.023f; // of the screen's diagonal; 3.5 mm on a phone of 6 inches

    void touch(Stage& stage, int id, TouchPhase phase, Point global, bool cancelled = false);
    // Tells about the fingers that rested since the last frame.
    void rest(Stage& stage);
    // The system takes all fingers away.
    void cancel(Stage& stage);
    // Those that came down on the object press nothing any more.
    void giveUp(const DisplayObject& object);
    void forget() { _fingers.clear(); } // and let go of all that lies under them
    void stop() { _stopped = true; }

private:
    using Chain = std::vector<std::shared_ptr<DisplayObject>>;
    struct Finger {
        Touch touch; // no target where it is the stage, which would otherwise keep itself alive
        Chain chain; // the target and all that held it when the finger came, but for the stage
        std::shared_ptr<DisplayObject> pressed; // what of these a press means, if any
        Point grip;                             // where it came down, as that sees it
        bool down = false, heard = false, isGivenUp = false;
    };
    struct Tap {
        Point place;
        double time;
        int count;
    };

    Finger& finger(int id);
    void aim(Stage& stage, Finger& finger);
    static bool canStillPress(Stage& stage, const Finger& finger);
    int countTaps(Point place, double time);
    void tell(Stage& stage, const Finger& finger, const Chain& chain);

    std::vector<Finger> _fingers;
    std::vector<Tap> _taps;
    bool _stopped = false;
};
