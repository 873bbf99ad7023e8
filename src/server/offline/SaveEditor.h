// The arithmetic of a save: the one place that gives a player coins, boosters, resources, lives and VIP. It
// knows only the save and what it is told, so a server can use it as well as the game.
#pragma once

#include "platform/basics/Json.h"

#include <initializer_list>

class SaveEditor {
public:
    struct Rules {
        int64_t now;           // seconds since 1970
        int lifeRecover;       // seconds until one life is back
        const Json& shopItems; // the records of the section "shop_items"
    };

    SaveEditor(Json& save, Rules rules) : _save(save), _rules(rules) {}

    Json& sections() { return _save; }
    Json& profile();
    int64_t now() const { return _rules.now; }
    // A request may have waited: its prices and durations are those of the moment in which it was asked.
    int64_t askedAt() const { return _askedAt > 0 ? _askedAt : now(); }
    void setAskedAt(int64_t time) { _askedAt = time; }
    const Json& shopItem(std::string_view type, int id) const; // null where the shop lacks it
    const Json& shopItem(std::string_view name) const;
    // {"data": {...}} with those of the sections that the save has.
    Json answerWith(std::initializer_list<const char*> sections) const;

    void addCoins(int64_t count);
    bool addBoosters(int id, int count); // false, and nothing changes, where the shop has no such booster
    void addResource(int id, int count);
    void addOwedSpins(int count); // of the wheel
    // "coins", "booster", "resource", or a "service" of the shop: lives, endless lives or VIP.
    void addPrize(std::string_view type, int id, int count);

    // The save remembers two moments, so it doesn't matter when or how often lives are counted, nor how late
    // a deed is told. `last_life_time` is when the last life came or, if that is later, since when the next
    // one is on its way, as far as lives were counted. `refill_time` is when the first of the lives went that
    // are missing, or that came back last.
    void addLives(int count); // up to the maximum
    void fillLives();
    void addEndlessLives(int seconds);
    bool takeLife();                   // false when there is none
    void startRefill();                // of a missing life, unless one is on its way already
    void setNextLife(int64_t seconds); // 0: none is awaited
    void countLives();                 // gives those that have come back with time

    void setVip(int type, int64_t seconds);
    void addVip(int type, int64_t seconds); // begins when the player's own has ended
    void addVipPrize();                     // three days, but never more than the longest VIP

private:
    int missingLives();
    int64_t moment(const char* key);
    int64_t vipLeft(); // in seconds

    Json& _save;
    Rules _rules;
    int64_t _askedAt = 0;
};
