// How often an advert for other games may come up by itself: its server sets the limits, and this counts.
#pragma once

#include "platform/basics/Json.h"

class ValueGroup;

// ALWAYS, or so many times, or never.
struct AdvertLimits {
    static constexpr int ALWAYS = -1;
    static AdvertLimits read(const JsonReader& answer, const AdvertLimits& known); // what it leaves out stays

    int atStart = 0;                                                   // in a day
    int afterBuyingLives = 0, afterDefeats = 0, afterLeavingLevel = 0; // in a run of the game
};

enum class AdvertMoment { LIVES_OFFERED, DEFEATED, LEVEL_LEFT };

class AdvertCounter {
public:
    // What a day has seen outlives the run, in this group of the store.
    AdvertCounter(std::string_view group, const char* key);

    bool canShowAtStart(const AdvertLimits& limits) const;
    void countStart();

    void countDefeat() { ++_defeats; }
    // Counts the moment, and says whether the advert comes up now. After defeats it does with every third.
    bool isDue(AdvertMoment moment, const AdvertLimits& limits);

private:
    int startsToday() const;
    bool isDueAfterDefeats(int limit);

    ValueGroup& _store;
    const char* _key;
    int _livesOffered = 0, _levelsLeft = 0;
    int _defeats = 0, _shownAfterDefeats = 0;
};
