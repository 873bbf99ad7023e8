/*
 * Answers the requests of a local HTTP server. handle unpacks the values and asks the traffic for
 * a fault; some faults answer at once, while the rest let route do its work and then spoil or
 * delay the result. route chooses by path between the configuration, content files, the game
 * server, the networks, other games and reports. The links that are given out are built from the
 * address, which is empty until listen has set it, so listen must come before any request is
 * answered.
 */
#include "backstage/server/Site.h"

#include "backstage/JsonFile.h"
#include "backstage/server/OtherGames.h"
#include "core/utils/ObjectUtil.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"

namespace backstage {

namespace {

constexpr int NOT_FOUND = 404, SERVER_ERROR = 500, GATEWAY_TIMEOUT = 504;

WebAnswer jsonAnswer(const Json& json) {
    return {toText(json)};
}

// What follows `start` in a path that begins with it.
std::optional<std::string> after(std::string_view start, const std::string& path) {
    return path.starts_with(start) ? std::optional(path.substr(start.size())) : std::nullopt;
}

// "fb/level/end" is the method "level/end" at the place "fb".
std::pair<std::string, std::string> placeAndMethod(const std::string& path) {
    // Without a slash the whole path is the place and the method is empty: "fb" gives "fb" and "".
    // The second min keeps substr from starting past the end, which would throw.
    const size_t slash = std::min(path.find('/'), path.size());
    return {path.substr(0, slash), path.substr(std::min(slash + 1, path.size()))};
}

// The game may wrap all values in one, as Base64 of JSON.
Json valuesOf(const WebRequest& request) {
    // Wrapped values replace the whole request, so other values beside "data" are dropped. If
    // "data" isn't Base64 of a JSON object, the request's plain values are used, "data" among
    // them.
    if (auto wrapped = request.values.find("data"); wrapped != request.values.end()) {
        std::string problem;
        if (auto values = parseJson(Base64Fast::decode(wrapped->second), "data", &problem);
            values && values->is_object())
            return *values;
    }
    return request.values;
}

// The place is cut off for the game but the network is kept: "/game/fb/level/end" becomes
// "level/end", and "/rest/ok/share.addLink" becomes "ok/share.addLink". Other paths stay whole.
std::string trafficName(const std::string& path) {
    if (auto rest = after("/game/", path))
        return placeAndMethod(*rest).second;
    return after("/rest/", path).value_or(path);
}

// Goes down through arrays and objects and changes the numbers in place, 3 to 3.0. Booleans,
// strings and nulls stay as they are.
void writeFractions(Json& value) {
    if (value.is_structured())
        for (Json& element : value)
            writeFractions(element);
    else if (value.is_number_integer())
        value = value.get<double>();
}

}

// What follows from the request is not repeated.
Json inFewWords(const std::string& method, Json answer) {
    constexpr std::string_view ONLY_SERVER_KNOWS[] = {"auth", "mail/accept", "event/acceptreward"};
    // For the methods in the list the sections stay, since the game can't work them out from its
    // own request. An answer without "data" loses nothing, but its numbers are still rewritten.
    if (answer.contains("data") &&
        std::ranges::find(ONLY_SERVER_KNOWS, method) == std::end(ONLY_SERVER_KNOWS))
        for (const char* section :
             {"time", "profile", "user_levels", "user_boosters", "heroes", "color_skills", "resources",
              "open_chests", "time_life_recover", "wheel_prize", "owed_spins"})
            answer["data"].erase(section);
    writeFractions(answer);
    return answer;
}

// The members are built in the order of their declaration. The HTTP server is the last, so all
// that its handler uses exists before it and is destroyed after it.
Site::Site(Folder& folder, const Folder& content, const Seal& seal, Players& players,
           const Programme& programme, Traffic& traffic)
    : _folder(folder),
      _content(content),
      _programme(programme),
      _traffic(traffic),
      _gameServer({players, seal, programme, _address}),
      _networks(seal, players.settings(), _address),
      _http(Machine::current().clock, [this](const WebRequest& request) { return handle(request); }) {}

int Site::listen(int wishedPort) {
    // The address takes the port that was really given, which may differ from the wished one.
    const int port = _http.listen(wishedPort);
    _address = "http://127.0.0.1:" + std::to_string(port);
    return port;
}

WebAnswer Site::handle(const WebRequest& request) {
    constexpr double FOR_EVER = 1e9;
    const Json values = valuesOf(request);
    const Fault fault = _traffic.pass(trafficName(request.path), values, true);
    // The kinds that return from this switch never reach route, so such a request changes nothing
    // on the server. FOR_EVER is about 31 years in seconds, longer than a client will wait.
    switch (fault.kind) {
    case Fault::SILENT:
        return {.delay = FOR_EVER};
    case Fault::GONE:
        return {.breaksOff = true};
    case Fault::NONSENSE:
        return {"<html>Once upon a time", "text/html"};
    case Fault::FAILING:
        return {.body = R"({"error": "out of order"})", .status = SERVER_ERROR};
    case Fault::CANCELLED:
        return {.body = R"({"error": "refused"})"};
    default:
        break;
    }
    // For the remaining faults the work is done first and only the answer suffers. With OVERDUE or
    // LOST the player's record may have changed although the game hears of a failure, so a
    // repeated request meets the new state.
    WebAnswer answer = route(request, values);
    if (fault.kind == Fault::OVERDUE)
        answer = {.body = "<html>Gateway Timeout", .status = GATEWAY_TIMEOUT};
    // Only answers under "/game/" are sure to be JSON. Pages and files would make the parsing
    // throw.
    if (fault.kind == Fault::TERSE && request.path.starts_with("/game/"))
        answer.body = toText(inFewWords(trafficName(request.path), Json::parse(answer.body)));
    answer.delay = fault.kind == Fault::SLOW ? fault.seconds : 0;
    answer.breaksOff = fault.kind == Fault::LOST;
    return answer;
}

// Exact paths and fixed beginnings are tried before the networks' pages, because those take their
// name from the first part of whatever path is left: "/fb/story" is the page "story" of "fb". Put
// earlier, that step would see the other paths too.
WebAnswer Site::route(const WebRequest& request, const Json& values) {
    const std::string& path = request.path;
    if (path == "/enter")
        return jsonAnswer({{"server_url", after("http://", _address).value()}});
    if (path == CONFIGURATION)
        return jsonAnswer(configuration());
    if (path == "/online")
        return {"1", "text/plain"};
    if (auto name = after("/content/", path))
        return file(*name);
    if (auto rest = after("/game/", path)) {
        const auto [place, method] = placeAndMethod(*rest);
        // The work is wrapped in a function so that the traffic's manner, if one is set, can
        // decide whether and when the game server is called. Without a manner it is called
        // directly.
        auto carryOut = [&] { return _gameServer.answer(place, method, values); };
        if (!_traffic.manner())
            return jsonAnswer(carryOut());
        const Reply reply = _traffic.manner()(method, values, carryOut);
        return {.body = toText(reply.json), .status = reply.status};
    }
    if (auto rest = after("/rest/", path)) {
        const auto [network, method] = placeAndMethod(*rest);
        return jsonAnswer(_networks.call(network, method, values));
    }
    if (auto call = after("/games/", path))
        return jsonAnswer(otherGames(*call, values, _address, _content, _folder));
    if (path == "/log" || path == "/bug" || path == "/ticket" || path == "/logger.php")
        return jsonAnswer(keepReport(path.substr(1), values));
    const auto [network, page] = placeAndMethod(after("/", path).value_or(""));
    if (auto html = _networks.page(network, page, values, request.cookie))
        return {*html, "text/html"};
    return {.body = R"({"error": "no such page"})", .status = NOT_FOUND};
}

// The configuration that comes with the game, with backstage's addresses filled in.
Json Site::configuration() const {
    const std::string content = _address + "/content/";
    Json config = readJsonFile(_content, "install/embedded/config.json");
    // update replaces whole top-level entries and keeps the others from the file. The parts in
    // braces or percent signs are left as they are for whoever uses the address. The file is read
    // anew for each request, so the current address and programme count.
    config.update({{"version_url", content + "mobile_version.json"},
                   {"language_dir_url", content + artFolder(_content) + "/"},
                   {"postings_config_url", content + "online/postings.json"},
                   {"mobile_check_internet_url", _address + "/online"},
                   {"mobile_api_url", _address + "/game/mobile/{method}"},
                   {"mobile_verify_purchase_url", _address + "/game/verify/{method}"},
                   {"mobile_log_url", _address + "/log"},
                   {"bug_report_url", _address + "/bug?system={snname}"},
                   {"mobile_posts_url", content + "online/"},
                   {"mobile_ok_share_url", _address + "/rest/ok/share.addLink"},
                   {"mobile_facebook_og", {{"fb_action_url", _address + "/fb/story"}}},
                   {"application_fb", _address + "/fb/game"},
                   {"prefail_video", 1}});
    for (const std::string network : NETWORKS) {
        config["mobile_social_main_url"][network] = _address + "/game/" + network + "/{method}";
        config["mobile_social_app_id"][network] = OtherNetworks::APP_ID;
        // "fb" gets only the main address and the app id here; the pages for login and sharing and
        // the REST address are set for the other networks.
        if (network == "fb")
            continue;
        const std::string pages = _address + "/" + network;
        config["mobile_social_auth_url"][network] =
            pages + "/login?app_id=%APP_ID%&redirect_uri=%REDIRECT_URL%";
        config["mobile_social_auth_callback_url"][network] = pages + "/done";
        config["mobile_social_share_url"][network] = pages + "/share";
        config["mobile_social_rest_url"][network] = _address + "/rest/" + network + "/{method}";
    }
    if (_programme.laterContent)
        config["version_url_base_content"] = content + "mobile_version_base.json";
    if (_programme.news)
        config["news"] = {{"title_tag", "rehearsal_news_title"},
                          {"text_tag", "rehearsal_news_text"},
                          {"image_url", content + "backstage/poster.jpg"},
                          {"main_btn", "force_ok_btn"},
                          {"enable_close_btn", true}};
    if (_programme.otherGames)
        config["tovu_cross_promo"]["android"] = {{"offer_url", _address + "/games/"},
                                                 {"offer_app_id", OtherNetworks::APP_ID},
                                                 {"ingame_url", _address + "/games/banner"}};
    return config;
}

WebAnswer Site::file(const std::string& name) const {
    // A name that insideName gives no result for, a folder and a file that can't be read all end
    // in the same 404. "online/postings.json" is looked up as "server/online/postings.json".
    const std::optional<std::string> inside = insideName(name);
    if (inside && !_content.isFolder("server/" + *inside))
        if (auto bytes = _content.readText("server/" + *inside))
            return {std::move(*bytes), "application/octet-stream"};
    return {.body = R"({"error": "no such file"})", .status = NOT_FOUND};
}

// Logs, live logs, bug reports and tickets. The latest one of each kind lies in the folder "reports".
Json Site::keepReport(const std::string& kind, const Json& values) {
    std::string text;
    for (const auto& [name, value] : values.items())
        text += "---- " + name + "\n" + ObjectUtil::toText(value) + "\n";
    // route passes only four kinds, so there are at most four files, such as "reports/bug.txt",
    // and a new report overwrites the last of its kind.
    const std::string name = "reports/" + kind + ".txt";
    // A report without values is refused before the write, so it doesn't wipe out the one that is
    // kept.
    if (text.empty() || !_folder.write(name, text))
        return {{"result", "error"}, {"error", "nothing was kept"}};
    return {{"result", "success"}, {"data", {{"url_to_log", "file://" + (_folder.root() / name).string()}}}};
}

}
