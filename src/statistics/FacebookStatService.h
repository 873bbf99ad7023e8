// Facebook's own statistics of the program, where the phone has its bridge.
#pragma once

#include "statistics/Statistics.h"

class FacebookStatService : public StatisticsService {
public:
    void track(const std::string& event, const Json& fields) override;
};
