/*
 * Logs each call, then looks up whether a fault set for its name, or for all HTTP requests, spoils
 * it.
 */
#include "backstage/Traffic.h"

namespace backstage {

static bool matches(std::string_view pattern, std::string_view name) {
    return pattern.ends_with('/') ? name.starts_with(pattern) : name == pattern;
}

std::vector<Json> Traffic::calls(std::string_view name) const {
    std::vector<Json> found;
    for (const auto& [called, values] : _calls)
        if (matches(name, called))
            found.push_back(values);
    return found;
}

Fault Traffic::pass(const std::string& name, Json values, bool isHttp) {
    constexpr size_t REMEMBERED = 1000;
    _questions += values.contains("act");
    if (_calls.size() == REMEMBERED)
        _calls.pop_front();
    _calls.emplace_back(name, std::move(values));

    // The map goes in order of names, and the first matching fault with turns left wins: "level/"
    // comes before "level/end". One with `times` 2 spoils two calls and then steps aside.
    for (auto& [pattern, fault] : _faults) {
        if (fault.times == 0 || !(matches(pattern, name) || (isHttp && pattern == SERVER)))
            continue;
        if (fault.times != Fault::ALWAYS)
            --fault.times;
        return fault;
    }
    return {};
}

// Looks at the kind alone, logs no call and uses up no turn.
bool Traffic::isGone(const std::string& name) const {
    return std::ranges::any_of(_faults, [&](const auto& spoilt) {
        return spoilt.second.kind == Fault::GONE && matches(spoilt.first, name);
    });
}

}
