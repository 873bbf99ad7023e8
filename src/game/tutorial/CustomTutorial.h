// What every lesson of the game can do. `TutorialController` holds the one that goes on.
#pragma once

#include "game/tutorial/TutorialMask.h"

class CustomTutorial {
public:
    enum Location { LOCATION_LEVEL = 1, LOCATION_MAP = 2 };

    virtual ~CustomTutorial() = default;

    virtual void drawTutorial() = 0; // the next step; the last one ends the lesson, and this object with it
    virtual void boardWaits() {}     // for the player's next move
    virtual void onResize() {}

    virtual int currentStep() const = 0;
    virtual const char* tutorialName() const = 0; // for the statistics
    virtual const char* logName() const = 0;
    virtual Location tutorialLocation() const = 0;
    // Over the screen while a step is shown; none otherwise.
    virtual const TutorialMask* mask() const { return nullptr; }
};
