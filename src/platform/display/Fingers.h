// Follows every finger and the mouse from object to object and tells the display tree about them.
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
    void forget() { _fingers.clear(); } // and let go of all that lies under them
    void stop() { _stopped = true; }

private:
    using Chain = std::vector<std::shared_ptr<DisplayObject>>;
    struct Finger {
        Touch touch; // no target where it is the stage, which would otherwise keep itself alive
        Chain chain; // the target and all that held it when the finger came, but for the stage
        bool down = false, heard = false;
    };
    struct Tap {
        Point place;
        double time;
        int count;
    };

    Finger& finger(int id);
    void aim(Stage& stage, Finger& finger);
    static std::shared_ptr<DisplayObject> pressableBeside(Stage& stage, Point place);
    int countTaps(Point place, double time);
    void tell(Stage& stage, const Finger& finger, const Chain& chain);

    std::vector<Finger> _fingers;
    std::vector<Tap> _taps;
    bool _stopped = false;
};
