// A screen that is nothing but the place where a board stands.
#pragma once

#include "match3/turn/TQSwapGamePlayController.h"
#include "match3/view/BoardScreen.h"
#include "platform/display/Container.h"

class PlainScreen : public BoardScreen {
public:
    // Touches and rotation are held by the same lock under different names, so one can be held
    // without the other.
    Hold holdTouches() override { return _lock.hold("touches"); }
    Hold holdRotation() override { return _lock.hold("rotation"); }
    std::shared_ptr<DisplayObject> screenObject() const override { return place; }
    Point movesCounterCenter() const override { return {100, 0}; }
    std::string heroName() const override { return "cat"; }
    bool hasAnyTutorial() const override { return hasLesson; }

    // Made with the screen and never replaced, so what is added to it also appears under the
    // object from screenObject().
    const std::shared_ptr<Container> place = std::make_shared<Container>();
    // A test sets this to have the screen report a tutorial.
    bool hasLesson = false;

private:
    Lock _lock;
};
