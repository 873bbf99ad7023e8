#include "features/promo/OffersService.h"

#include "core/Log.h"

static const HttpValues HEADERS = {{"Content-type", "application/json"}};

void OffersService::load(OffersServiceVO player, Answered answered) {
    _player = std::move(player);
    _question.clear();
    ask(_player.userId, [this, answered = std::move(answered)](std::optional<OffersAnswer> first) {
        if (!first || !hasTwoIds())
            return answered(std::move(first));
        ask(_player.mobileUserId, [first, answered](const std::optional<OffersAnswer>& second) mutable {
            if (second)
                first->merge(*second);
            answered(std::move(first));
        });
    });
}

void OffersService::ask(const std::string& userId, Answered answered) {
    const PromotionAudience& audience = _player.audience;
    const HttpValues values = {{"user_id", userId},
                               {"country", audience.country},
                               {"app_id", _player.appId},
                               {"age", std::to_string(audience.age)},
                               {"sex", std::to_string(audience.gender)},
                               {"level", std::to_string(audience.level)},
                               {"paid", std::to_string(audience.paidType)},
                               {"days_in", std::to_string(audience.daysInGame)}};
    _question.doNotGoOfflineOnNetwrorkError = true;
    _question.load({{.url = _player.server + "get/" + _player.appId, .form = values, .headers = HEADERS},
                    [answered = std::move(answered)](const HttpAnswer& answer) {
                        if (!answer.ok())
                            Log::error(LOG, "no offers:", answer.problem);
                        answered(answer.ok() ? OffersAnswer::read(answer.body) : std::nullopt);
                    }});
}

void OffersService::accept(const OfferVO& offer) {
    const HttpValues values = {{"offer_id", std::to_string(offer.id)}};
    tell("accept/", _player.userId, values);
    if (offer.isForMobile && hasTwoIds())
        tell("accept/", _player.mobileUserId, values);
}

void OffersService::complete(const AcceptedVO& offer, const StepsVO& step, int level) {
    const HttpValues values = {{"offer_id", std::to_string(offer.id)},
                               {"level", std::to_string(level)},
                               {"step_id", std::to_string(step.id)}};
    tell("mob/complete/", _player.userId, values);
    if (hasTwoIds())
        tell("mob/complete/", _player.mobileUserId, values);
}

void OffersService::tell(const char* what, const std::string& userId, HttpValues values) {
    values.emplace_back("user_id", userId);
    _reports.doNotGoOfflineOnNetwrorkError = true;
    _reports.load(
        {{.url = _player.server + what + _player.appId, .form = std::move(values), .headers = HEADERS},
         [what](const HttpAnswer& answer) {
             if (!answer.ok())
                 Log::error(LOG, what, "failed:", answer.problem);
         }});
}
