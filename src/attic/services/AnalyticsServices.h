// More services that statistics can go to.
#pragma once

#include "platform/basics/Event.h"
#include "platform/machine/Http.h"
#include "statistics/Statistics.h"

// Registers the service of this kind, "facebook", "deltaDNA", "amplitude" or "nanigans", where the
// configuration has switched it on.
void addStatistic(std::string_view kind, const std::string& userID);

// One that is told over HTTP. What it doesn't receive is lost: statistics are not worth the player's time.
class WebStatisticsService : public StatisticsService {
public:
    WebStatisticsService(std::string userID, std::string url, HttpValues parameters)
        : _userID(std::move(userID)),
          _url(std::move(url)),
          _parameters(std::move(parameters)) {}

protected:
    std::string _userID, _url;
    HttpValues _parameters;
};

// Gathers events and sends them as one document, when there are enough or the first has waited long enough.
class DeltaDNAService : public WebStatisticsService {
public:
    using WebStatisticsService::WebStatisticsService;
    void track(const std::string& event, const Json& fields) override;

private:
    void send();

    std::vector<std::string> _events; // as JSON
    Alive _gathering;
};

class AmplitudeService : public WebStatisticsService {
public:
    using WebStatisticsService::WebStatisticsService;
    void track(const std::string& event, const Json& fields) override;
};

class NanigansService : public WebStatisticsService {
public:
    using WebStatisticsService::WebStatisticsService;
    void track(const std::string& event, const Json& fields) override;
};
