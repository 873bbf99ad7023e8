/*
 * Keeps two layers of charges: those told for all skills, and those of the level being played,
 * which hide the told ones in reading and writing. Ending a level writes its charges back into the
 * told layer.
 */
#include "heroes/SkillCharges.h"

#include <algorithm>

std::optional<int> SkillCharges::of(int skillID) const {
    if (const auto played = _level.find(skillID); played != _level.end())
        return played->second.now;
    if (!_told)
        return std::nullopt;
    const auto told = _told->find(skillID);
    return told == _told->end() ? 0 : told->second;
}

void SkillCharges::set(int skillID, int count) {
    if (const auto played = _level.find(skillID); played != _level.end()) {
        played->second.now = count;
        return;
    }
    if (!_told)
        _told.emplace();
    (*_told)[skillID] = count;
}

void SkillCharges::tell(std::map<int, int> charges) {
    _told = std::move(charges);
}

// A level whose charges nobody has told begins without any, and the skills can't be charged.
void SkillCharges::beginLevel(std::span<const int> skillIDs) {
    // Charges left from a level before are written back first, so the new level starts from them.
    endLevel();
    for (const int skill : skillIDs)
        if (const std::optional<int> charge = of(skill))
            _level[skill] = {*charge, *charge};
}

void SkillCharges::correctStart(int skillID, int atStart, int full) {
    InLevel& played = _level[skillID];
    const int since = played.now - played.atStart;
    // Started at 3, now 8, corrected start 10, full 12: 10 + 5 is cut to 12.
    played = {atStart, since == 0 ? atStart : std::clamp(atStart + since, 0, full)};
}

void SkillCharges::endLevel() {
    // The exchange empties _level first; otherwise set would find the skill there and never reach
    // _told.
    for (const auto& [skill, charge] : std::exchange(_level, {}))
        set(skill, charge.now);
}
