/*
 * Gathers what the adverts need to know about the player and starts the banner and the offers with
 * it. A login, or a connection that comes back before an answer was had, sets off startOffers()
 * and startBanner(), which each ask the game server for the paid type through askAudience(). The
 * answer is joined with facts such as age, level and country, and goes to init() of the offers or
 * the banner. The static methods deal with addresses: open() hands a page to the phone, and
 * inStore() rewrites one for the store's program.
 */
#include "features/promo/Promotion.h"

#include "core/Log.h"
#include "core/Secrets.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "core/utils/DateUtil.h"
#include "core/utils/StringUtil.h"
#include "features/promo/InGameBanner.h"
#include "features/promo/offers/Offers.h"
#include "features/promo/offers/OffersHelper.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "services/MobileController.h"
#include "services/MobileDeviceModel.h"

#include <nlohmann/json.hpp>

Promotion::Promotion(SystemManager& systemManager) : _systemManager(systemManager) {
    auto& phone = *systemManager.getController<MobileController>();
    const auto start = [this] {
        // Tries left over from an earlier start are forgotten, so that they do not count against
        // this one.
        _offersAttempts.forget();
        _bannerAttempts.forget();
        startOffers();
        startBanner();
    };
    _loginListener = phone.on(Mobile::MOBILE_AUTHORIZED, [this, start] {
        // Cleared before the start, because the answer belonged to the former login, and while
        // this is true a returning connection starts nothing.
        _isAudienceKnown = false;
        start();
    });
    // The player may have come without a connection.
    _internetListener = phone.mobile().on(Mobile::INTERNET_AVAILABLE_CHANGE, [this, start, &phone] {
        // The first answer to either question sets the flag, and from then on a change of the
        // connection is ignored until the next login.
        if (phone.mobile().isPlayerThere() && !_isAudienceKnown)
            start();
    });
}

void Promotion::startBanner() {
    const MePlayerModel& me = _systemManager.getController<PlayerController>()->mePlayerModel();
    // The paid type is not known yet; 0 takes its place, and these facts go into the log line
    // only.
    const PromotionAudience facts = audience(0);
    Log::log(LOG, this,
             "inGameBannerInit - day_in :: timeSinceRegistrationSec =", me.timeSinceRegistrationSec(),
             "day_in =", facts.daysInGame, "player's country:", me.country(),
             "configured country:", facts.country);
    askAudience("inGameInit", _bannerAttempts, [this](const PromotionAudience& audience) {
        if (AppConfig::inGameURL().empty())
            return Log::log(LOG, this, "inGameBannerInit :: inGameUrl is not setup, skip init..");
        _systemManager.getModel<InGameBanner>()->init(AppConfig::inGameURL(), audience);
    });
}

void Promotion::startOffers() {
    const auto& helper = *_systemManager.getController<OffersHelper>();
    // The ids are read now and copied into the callback, so the offers start with the ids that
    // held when the question was asked.
    const std::string userId = helper.getUserId(), phoneId = helper.getUserId(true);
    if (userId.empty())
        return Log::log(LOG, this, "offersInit - abort, userID is null (no offer for guest w/o GC)");
    askAudience("offerInit", _offersAttempts, [=, this](const PromotionAudience& audience) {
        _systemManager.getModel<Offers>()->init(
            {AppConfig::offerURL(), AppConfig::offerAppID(), userId, phoneId, audience});
    });
}

