#include "features/promo/InGameBanner.h"

#include "core/AppConfig.h"
#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "player/DialogRequests.h"

#include <nlohmann/json.hpp>

InGameBanner::InGameBanner(SystemManager& systemManager)
    : _systemManager(systemManager),
      _counter("tqbanner", "show_promo_banner"),
      _audienceListener(systemManager.getController<Promotion>()->on(
          Promotion::AUDIENCE_KNOWN, [this](const PromotionAudience& audience) { load(audience); })) {}

void InGameBanner::load(const PromotionAudience& audience) {
    const std::string server = AppConfig::inGameURL();
    if (server.empty())
        return;
    const HttpValues values = {{"country", audience.country},
                               {"age", std::to_string(audience.age)},
                               {"sex", std::to_string(audience.gender)},
                               {"level", std::to_string(audience.level)},
                               {"paid", std::to_string(audience.paidType)},
                               {"days_in", std::to_string(audience.daysInGame)}};
    _question.clear();
    _question.doNotGoOfflineOnNetwrorkError = true;
    _question.load({{.url = server, .form = values, .headers = {{"Content-type", "application/json"}}},
                    [this](const HttpAnswer& answer) {
                        std::string problem = answer.problem;
                        const auto json =
                            answer.ok() ? parseJson(answer.body, "the banner", &problem) : std::nullopt;
                        if (json)
                            take(*json);
                        else
                            Log::error(LOG, "no banner:", problem);
                    }});
}

// What it doesn't speak of stays as it was.
void InGameBanner::take(const Json& json) {
    const JsonReader answer(json, "the banner");
    const AdvertLimits limits = AdvertLimits::read(answer, _limits);
    const std::string url = answer.text("url", _url), image = answer.text("image", _imageURL);
    if (!answer.ok())
        return Log::error(LOG, "refused:", answer.problem());
    _limits = limits;
    _url = url;
    _imageURL = image;
    _isKnown = true;
}

void InGameBanner::registerEvent(AdvertMoment moment) {
    if (_isKnown && _counter.isDue(moment, _limits))
        _systemManager.dialogManager()->show(BannerPromo{});
}

void InGameBanner::gotoUrl() {
    if (_url.empty())
        return Log::error(LOG, "the banner leads nowhere");
    Promotion::open(_url);
}
