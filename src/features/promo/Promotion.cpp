#include "features/promo/Promotion.h"

#include "core/AppConfig.h"
#include "core/DateUtil.h"
#include "core/Log.h"
#include "core/Secrets.h"
#include "core/StringUtil.h"
#include "core/SystemManager.h"
#include "core/URLConfig.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "services/MobileController.h"

#include <cstdio>
#include <nlohmann/json.hpp>

Promotion::Promotion(SystemManager& systemManager)
    : _systemManager(systemManager),
      _loginListener(systemManager.getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED,
                                                                         [this] { askPaidType(); })) {}

void Promotion::askPaidType() {
    if (URLConfig::mobileAPIURL().empty())
        return;
    Mobile& mobile = _systemManager.getController<MobileController>()->mobile();
    const std::string playerId = mobile.gameService().authenticated() ? mobile.gameService().uid() : "";
    const PhoneFacts& phone = Machine::current().phone.facts;
    const char* gameType = !playerId.empty() ? "gs" : mobile.isInSocialNetwork() ? "social" : "guest";
    _systemManager.getController<ServerConnection>()->mobileApiRequest(
        "core/auth/getpaidtype",
        {{"tovu_id", phone.deviceId},
         {"mob_platform", mobile.gameServerManager().config().platform},
         {"game_type", gameType},
         {"adv_id", phone.advertisingId},
         {"gs_id", playerId.empty() ? Json() : Json(playerId)},
         {"sn_name", mobile.socialManager().socialNetwork()},
         {"social_id", mobile.socialManager().userID()}},
        _alive.guard([this](const ServerAnswer& answer) {
            if (answer.ok() && !answer.isEmulated)
                paidTypeAnswered(answer.data);
        }));
}

void Promotion::paidTypeAnswered(const Json& data) {
    constexpr int DAY = 86400;
    JsonReader answer(data, "core/auth/getpaidtype");
    const int paidType = answer.integer("paid_type", 0);
    if (!answer.ok())
        return Log::error(LOG, answer.problem());
    const MePlayerModel& me = _systemManager.getController<PlayerController>()->mePlayerModel();
    dispatch(AUDIENCE_KNOWN, {.age = ageOf(me.birthday(), DateUtil::unixTime()),
                              .gender = me.gender(),
                              .level = me.level(),
                              .paidType = paidType,
                              .daysInGame = me.timeSinceRegistrationSec() / DAY,
                              .country = AppConfig::text({"country"})});
}

int Promotion::ageOf(const std::string& birthday, int64_t now) {
    int year = 0, month = 0, day = 0;
    if (std::sscanf(birthday.c_str(), "%d-%d-%d", &year, &month, &day) != 3)
        return 0;
    const std::time_t moment = now;
    std::tm today{};
    localtime_r(&moment, &today);
    const bool isStillToCome = std::pair(month, day) > std::pair(today.tm_mon + 1, today.tm_mday);
    return std::max(0, today.tm_year + 1900 - year - isStillToCome);
}

bool Promotion::open(const std::string& address) {
    const std::string scheme = StringUtil::upperCase(address.substr(0, address.find(':') + 1));
    const bool isPage = scheme == "HTTP:" || scheme == "HTTPS:" || scheme == "MARKET:";
    const bool isOpen = isPage && Machine::current().phone.openAddress(address);
    Log::log(LOG, isOpen ? "opened" : "could not open", secrets::maskedUrl(address));
    return isOpen;
}

std::string Promotion::inStore(const std::string& address) {
    constexpr std::string_view ID = "id=";
    for (size_t place = address.find(ID); place != std::string::npos; place = address.find(ID, place + 1)) {
        const std::string game = address.substr(place + ID.size());
        if (place > 0 && (address[place - 1] == '?' || address[place - 1] == '&') && !game.empty())
            return "market://details?id=" + game;
    }
    return address;
}
