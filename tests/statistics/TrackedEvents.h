// Keeps what the game tells its statistics.
//
//     const auto tracked = TrackedEvents::begin();
//     EXPECT_EQ(tracked->events["EVENT_DEVICE"].size(), 1u);
#pragma once

#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

struct TrackedEvents : StatisticsService {
    static std::shared_ptr<TrackedEvents> begin() {
        const auto tracked = std::make_shared<TrackedEvents>();
        Statistics::addService(tracked);
        return tracked;
    }

    void track(const std::string& event, const Json& fields) override { events[event].push_back(fields); }

    std::map<std::string, std::vector<Json>> events;
};
