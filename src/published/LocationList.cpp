/*
 * Reads the list of lands with checked ranges, and gives either the whole list or none with the
 * problem.
 */
#include "published/LocationList.h"

std::optional<LocationList> LocationList::read(const Json& file, std::string& problem) {
    const JsonReader document(file, "locations.json"), data = document.object("data");
    LocationList list{{}, data.integer("max_level")};
    for (const JsonReader& record : document.list("locations")) {
        // Read first because it is the lower bound of "to": a land from level 21 can't end at 20.
        const int from = record.integerFrom("from", 1, 1'000'000);
        list.locations.push_back({record.integerFrom("locId", 1, 1000), from,
                                  record.integerFrom("to", from, 1'000'000), record.integer("x", 0),
                                  record.integer("y", 0), record.integer("id", 0),
                                  record.integer("lock", 0) == 1});
    }
    // Must come before the problem is fetched, so that an empty list is reported too.
    if (list.locations.empty())
        document.refuse("locations", "a location");
    problem = document.problem();
    return document.ok() ? std::optional(std::move(list)) : std::nullopt;
}
