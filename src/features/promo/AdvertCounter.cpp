#include "features/promo/AdvertCounter.h"

#include "core/DateUtil.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

static bool isWithin(int limit, int count) {
    return limit == AdvertLimits::ALWAYS || count < limit;
}

AdvertLimits AdvertLimits::read(const JsonReader& answer, const AdvertLimits& known) {
    return {answer.integer("show_promo", known.atStart),
            answer.integer("show_buylifes", known.afterBuyingLives),
            answer.integer("show_prefail", known.afterDefeats),
            answer.integer("show_exit", known.afterLeavingLevel)};
}

AdvertCounter::AdvertCounter(std::string_view group, const char* key)
    : _store(Machine::current().store.group(group)),
      _key(key) {}

int AdvertCounter::startsToday() const {
    constexpr int SECOND = 1000;
    const JsonReader record(_store.get(_key), _key);
    const int64_t day = record.longInteger("time", DateUtil::now()) / SECOND;
    const bool isToday = DateUtil::getDateStringFromUnix(day) == DateUtil::getDateStringFromUnix();
    return isToday ? record.integer("count", 0) : 0;
}

bool AdvertCounter::canShowAtStart(const AdvertLimits& limits) const {
    return isWithin(limits.atStart, startsToday());
}

void AdvertCounter::countStart() {
    _store.set(_key, {{"count", startsToday() + 1}, {"time", DateUtil::now()}});
    _store.flush();
}

bool AdvertCounter::isDue(AdvertMoment moment, const AdvertLimits& limits) {
    if (moment == AdvertMoment::DEFEATED)
        return isDueAfterDefeats(limits.afterDefeats);
    return moment == AdvertMoment::LEVEL_LEFT ? isWithin(limits.afterLeavingLevel, _levelsLeft++)
                                              : isWithin(limits.afterBuyingLives, _livesOffered++);
}

bool AdvertCounter::isDueAfterDefeats(int limit) {
    constexpr int EACH = 3;
    if (limit == AdvertLimits::ALWAYS)
        return true;
    if (_defeats < EACH || _shownAfterDefeats >= limit)
        return false;
    _defeats %= EACH;
    ++_shownAfterDefeats;
    return true;
}
