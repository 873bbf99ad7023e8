// The dialogs that the heroes open.
#pragma once

// A hero has opened or has reached its next level.
struct HeroLevelUp {
    int heroID = 0;
    int heroLevel = 1;
    bool showSkillsDialog = false; // that of the skills comes back afterwards
};
