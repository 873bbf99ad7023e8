// The charges of all heroes' skills, by the skills' ids. While a level is played, it alone changes those of
// its hero, whatever the server repeats of them.
#pragma once

#include <map>
#include <optional>
#include <span>

class SkillCharges {
public:
    // None before the server has told any; 0 for a skill that it didn't name.
    std::optional<int> of(int skillID) const;
    void set(int skillID, int count); // until the server says otherwise

    void tell(std::map<int, int> charges); // all that the server knows

    void beginLevel(std::span<const int> skillIDs);
    // The answer to the level's start tells what they were then, and may come late. What was matched, fired
    // or bought since is added to it.
    void correctStart(int skillID, int atStart, int full);
    void endLevel();                       // its charges are the hero's now
    void forgetLevel() { _level.clear(); } // it was another player's

private:
    struct InLevel {
        int atStart, now;
    };
    std::optional<std::map<int, int>> _told;
    std::map<int, InLevel> _level;
};
