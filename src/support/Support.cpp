/*
 * Gathers who plays and how far they are, and posts it to the support desk as a multipart form
 * with the log and a screenshot. A web page around the game reaches this through the functions
 * offered to it: createSupportData answers at once with the ticket, and uploadSnapshot then sends
 * the files under the names which that ticket holds. Both sendTicket and createSupportData first
 * call supportCalled, which lengthens the shared bottom text, and a snapshot puts that text
 * beneath the log. Requests go through one queue, which also outlives the single call.
 */
#include "support/Support.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "core/utils/DateUtil.h"
#include "core/utils/DisplayTreeUtil.h"
#include "framework/texts/LanguageManager.h"
#include "game/GameController.h"
#include "platform/display/Bitmap.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"
#include "support/CrashNote.h"

#include <ctime>
#include <nlohmann/json.hpp>
#include <random>

namespace {

constexpr const char* TEXT_FILE = "text/plain; charset=UTF-8";

// Plain letters can stand in a file name and in the boundary of a Content-Type header without
// quotes or escapes.
std::string randomLetters(int count) {
    static std::random_device random;
    std::string letters;
    while (static_cast<int>(letters.size()) < count)
        letters += static_cast<char>('a' + random() % 25);
    return letters;
}

// The time in the support desk's zone, and random letters that tell two tickets of one second apart.
std::string ticketId() {
    // The offset is added first and the sum is then read as UTC, so the device's own time zone
    // plays no part. A unix time of 0 becomes 14400 and gives "19700101040000_" and twelve
    // letters.
    constexpr int DESK_TIME_ZONE = 4 * 60 * 60;
    const std::time_t time = DateUtil::unixTime() + DESK_TIME_ZONE;
    std::tm parts{};
    gmtime_r(&time, &parts);
    char text[32];
    return std::string(text, std::strftime(text, sizeof text, "%Y%m%d%H%M%S", &parts)) + "_" +
           randomLetters(12);
}

// A multipart body that grows part by part. Each part opens with "--" and the boundary and ends
// with a line break, so parts can be added in any order. The boundary is drawn once for each form,
// since body and header must agree on it.
struct Form {
    const std::string boundary = randomLetters(32);
    std::string body;

    // The field, file name and type are written as they come, so they must hold no quotes or line
    // breaks.
    void addFile(const std::string& field, const std::string& fileName, const std::string& type,
                 ByteView content) {
        body += "--" + boundary + "\r\nContent-Disposition: form-data; name=\"" + field + "\"; filename=\"" +
                fileName + "\"\r\nContent-Type: " + type + "\r\n\r\n";
        body.append(content.text()).append("\r\n");
    }
    void addText(const std::string& field, const std::string& value) {
        body += "--" + boundary + "\r\nContent-Disposition: form-data; name=\"" + field + "\";\r\n\r\n" +
                value + "\r\n";
    }
    // The closing boundary, with its two extra dashes, is added to a temporary text and not to the
    // body, so the form stays open for more parts. The copy is needed because the view points into
    // that temporary, which is gone once the request is returned.
    HttpRequest requestTo(const std::string& url) const {
        return {.url = url,
                .post = true,
                .body = ByteView(body + "--" + boundary + "--\r\n").copy(),
                .headers = {{"Content-Type", "multipart/form-data; boundary=" + boundary}}};
    }
};

// A page may pass anything, or too little.
template <class Value> Value pageArgument(const Json& arguments, size_t index, Value otherwise) {
    // A missing argument becomes null, which is neither number nor string, so it ends up as the
    // fallback just like one of the wrong type. Without the check, get would throw on a value that
    // doesn't fit.
    const Json given = arguments.is_array() && index < arguments.size() ? arguments[index] : Json();
    const bool fits = std::is_arithmetic_v<Value> ? given.is_number() : given.is_string();
    return fits ? given.get<Value>() : otherwise;
}

// Turns the name of a function in the page into an Answer. No name gives an empty one, which
// uploadSnapshot tests for before it calls. The page's function gets one argument: the desk's
// answer, or null if the upload failed.
Support::Answer pageFunction(const std::string& name) {
    if (name.empty())
        return nullptr;
    return [name](const std::optional<std::string>& answer) {
        if (!Machine::current().page.call(name, Json::array({answer ? Json(*answer) : Json()})))
            Log::error(Support::LOG, TypeKey::of<Support>(), "Callback Call Error", name);
    };
}

}

Support::Support(SystemManager& systemManager, std::string startHeader)
    : _systemManager(systemManager),
      _bottomLogData(std::move(startHeader)) {
    // The game's server may well be there while the desk isn't.
    _requests.doNotGoOfflineOnNetwrorkError = true;
    // Crash notes can name the player only after the login, so this waits for the event.
    if (auto* players = systemManager.getController<PlayerController>())
        _playerListener = players->on(PlayerController::AUTH_COMPLETE, [players] {
            CrashNote::setPlayer(AppConfig::socialNetwork(), players->mePlayerModel().socialID());
        });
    if (!Device::isMobile() && Machine::current().page.isAvailable())
        offerToPage();
}

