/*
 * Asks the banner server for one advert, keeps the answer as the model, and shows the banner when
 * a moment in the game is due. init sends the request and take handles the reply. Until a usable
 * reply has come, registerEvent and gotoUrl do nothing, and moments in that time are not counted.
 */
#include "features/promo/InGameBanner.h"

#include "core/Secrets.h"
#include "features/promo/Promotion.h"
#include "framework/dialogs/DialogManager.h"
#include "platform/machine/Machine.h"
#include "player/DialogRequests.h"

#include <nlohmann/json.hpp>

// Builds a new model and leaves this one alone, so that take can drop the result if a field turns
// out wrong.
InGameBannerModel InGameBannerModel::updated(const JsonReader& answer) const {
    return {.id = answer.integer("banner_id", id),
            .url = answer.text("url", url),
            .imageURL = answer.text("image", imageURL),
            .priority = answer.integer("priority", priority),
            .size = answer.integer("size", size),
            .limits = AdvertLimits::read(answer, limits)};
}

void InGameBanner::init(const std::string& server, const PromotionAudience& audience) {
    // Without a server no request goes out, so the banner stays uninitialised for good unless init
    // is called again.
    if (server.empty())
        return BANNER_LOG.warn("(InGameBannerVO path to server is NULL);");
    BANNER_LOG.info("(create InGameBannerService) vo:", audience.data());
    const auto answered = _alive.guard([this](const HttpAnswer& answer) { take(answer); });
    Machine::current().http.send(promotionRequest(server, audience.data()), answered).release();
}

void InGameBanner::take(const HttpAnswer& answer) {
    std::string problem = answer.problem;
    // A failed request, a body that can't be parsed and a plain JSON null all end up as null here
    // and are handled alike. An empty list is not null: it keeps the model as it was but still
    // counts as an answer.
    const Json json = answer.ok() ? parseJson(answer.body, "the banner", &problem).value_or(Json()) : Json();
    if (json.is_null())
        return BANNER_LOG.error("(InGameBannerService IO_ERROR or SECURITY_ERROR or return config is NULL);",
                                problem);
    BANNER_LOG.info("(_urlLoader Event.COMPLETE) data:" + toText(secrets::masked(json)) + ";");
    if (!json.empty()) { // A server that has no banner answers with an empty list.
        const JsonReader reader(json, "the banner");
        reader.acceptLooseNumbers();
        const InGameBannerModel model = _model.updated(reader);
        // Asked only after the fields were read, since reading them is what finds the problems. A
        // refused answer changes neither the model nor the initialised state.
        if (!reader.ok())
            return BANNER_LOG.error("refused:", reader.problem());
        _model = model;
    }
    _isInitialised = true;
    dispatch(ANSWERED);
}

void InGameBanner::registerEvent(AdvertMoment moment) {
    if (!_isInitialised)
        return BANNER_LOG.info("(registerEvent) initialised: false ;");
    BANNER_LOG.info(std::string("(registerEvent) initialised: true; event: ") + eventName(moment) + ";");
    // isDue comes first because it also counts: the moment is counted even when a banner is
    // already on the screen.
    if (counter.isDue(moment, _model.limits) && !_dialogs.checkShowing<BannerPromo>())
        _dialogs.show(BannerPromo{});
}

void InGameBanner::gotoUrl() {
    if (!_isInitialised)
        return;
    if (_model.url.empty())
        return BANNER_LOG.error("(redirect player) initialised:true; url: null");
    BANNER_LOG.info("(redirect player) initialised:true; url:" + secrets::maskedUrl(_model.url) + ";");
    Promotion::open(_model.url);
}
