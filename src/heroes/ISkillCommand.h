// A hero's skill in use on the board. One without a target runs at once.
#pragma once

#include "match3/turn/BaseBoosterCommand.h"

class ISkillCommand : public BaseBoosterCommand {
public:
    // Each skill says these of itself; the heroes' controller tells everybody else.
    static constexpr Event<> ACTIVATION_STEP{"skillActivationStep"};
    static constexpr Event<> ANIMATION_TRIGGER{"skillAnimationTrigger"};
    static constexpr Event<> ACTIVATION_COMPLETE{"skillActivationComplete"}; // spends the charge
    static constexpr Event<> ACTIVATION_CANCEL{"skillActivationCancel"};     // keeps it

    // Called after the start where `needToRun` says so.
    virtual bool needToRun() const { return false; }
    virtual void run() {}
    // The board no longer knows it: the phone was turned, or the level has ended.
    bool isForgotten() const { return !needToRun() && !isRunning(); }
};
