/*
 * Creates the statistics services that the configuration allows and sends their events over HTTP.
 * addStatistic picks one by its kind and registers it with Statistics. DeltaDNAService gathers
 * events and posts them in batches, while the Amplitude and Nanigans ones send a request for each
 * event. Answers are ignored, so an event whose request fails is not sent again.
 */
#include "attic/services/AnalyticsServices.h"

#include "core/config/Device.h"
#include "core/config/URLConfig.h"
#include "core/utils/DateUtil.h"
#include "core/utils/StringUtil.h"
#include "platform/machine/Machine.h"
#include "statistics/FacebookStatService.h"

#include <nlohmann/json.hpp>

#include <ctime>

namespace {

HttpValues asValues(const Json& fields) {
    HttpValues values;
    for (const auto& [name, value] : fields.items())
        values.emplace_back(name, ObjectUtil::toText(value));
    return values;
}

void sendAndForget(HttpRequest request) {
    // The call returns a handle that would end with this statement; release() gives it up so that
    // the request outlives it.
    Machine::current().http.send(std::move(request), [](const HttpAnswer&) {}).release();
}

// Universal time minus the device's.
int64_t millisecondsOffset() {
    const std::time_t now = DateUtil::unixTime();
    std::tm local{};
    localtime_r(&now, &local);
    // tm_gmtoff counts seconds east of universal time, so two hours east gives -7200000. It is
    // widened before the multiplication, and includes summer time when that is in force.
    return -int64_t{local.tm_gmtoff} * 1000;
}

// Its address carries the key: "https://host/path?api_key=KEY".
std::shared_ptr<StatisticsService> makeAmplitude(const std::string& userID, const std::string& session) {
    const std::string url = AppConfig::text({"stats", "amplitude", "url"});
    const size_t mark = url.find('?');
    // The part up to the first '?' becomes the address, and a second '?' with what follows is
    // dropped. From "api_key=KEY" the text after '=' is taken, so the key must be the sole
    // parameter. Without a '?' the key comes out empty.
    const std::string query =
        mark == url.npos ? "" : url.substr(mark + 1, url.find('?', mark + 1) - mark - 1);
    return std::make_shared<AmplitudeService>(
        userID, url.substr(0, mark),
        HttpValues{{"api_key", query.substr(query.find('=') + 1)}, {"session_id", session}});
}

std::shared_ptr<StatisticsService> makeDeltaDNA(const std::string& userID, const std::string& session) {
    HttpValues parameters = {{"platform", Device::isIOS() ? "IOS" : "ANDROID"}, {"sessionID", session}};
    if (AppConfig::has("server_name"))
        parameters.emplace_back("serverName", AppConfig::text({"server_name"}));
    return std::make_shared<DeltaDNAService>(userID,
                                             AppConfig::text({"stats", "deltadna", "android", "url"}) + "/" +
                                                 AppConfig::text({"stats", "deltadna", "android", "key"}) +
                                                 "/",
                                             std::move(parameters));
}

}

void addStatistic(std::string_view kind, const std::string& userID) {
    // The session is named by the second in which the service is added.
    const std::string session = std::to_string(DateUtil::unixTime());
    // This kind needs no switch in the configuration, unlike the others; an unknown kind adds
    // nothing.
    if (kind == "facebook")
        Statistics::addService(std::make_shared<FacebookStatService>());
    else if (kind == "deltaDNA" && AppConfig::isEnableStatisticDeltaDNA())
        Statistics::addService(makeDeltaDNA(userID, session));
    else if (kind == "amplitude" && AppConfig::flag({"stats", "amplitude", "enabled"}))
        Statistics::addService(makeAmplitude(userID, session));
    else if (kind == "nanigans" && AppConfig::isEnableStatisticNanigans())
        Statistics::addService(
            std::make_shared<NanigansService>(userID, URLConfig::statisticNanigans(), HttpValues()));
}

void DeltaDNAService::track(const std::string& event, const Json& fields) {
    Json record = {{"eventName", event},
                   {"userID", _userID},
                   {"eventTimestamp", DateUtil::now()},
                   {"timezoneOffset", millisecondsOffset()},
                   {"eventParams", fields}};
    // Written last, so a parameter replaces a field of the same name.
    for (const auto& [name, value] : _parameters)
        record[name] = value;
    _events.push_back(toText(record));
    // With a bulk length of 3, the first event starts the timer, the second just waits and the
    // third sends at once. With a length of 1 no timer is ever started.
    if (std::ssize(_events) >= AppConfig::statisticDeltaDNA_BulkLength())
        send();
    else if (_events.size() == 1)
        Machine::current().clock.call(AppConfig::statisticDeltaDNA_BulkInterval(),
                                      _gathering.guard([this] { send(); }));
}

void DeltaDNAService::send() {
    // When a batch fills up early its timer is still waiting, so the guard is reset before the
    // next batch starts its own.
    _gathering.reset();
    // The events are JSON text already and need only commas between them. Emptying the list here
    // lets the next event count as the first again and start a timer.
    const std::string body = R"({"eventList":[)" + StringUtil::join(std::exchange(_events, {}), ",") + "]}";
    sendAndForget({.url = _url,
                   .post = true,
                   .body = ByteView(body).copy(),
                   .headers = {{"Content-Type", "application/json"}}});
}

void AmplitudeService::track(const std::string& event, const Json& fields) {
    HttpValues form = _parameters;
    // The whole event travels as JSON text in one form field, beside the key and the session.
    form.emplace_back("event", toText({{"user_id", _userID},
                                       {"event_type", event},
                                       {"time", DateUtil::now()},
                                       {"event_properties", fields}}));
    sendAndForget({.url = _url, .post = true, .form = std::move(form)});
}

void NanigansService::track(const std::string& event, const Json& fields) {
    // Here the event's fields become form values of their own, followed by its name and the user.
    HttpValues form = asValues(fields);
    form.insert(form.end(), {{"event", event}, {"user_id", _userID}});
    sendAndForget({.url = _url, .form = std::move(form)});
}
