/*
 * Uploads the two logs, shortened where they are long, and then opens a letter to support that
 * names the address of the uploaded log. sendLog builds one request and keeps it, send starts it,
 * and received either starts it again or goes on to the letter, so a failed upload delays the
 * letter but doesn't prevent it. _request, _callback and _failures belong to the upload under way,
 * so a new sendLog has to wait until isLogSent is true again.
 */
#include "support/LogSender.h"

#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "core/config/URLConfig.h"
#include "framework/texts/LanguageManager.h"
#include "platform/machine/Machine.h"
#include "services/MobileController.h"
#include "services/MobileDeviceModel.h"
#include "statistics/DeviceInfo.h"
#include "support/DebugMobileUtils.h"

#include <nlohmann/json.hpp>

namespace {

// A fact that the device does not know is left out of the letter.
std::string deviceLines() {
    std::string lines;
    if (Device::deviceName() != "unknown")
        lines += "Device.deviceName = " + Device::deviceName() + "\n";
    // The two sources spell a missing name differently, hence the small letters above and the
    // capitals here.
    if (DeviceInfo::deviceName() != "UNKNOWN")
        lines += "DeviceInfo.deviceName = " + DeviceInfo::deviceName() + "\n";
    if (!Device::model().empty() && Device::model() != "unknown")
        lines += "Device.model = " + Device::model();
    return lines;
}

// Where the server put the logs; empty when it didn't take them.
std::string logAddress(std::string_view answer) {
    // An answer that isn't a JSON object, or whose "result" isn't "success", gives an empty text,
    // and mailBody then leaves out the section for the log.
    const auto json = parseJson(answer, "the log server's answer");
    if (!json || !json->is_object())
        return {};
    const JsonReader reader(*json, "the log server's answer");
    return reader.text("result", "") == "success" ? reader.object("data").text("url_to_log", "") : "";
}

}

LogSender::LogSender(SystemManager& systemManager, DebugMobileUtils& debugMobileUtils)
    : _systemManager(systemManager),
      _debugMobileUtils(debugMobileUtils) {
    // The game's server may well be there while the one for logs isn't.
    _requester.doNotGoOfflineOnNetwrorkError = true;
}

// The middle of a long log is left out, because its beginning and its end tell the most.
std::string LogSender::cut(std::string_view log) const {
    // Where each line begins. What follows the last newline counts as a line even when it's empty,
    // so "a\nb\n" has the starts 0, 2 and 4.
    std::vector<size_t> lineStarts = {0};
    for (size_t end = log.find('\n'); end != std::string_view::npos; end = log.find('\n', end + 1))
        lineStarts.push_back(end + 1);
    const size_t kept = cutKeepLinesFromStart + cutKeepLinesFromEnd;
    if (AppConfig::isDevVersion() || kept == 0 || lineStarts.size() <= kept)
        return std::string(log);

    // There are more lines than are kept here, so both indexes are in range and the head ends
    // before the tail. Keeping one line of each from "a\nb\nc", with the starts 0, 2 and 4,
    // headEnd is 2 - 1 = 1, without the newline, and tailStart is 4: "a" and "c" remain around the
    // marker. Zero needs its own case on both sides: lineStarts[0] - 1 would wrap round to a huge
    // number, and the tail's index would lie past the end.
    const size_t headEnd = cutKeepLinesFromStart > 0 ? lineStarts[cutKeepLinesFromStart] - 1 : 0,
                 tailStart = cutKeepLinesFromEnd > 0 ? lineStarts[lineStarts.size() - cutKeepLinesFromEnd]
                                                     : log.size();
    return std::string(log.substr(0, headEnd)) + "\n\n(... log cutter was here ...)\n\n" +
           std::string(log.substr(tailStart));
}

