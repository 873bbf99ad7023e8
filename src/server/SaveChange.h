// What a deed has changed in a save, told so that it can be done again in another one: coins that came or
// went, one booster more, a level won. So the deeds of two devices add up. A server can use this as well.
#pragma once

#include "platform/basics/Json.h"

#include <string>

namespace saveChange {

// In the form of a save, whose counts tell by how much they grew. Empty where nothing has changed that
// counts.
Json between(const Json& before, const Json& after);
// All that a player has, as a change; taking it leaves what can't be spent, such as wins and heroes, as it
// is. Empty where there is nothing yet.
Json takeBelongings(Json& save);
// What ends at some moment ends later by so many seconds, for a save whose clock is ahead by them.
void postpone(Json& change, int64_t seconds);
// What both have changed, one after the other.
Json together(Json first, const Json& second);
// Another device may have done it already, such as opening the same chest, and then a server skips it. So it
// must not be together with anything else.
bool mayBeSkipped(const Json& change);

// An entry is one deed that a server may not know yet:
//     "number"  no other entry or request of any device has it
//     "time"    when it was done, in seconds since 1970
//     "once"    optional, such as the number of an order: whoever has had it gets nothing
//     "change"
void apply(const Json& entry, Json& save, int lifeRecover);

// For a server: applies the entries whose numbers are not in the list `seen`, and puts them there. What
// another device has done already, such as opening the same chest, costs and brings nothing, unless it is
// what a player gets `once`. VIP and endless lives end no later than if they had been bought at `now`, and
// lives that were lost long ago may have come back.
void applyUnseen(Json entries, Json& seen, Json& save, int64_t now, int lifeRecover);
void remember(Json& seen, const std::string& number); // also that of a request which was carried out

}
