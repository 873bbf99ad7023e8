// What the player sees while something loads.
#pragma once

#include "framework/dialogs/Spinner.h"
#include "platform/display/Container.h"

// A small pinwheel that turns in place of a picture that is still on its way.
class ImageSpinner : public Container {
public:
    ImageSpinner();

private:
    void countFrame();

    const std::shared_ptr<DisplayObject> _wheel;
    int _frames = 0; // of this round; only those on the stage count
    Listener _frameListener;
};

// Says in the middle of the screen that the game loads.
class LoadingSpinnerMobile : public Spinner {
public:
    LoadingSpinnerMobile();
    int displayLevel() const override { return 7; }

private:
    void assignView() override;
};

// Is shown while the game waits for the network: its bars fill up one by one, over and over.
class LoadingInternetSpiner : public Spinner {
public:
    LoadingInternetSpiner();
    int displayLevel() const override { return 7; }

private:
    void assignView() override { step(); }
    void step();

    int _step = 0; // goes on where it was when it is shown again
};
