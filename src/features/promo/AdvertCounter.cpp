/*
 * Decides whether an advert may come up by comparing counts with the server's limits. Starts are
 * counted by the day in the store, while the counts for the other moments are plain members and
 * end with the run. canShowAtStart only asks and countStart adds to the count, but isDue does both
 * in one call.
 */
#include "features/promo/AdvertCounter.h"

#include "core/utils/DateUtil.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

// With a limit of 2, the counts 0 and 1 pass and 2 does not. A limit of -5 lets nothing pass, as
// no count is below it.
static bool isWithin(int limit, int count) {
    return limit == AdvertLimits::ALWAYS || count < limit;
}

const char* eventName(AdvertMoment moment) {
    // In the order of AdvertMoment, whose value is the index here. The same names are the keys of
    // the limits in the server's answer.
    constexpr const char* NAMES[] = {"show_buylifes", "show_prefail", "show_exit"};
    return NAMES[static_cast<int>(moment)];
}

AdvertLimits AdvertLimits::read(const JsonReader& answer, const AdvertLimits& known) {
    return {answer.integer("show_promo", known.showPromo),
            answer.integer(eventName(AdvertMoment::LIVES_OFFERED), known.showBuylifes),
            answer.integer(eventName(AdvertMoment::DEFEATED), known.showPrefail),
            answer.integer(eventName(AdvertMoment::LEVEL_LEFT), known.showExit)};
}

AdvertCounter::AdvertCounter(AdvertLog log, std::string_view group, const char* key)
    : _log(log),
      _store(Machine::current().store.group(group)),
      _key(key) {}

int AdvertCounter::counterRegEventShowPromo() const {
    constexpr int SECOND = 1000;
    const JsonReader record(_store.get(_key), _key);
    // A missing record takes the present as its time and so reads as 0 for today. One from an
    // earlier day also gives 0, and the next write replaces it.
    const int64_t day = record.longInteger("time", DateUtil::now()) / SECOND;
    const bool isToday = DateUtil::getDateStringFromUnix(day) == DateUtil::getDateStringFromUnix();
    return isToday ? record.integer("count", 0) : 0;
}

void AdvertCounter::setCounterRegEventShowPromo(int count) {
    _store.set(_key, {{"count", count}, {"time", DateUtil::now()}});
    if (!_store.flush())
        _log.error("SharedObject", _store.name(), "could not be written");
}

bool AdvertCounter::canShowAtStart(const AdvertLimits& limits) const {
    return isWithin(limits.showPromo, counterRegEventShowPromo());
}

void AdvertCounter::clearChache() {
    _store.remove(_key);
}

bool AdvertCounter::isDue(AdvertMoment moment, const AdvertLimits& limits) {
    if (moment == AdvertMoment::DEFEATED)
        return isDueAfterDefeats(limits.showPrefail);
    // The count before this moment is compared, and it goes up even when the answer is no.
    if (moment == AdvertMoment::LEVEL_LEFT)
        return isWithin(limits.showExit, counterRegEventShowExit++);
    return isWithin(limits.showBuylifes, counterRegEventShowBuylifes++);
}

bool AdvertCounter::isDueAfterDefeats(int limit) {
    constexpr int EACH = 3;
    if (limit != AdvertLimits::ALWAYS) {
        // The defeats are added by the caller, not here. With 4 defeats and a limit not yet
        // reached the advert comes up, and 4 % 3 leaves 1 towards the next. ALWAYS skips this pace
        // as well as the limit.
        if (counterRegEventShowPrefail < EACH || counterShowPopUpPrefail >= limit)
            return false;
        counterRegEventShowPrefail %= EACH;
    }
    ++counterShowPopUpPrefail;
    return true;
}
