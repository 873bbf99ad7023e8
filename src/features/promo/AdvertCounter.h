// How often an advert for other games may come up by itself: its server sets the limits, and this counts.
#pragma once

#include "features/promo/AdvertLog.h"
#include "platform/basics/Json.h"

class ValueGroup;

// Each limit is ALWAYS or a number of times; 0 and all other negative numbers mean never.
struct AdvertLimits {
    static constexpr int ALWAYS = -1;
    static AdvertLimits read(const JsonReader& answer, const AdvertLimits& known); // what it leaves out stays

    int showPromo = 0;    // at the start of the game, in a day
    int showBuylifes = 0; // after lives were offered, in a run of the game
    int showPrefail = 0;  // after defeats, in a run
    int showExit = 0;     // after a level was left, in a run
};

enum class AdvertMoment { LIVES_OFFERED, DEFEATED, LEVEL_LEFT };

const char* eventName(AdvertMoment moment); // as the servers call it: "show_exit"

class AdvertCounter {
public:
    // What a day has seen outlives the run, in this group of the store.
    AdvertCounter(AdvertLog log, std::string_view group, const char* key);

    int counterRegEventShowPromo() const; // how often it came up at a start today
    void setCounterRegEventShowPromo(int count);
    bool canShowAtStart(const AdvertLimits& limits) const;
    void countStart() { setCounterRegEventShowPromo(counterRegEventShowPromo() + 1); }
    void clearChache(); // forgets today's starts

    // Counts the moment, and says whether the advert comes up now. After defeats it does with every third.
    bool isDue(AdvertMoment moment, const AdvertLimits& limits);

    // In this run of the game:
    int counterRegEventShowBuylifes = 0, counterRegEventShowExit = 0;
    int counterRegEventShowPrefail = 0; // defeats towards the next advert
    int counterShowPopUpPrefail = 0;    // adverts after defeats

private:
    bool isDueAfterDefeats(int limit);

    AdvertLog _log;
    ValueGroup& _store;
    const char* _key;
};
