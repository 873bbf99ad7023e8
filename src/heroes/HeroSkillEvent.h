// What the heroes' controller tells of their skills.
#pragma once

#include "heroes/HeroTypes.h"
#include "platform/basics/Event.h"

#include <map>
#include <string>

class GemCombinationModel;

struct HeroSkillUse {
    std::string name; // the hero's
    HeroTypes::SkillKind skill;
};

// Matched gems have charged skills.
struct HeroSkillIncrement {
    const GemCombinationModel& combination;
    // For each skill, how many charges the gems of each type gave.
    std::map<HeroTypes::SkillKind, std::map<int, int>> incrementData;
};

namespace HeroSkillEvent {

inline constexpr Event<HeroSkillUse> ACTIVATION_START{"skillActivationStart"};
inline constexpr Event<HeroSkillUse> ACTIVATION_APPLY{"skillActivationApply"}; // the player chose its target
inline constexpr Event<HeroSkillUse> ACTIVATION_STEP{"skillActivationStep"};   // one of several
inline constexpr Event<HeroSkillUse> ANIMATION_TRIGGER{"skillAnimationTrigger"}; // the hero acts
inline constexpr Event<HeroSkillUse> ACTIVATION_COMPLETE{"skillActivationComplete"};
inline constexpr Event<HeroSkillUse> ACTIVATION_CANCEL{"skillActivationCancel"};
inline constexpr Event<> UPDATE_COUNT_ACTIVE_SKILL{"updateCountActiveSkill"};
inline constexpr Event<HeroSkillIncrement> INCREMENT_ACTIVE_SKILL{"incrementActiveSkill"};

}