void Support::offerToPage() {
    PageBridge& page = Machine::current().page;
    // The page passes the desk's address and the name of the function to call afterwards. What it
    // gets back directly is the ticket, before anything is sent.
    _pageOffers.push_back(page.offer("createSupportData", [this](const Json& arguments) {
        return createSupportData(pageArgument<std::string>(arguments, 0, ""),
                                 pageFunction(pageArgument<std::string>(arguments, 1, "")));
    }));
    _pageOffers.push_back(page.offer("getScreenshot", [this](const Json& arguments) -> Json {
        if (!isAttachScreenShot)
            return nullptr;
        // The limits come before the casts, because a double too large for an int has no defined
        // result. A page that passes just [10] gets scale 4, blur 0 and quality 80.
        const double scale = std::clamp(pageArgument(arguments, 0, 1.0), 0.01, 4.0),
                     blur = std::clamp(pageArgument(arguments, 1, 0.0), 0.0, 255.0),
                     quality = std::clamp(pageArgument(arguments, 2, 80.0), 1.0, 100.0);
        return DisplayTreeUtil::getScreenShotBase64(static_cast<float>(scale), static_cast<int>(blur),
                                                    static_cast<int>(quality));
    }));
}

// Appends and never replaces: after two calls the text holds two blocks, the older one first. Both
// controllers must exist by then.
void Support::supportCalled() {
    const MePlayerModel& me = _systemManager.getController<PlayerController>()->mePlayerModel();
    const int lastLevel = _systemManager.getController<GameController>()->lastLevelPlayed();
    _bottomLogData += "\n gameUserID: " + AppConfig::gameUserID() +
                      "\n Has real cash payment: " + (me.hasRealCashPayment() ? "true" : "false") +
                      "\n Player level: " + std::to_string(me.level()) +
                      "\n Last played level: " + std::to_string(lastLevel);
}

// Each value is a string, even "game", because sendTicket reads all of them as strings and would
// throw on another type. The language chosen in the game goes before the one in the player's
// profile.
Json Support::userData() const {
    const MePlayerModel& me = _systemManager.getController<PlayerController>()->mePlayerModel();
    const std::string language = _systemManager.languageManager()->currentLanguageCode(),
                      network = AppConfig::socialNetwork(), phone = Device::isIOS() ? "ios" : "android",
                      site = network.empty() ? "none" : network;
    return {{"platform", Device::isMobile() ? phone : site},
            {"user_id", me.socialID()},
            {"game", "null"},
            {"email", ""},
            {"name", me.firstName() + " " + me.lastName()},
            {"lang", language.empty() ? me.languageCode() : language}};
}

void Support::sendTicket(const std::string& url, const std::string& message,
                         std::function<void(const std::string& answer)> callback) {
    supportCalled();
    Json fields = userData();
    // The email is still empty in userData, so one is made from the id: "42" becomes "42@" and the
    // configured domain.
    if (fields["email"] == "")
        fields["email"] =
            fields["user_id"].get<std::string>() + "@" + AppConfig::text({"facebook_mail_domain"});
    fields["message"] = message;
    fields["action"] = "add_ticket";

    Form form;
    form.addFile("file1", "log.txt", TEXT_FILE, Log::getLogData().value_or(""));
    for (const auto& [field, value] : fields.items())
        form.addText(field, value.get<std::string>());
    auto done = [callback](const HttpAnswer& answer) {
        if (callback)
            callback(answer.ok() ? std::string(answer.text()) : "Error");
    };
    _requests.load({.http = form.requestTo(url), .done = done});
}

Json Support::createSupportData(const std::string& url, Answer callback) {
    supportCalled();
    Json ticket = userData();
    const std::string id = ticketId();
    ticket["file0Name"] = id + "_scr.jpg";
    ticket["file1Name"] = id + "_log.txt";
    // Put off to a later turn of the clock, so that the caller has the ticket before the
    // screenshot and the upload begin. Everything is captured by value, as the arguments are gone
    // by then, and the guard is there because the call uses this object later.
    Machine::current().clock.call(
        0, _alive.guard([this, url, ticket, callback] { uploadSnapshot(url, ticket, callback); }));
    return ticket;
}

// Expects a ticket from createSupportData, as the file names are read from it. Called directly, it
// adds no new block to the bottom text.
void Support::uploadSnapshot(const std::string& url, const Json& ticket, Answer callback,
                             const std::string& screenShotField, const std::string& logField) {
    constexpr int JPEG_QUALITY = 70;
    Form form;
    const JsonReader reader(ticket, "ticket");
    // With screenshots switched off or no picture to be had, the part is left out and the rest
    // still goes.
    if (const auto picture = isAttachScreenShot ? DisplayTreeUtil::getScreenShot() : std::nullopt)
        form.addFile(screenShotField, reader.text("file0Name"), "image/jpeg", picture->toJpeg(JPEG_QUALITY));
    if (isAttachLog)
        form.addFile(logField, reader.text("file1Name"), TEXT_FILE,
                     Log::getLogData().value_or("") + "\n" + _bottomLogData);
    // Empty values are skipped, which is what happens to the email that userData leaves blank.
    for (const char* field : {"email", "name", "platform", "user_id"})
        if (const std::string value = reader.text(field, ""); !value.empty())
            form.addText(field, value);
    auto done = [this, callback](const HttpAnswer& answer) {
        if (answer.ok())
            Log::log(LOG, this, "Snapshot Sent...", answer.text());
        else
            Log::error(LOG, this, "Snapshot Send Error", answer.problem);
        // No value tells the callback that the upload failed, while an empty answer from the desk
        // still counts as one.
        if (callback)
            callback(answer.ok() ? std::optional<std::string>(answer.text()) : std::nullopt);
    };
    _requests.load({.http = form.requestTo(url), .done = done});
}
