// A hero's skill in use on the board. One without a target runs at once.
#pragma once

#include "match3/turn/BaseBoosterCommand.h"

class ISkillCommand : public BaseBoosterCommand {
public:
    enum class News {
        APPLIED,   // the player has chosen its target
        STEP,      // one of several targets
        ACTS,      // the hero moves
        DONE,      // the charge is spent
        CANCELLED, // the charge is kept
    };
    // Each skill says it of itself; the controller of the skills tells everybody else.
    static constexpr Event<News> NEWS{"skillNews"};

    // Called after the start where `needToRun` says so.
    virtual bool needToRun() const { return false; }
    virtual void run() {}
    // The board no longer knows it: the phone was turned, or the level has ended.
    bool isForgotten() const { return !needToRun() && !isRunning(); }

protected:
    void say(News news) { dispatch(NEWS, news); }
};
