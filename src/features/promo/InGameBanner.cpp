#include "features/promo/InGameBanner.h"

#include "core/Log.h"
#include "core/Secrets.h"
#include "features/promo/Promotion.h"
#include "framework/dialogs/DialogManager.h"
#include "platform/machine/Machine.h"
#include "player/DialogRequests.h"

#include <nlohmann/json.hpp>

InGameBannerModel InGameBannerModel::updated(const JsonReader& answer) const {
    return {.id = answer.integer("banner_id", id),
            .url = answer.text("url", url),
            .imageURL = answer.text("image", imageURL),
            .priority = answer.integer("priority", priority),
            .size = answer.integer("size", size),
            .limits = AdvertLimits::read(answer, limits)};
}

void InGameBanner::init(const std::string& server, const PromotionAudience& audience) {
    if (server.empty())
        return Log::warn(LOG, this, "(InGameBannerVO path to server is NULL);");
    Log::info(LOG, this, "(create InGameBannerService) vo:", audience.data());
    const auto answered = _alive.guard([this](const HttpAnswer& answer) { take(answer); });
    Machine::current().http.send(promotionRequest(server, audience.data()), answered).release();
}

void InGameBanner::take(const HttpAnswer& answer) {
    std::string problem = answer.problem;
    const Json json = answer.ok() ? parseJson(answer.body, "the banner", &problem).value_or(Json()) : Json();
    if (json.is_null())
        return Log::error(
            LOG, this, "(InGameBannerService IO_ERROR or SECURITY_ERROR or return config is NULL);", problem);
    Log::info(LOG, this, "(_urlLoader Event.COMPLETE) data:" + toText(secrets::masked(json)) + ";");
    if (!json.empty()) { // A server that has no banner answers with an empty list.
        const JsonReader reader(json, "the banner");
        const InGameBannerModel model = _model.updated(reader);
        if (!reader.ok())
            return Log::error(LOG, this, "refused:", reader.problem());
        _model = model;
    }
    _isInitialised = true;
    dispatch(ANSWERED);
}

void InGameBanner::registerEvent(AdvertMoment moment) {
    if (!_isInitialised)
        return Log::info(LOG, this, "(registerEvent) initialised: false ;");
    Log::info(LOG, this, std::string("(registerEvent) initialised: true; event: ") + eventName(moment) + ";");
    if (counter.isDue(moment, _model.limits) && !_dialogs.checkShowing<BannerPromo>())
        _dialogs.show(BannerPromo{});
}

void InGameBanner::gotoUrl() {
    if (!_isInitialised)
        return;
    if (_model.url.empty())
        return Log::error(LOG, this, "(redirect player) initialised:true; url: null");
    Log::info(LOG, this, "(redirect player) initialised:true; url:" + secrets::maskedUrl(_model.url) + ";");
    Promotion::open(_model.url);
}