// `attempts` is held by reference and `who` as a bare pointer until a later try or answer, so pass
// a member of this object and a string literal. Where no address of the mobile API is set, nothing
// is asked and nothing is tried again.
void Promotion::askAudience(const char* who, Attempts& attempts,
                            std::function<void(const PromotionAudience&)> known) {
    constexpr const char* METHOD = "core/auth/getpaidtype";
    if (URLConfig::mobileAPIURL().empty())
        return;
    auto askAgain = [=, this, &attempts] {
        attempts.again([=, this, &attempts] { askAudience(who, attempts, known); });
    };
    if (!InternetChecker::isInternetAvailable())
        return askAgain(); // without a connection there are no adverts either
    const Json question = paidTypeQuestion();
    Log::log(LOG, this, who, METHOD, question);
    auto& server = *_systemManager.getController<ServerConnection>();
    auto answered = _alive.guard([this, who, known, askAgain](const ServerAnswer& answer) {
        // A failed answer both asks for another try and goes on to the error line below. One that
        // arrived well but whose data cannot be read is logged and not asked for again.
        if (!answer.ok())
            askAgain();
        const JsonReader data(answer.data, METHOD);
        const int paidType = data.integer("paid_type", 0);
        if (!answer.ok() || !data.ok())
            return Log::error(LOG, this,
                              std::string("::") + who + " - callbackGetPaidType Error:", answer.error,
                              answer.data);
        _isAudienceKnown = true;
        known(audience(paidType));
    });
    // Two guards wrap the callback, one for the life of this object and one from whilePlaying(),
    // because it uses the controllers as well as this object.
    server.mobileApiRequest(METHOD, question,
                            server.gameServerManager().whilePlaying().guard(std::move(answered)));
}

Json Promotion::paidTypeQuestion() const {
    Mobile& mobile = _systemManager.getController<MobileController>()->mobile();
    // The id of the game service goes before the rest: with it the type is "gs", without it
    // "social" inside a social network and otherwise "guest". When it is empty, gs_id is sent as
    // null and not as an empty text.
    const std::string playerId = mobile.gameService().authenticated() ? mobile.gameService().uid() : "";
    const PhoneFacts& phone = Machine::current().phone.facts;
    return {{"tovu_id", MobileDeviceModel::tovuID()},
            {"mob_platform", mobile.gameServerManager().config().platform},
            {"game_type", !playerId.empty()            ? "gs"
                          : mobile.isInSocialNetwork() ? "social"
                                                       : "guest"},
            {"adv_id", phone.advertisingId},
            {"gs_id", playerId.empty() ? Json() : Json(playerId)},
            {"sn_name", mobile.socialManager().socialNetwork()},
            {"social_id", mobile.socialManager().userID()}};
}

// Reads the facts anew at each call, so an answer that comes late is joined with the level the
// player has by then. 86400 seconds since registration count as one day.
PromotionAudience Promotion::audience(int paidType) const {
    constexpr int DAY = 86400;
    const MePlayerModel& me = _systemManager.getController<PlayerController>()->mePlayerModel();
    return {.age = PromotionAudience::ageOf(me.birthday(), DateUtil::unixTime()),
            .gender = me.gender(),
            .level = me.level(),
            .paidType = paidType,
            .daysInGame = me.timeSinceRegistrationSec() / DAY,
            .country = AppConfig::text({"country"})};
}

bool Promotion::open(const std::string& address) {
    const std::string scheme = StringUtil::upperCase(address.substr(0, address.find(':') + 1));
    const bool isPage = scheme == "HTTP:" || scheme == "HTTPS:" || scheme == "MARKET:";
    // The phone is not asked at all for another scheme, and its own answer decides whether the
    // page counts as opened.
    const bool isOpen = isPage && Machine::current().phone.openAddress(address);
    Log::log(LOG, TypeKey::of<Promotion>(), isOpen ? "opened" : "could not open",
             secrets::maskedUrl(address));
    return isOpen;
}

std::string Promotion::inStore(const std::string& address) {
    constexpr std::string_view ID = "id=";
    // Looks for a parameter called exactly "id". In "?uid=7&id=abc" the first hit lies inside
    // "uid=", with a "u" before it, so the search goes on and finds "abc". All that follows is
    // kept, so "id=abc&hl=en" gives "abc&hl=en".
    for (size_t place = address.find(ID); place != std::string::npos; place = address.find(ID, place + 1)) {
        const std::string game = address.substr(place + ID.size());
        if (place > 0 && (address[place - 1] == '?' || address[place - 1] == '&') && !game.empty())
            return "market://details?id=" + game;
    }
    // An address without such a parameter, or with nothing after it, comes back unchanged.
    return address;
}