void LogSender::sendLog(const Log::Texts& logs, std::function<void()> callback) {
    constexpr double LONGEST_WAIT = 20 * 60, LONGEST_SILENCE = 30; // a slow network needs long for a log
    const std::string url = URLConfig::mobileLogURL();
    if (url.empty()) // nobody takes logs, but support still reads letters
        return openLetter("");
    _callback = std::move(callback);
    _failures = 0;
    _isLogSent = false;
    _debugMobileUtils.liveLogSeverMoveToSafeDir();
    // A log that is missing goes as an empty field. The request stays in the member because a
    // further try sends the same one again.
    _request = {.url = url,
                .post = true,
                .form = {{"log", cut(logs.log.value_or(""))}, {"log_old", cut(logs.oldLog.value_or(""))}},
                .idleTimeout = LONGEST_SILENCE,
                .timeout = LONGEST_WAIT};
    Log::log(LOG, this, "LogLoader.sendToLogServer: Sending report to", url);
    send();
}

void LogSender::send() {
    _requester.load({.http = _request, .done = [this](const HttpAnswer& answer) { received(answer); }});
}

void LogSender::received(const HttpAnswer& answer) {
    if (!answer.ok()) {
        Log::error(LOG, this, "LogLoader.urlLoader_ioErrorHandler: error=" + answer.problem);
        // A timeout isn't tried again. Other failures are counted: the first three send again and
        // the fourth falls through to the letter, so there are four uploads at most.
        const bool isSilent = answer.failure == HttpFailure::TIMEOUT; // the player has waited long enough
        if (!isSilent && ++_failures <= MAX_NUM_TRY_TO_UPLOAD)
            return send();
    } else {
        Log::log(LOG, this, "LogLoader.urlLoader_completeHandler: Report sent to", _request.url);
    }
    // Support reads letters without a log as well.
    openLetter(answer.ok() ? logAddress(answer.text()) : "");
    // Lets go of the text of both logs. It has to wait until no further try can need the request.
    _request = {};
    _isLogSent = true;
    // Taken out of the member before it runs, so that a callback that starts another sendLog
    // doesn't have its successor wiped.
    const auto callback = std::exchange(_callback, nullptr);
    if (callback && answer.ok())
        callback();
}

void LogSender::openLetter(const std::string& logAddress) {
    const std::string support = URLConfig::supportEMail();
    if (support.empty())
        return tellPlayer("support_away_text");
    Log::log(LOG, this, "[Email] Send mail with log link :", support, logAddress);
    const std::string subject = _systemManager.languageManager()->get("support_email_title"),
                      body = mailBody(logAddress);
    // Subject and body are encoded because a "&" or a newline in them would otherwise cut the
    // address short. If nothing opens it, the player is at least told where to write.
    if (!Machine::current().phone.openAddress("mailto:" + support + "?subject=" + encodeUrl(subject) +
                                              "&body=" + encodeUrl(body)))
        tellPlayer("support_no_mail_text", support);
}

std::string LogSender::mailBody(const std::string& logAddress) const {
    Mobile& mobile = _systemManager.getController<MobileController>()->mobile();
    const std::string player =
        "Soc UID: " + mobile.socialManager().userID() + "\nGS ID: " + mobile.gameService().uid();
    const std::string device =
        "TOVU ID: " + MobileDeviceModel::tovuID() + "\nTOVU DEVICE ID: " + MobileDeviceModel::tovuUniqueID();
    const std::string adverts = "ADV ID: " + Machine::current().phone.facts.advertisingId;
    const std::string version = "v." + MobileDeviceModel::getVersion() + "\n";

    // The list fills the places in the translated text, so its order has to stay in step with the
    // texts.
    std::string body = _systemManager.languageManager()->get(
        "support_email_text", {player, device, adverts, deviceLines(), version});
    if (!logAddress.empty())
        body += "Raw Log:\n" + logAddress + "\n\n";
    if (const std::string liveLog = _debugMobileUtils.getAutoLoggerUrl(); !liveLog.empty())
        body += "'Autologger' Log:\n" + liveLog + "\n\n";
    return body + "PUSH TOKEN: " + mobile.notifications().pushToken();
}

// The address fills a place in the text; it is empty when there is none to tell.
void LogSender::tellPlayer(const char* textKey, const std::string& address) {
    const LanguageManager& texts = *_systemManager.languageManager();
    Machine::current().phone.alert(
        {.title = texts.get("support_email_title"), .text = texts.get(textKey, {address})});
}
