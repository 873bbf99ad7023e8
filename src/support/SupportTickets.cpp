/*
 * Builds tickets for the support desk and posts them as multipart forms. The player's data and the
 * bottom text come from SupportData, through whoAsks. Both ways of sending, the plain ticket and
 * the snapshot, fill a Form, close it with end and hand it to post, which makes the request and
 * passes on the outcome. createSupportData returns before its upload has begun.
 */
#include "support/SupportTickets.h"

#include "core/AppConfig.h"
#include "core/DateUtil.h"
#include "core/DisplayUtil.h"
#include "core/Log.h"
#include "platform/display/Bitmap.h"
#include "platform/machine/Machine.h"
#include "support/SupportData.h"

#include <ctime>
#include <nlohmann/json.hpp>
#include <random>

namespace {

constexpr const char* TEXT_FILE = "text/plain; charset=UTF-8";

// Letters alone need no quotes or escapes, neither in a file name nor in the boundary.
std::string randomLetters(int count) {
    static std::random_device random;
    std::string letters;
    while (static_cast<int>(letters.size()) < count)
        letters += static_cast<char>('a' + random() % 25);
    return letters;
}

// The desk's own time of day, and letters that tell two of the same second apart.
std::string ticketId() {
    // Shifting the time by four hours and reading it as UTC gives the desk's clock on a device in
    // any zone: 20:30 UTC on one day is written as 00:30 of the next.
    constexpr int DESK_TIME_ZONE = 4 * 60 * 60;
    const std::time_t time = DateUtil::unixTime() + DESK_TIME_ZONE;
    std::tm parts{};
    gmtime_r(&time, &parts);
    char text[32];
    return std::string(text, std::strftime(text, sizeof text, "%Y%m%d%H%M%S", &parts)) + "_" +
           randomLetters(12);
}

// Collects the parts of one request. The boundary is fixed when the form is made, because it
// separates the parts and also has to appear in the header that post writes.
struct Form {
    const std::string boundary = randomLetters(32);
    std::string body;

    // Names and type go in unescaped, so they must be free of quotes and line breaks. The empty
    // line before the content is what ends the part's headers.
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
    // Call it once, after the last part: a reader of the form takes this line as its end and
    // ignores what follows.
    void end() { body += "--" + boundary + "--\r\n"; }
};

}

// Brings the bottom text up to date first, so that a snapshot sent afterwards shows the player's
// present progress.
Json SupportTickets::whoAsks() {
    _data.supportCalled();
    return _data.userData();
}

void SupportTickets::sendTicket(const std::string& url, const std::string& message,
                                std::function<void(const std::string& answer)> callback) {
    Json fields = whoAsks();
    // The desk's form gets an email made from the player's id when there is none, so "42" turns
    // into "42@" and the configured domain.
    if (fields["email"] == "")
        fields["email"] =
            fields["user_id"].get<std::string>() + "@" + AppConfig::text({"facebook_mail_domain"});
    fields["message"] = message;
    fields["action"] = "add_ticket";

    Form form;
    form.addFile("file1", "log.txt", TEXT_FILE, Log::getLogData().value_or(""));
    for (const auto& [field, value] : fields.items())
        form.addText(field, value.get<std::string>());
    form.end();
    // post reports a failure as no value, and this turns it into the text "Error" for callers that
    // expect a plain string.
    post(url, form.boundary, form.body, [callback](const std::optional<std::string>& answer) {
        if (callback)
            callback(answer.value_or("Error"));
    });
}

Json SupportTickets::createSupportData(const std::string& url, Answer callback) {
    Json ticket = whoAsks();
    const std::string id = ticketId();
    ticket["file0Name"] = id + "_scr.jpg";
    ticket["file1Name"] = id + "_log.txt";
    // The upload waits for a later turn of the clock, so the caller knows the file names before it
    // starts. The captured copies outlive this call, and the guard covers the use of this object.
    Machine::current().clock.call(
        0, _alive.guard([this, url, ticket, callback] { uploadSnapshot(url, ticket, callback); }));
    return ticket;
}

void SupportTickets::uploadSnapshot(const std::string& url, const Json& ticket, Answer callback,
                                    const std::string& screenShotField, const std::string& logField) {
    constexpr int JPEG_QUALITY = 70;
    Form form;
    const JsonReader reader(ticket, "ticket");
    // Without a picture, or with screenshots switched off, the form simply lacks that file.
    if (const auto picture = isAttachScreenShot ? DisplayUtil::getScreenShot() : std::nullopt)
        form.addFile(screenShotField, reader.text("file0Name"), "image/jpeg", picture->toJpeg(JPEG_QUALITY));
    if (isAttachLog)
        form.addFile(logField, reader.text("file1Name"), TEXT_FILE,
                     Log::getLogData().value_or("") + "\n" + _data.bottomLogData());
    // Just these four fields of the ticket are sent, and an empty one is skipped, as a blank email
    // is.
    for (const char* field : {"email", "name", "platform", "user_id"})
        if (const std::string value = reader.text(field, ""); !value.empty())
            form.addText(field, value);
    form.end();
    post(url, form.boundary, form.body, std::move(callback));
}

// Logs the outcome and then tells the callback, if there is one: the desk's text, or no value on
// failure. The boundary must be the one the body was built with, or the desk can't split it into
// parts.
void SupportTickets::post(const std::string& url, const std::string& boundary, const std::string& body,
                          Answer callback) {
    auto done = [callback](const HttpAnswer& answer) {
        if (answer.ok())
            Log::log(LOG, "Ticket Sent...", answer.text());
        else
            Log::error(LOG, "Ticket Send Error", answer.problem);
        if (callback)
            callback(answer.ok() ? std::optional<std::string>(answer.text()) : std::nullopt);
    };
    // Set before the load, so that a desk that can't be reached doesn't put the whole game
    // offline.
    _requests.doNotGoOfflineOnNetwrorkError = true;
    _requests.load({.http = {.url = url,
                             .post = true,
                             .body = ByteView(body).copy(),
                             .headers = {{"Content-Type", "multipart/form-data; boundary=" + boundary}}},
                    .done = done});
}
