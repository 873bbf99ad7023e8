// What the board's picture needs of the screen that it stands on.
#pragma once

#include "core/Lock.h"
#include "platform/display/DisplayObject.h"

#include <string>

class BoardScreen {
public:
    virtual ~BoardScreen() = default;

    // While these are held the screen takes no touches, or does not turn. Dialogs over it still take theirs.
    virtual Hold holdTouches() = 0;
    virtual Hold holdRotation() = 0;

    virtual std::shared_ptr<DisplayObject> screenObject() const = 0; // what a blast jolts
    virtual Point movesCounterCenter() const = 0; // on the stage; an escaped bug flies there
    virtual std::string heroName() const = 0;     // "cat", "pig" or "girl", who announces the bonus round
    virtual bool hasAnyTutorial() const = 0;
};
