#include "support/LogSender.h"

#include "core/SystemManager.h"
#include "core/URLConfig.h"
#include "framework/texts/LanguageManager.h"
#include "platform/machine/Machine.h"
#include "support/SupportData.h"

#include <nlohmann/json.hpp>

namespace {

// Where the `count`-th line from the start ends, and where the `count`-th from the end begins.
size_t endOfLine(std::string_view text, size_t count) {
    size_t end = text.find('\n');
    while (--count > 0 && end != std::string_view::npos)
        end = text.find('\n', end + 1);
    return end;
}

size_t startOfLastLine(std::string_view text, size_t count) {
    size_t before = text.rfind('\n');
    while (--count > 0 && before != std::string_view::npos)
        before = before == 0 ? std::string_view::npos : text.rfind('\n', before - 1);
    return before == std::string_view::npos ? 0 : before + 1;
}

// How it began and how it ended tells the most.
std::string cut(std::string_view log) {
    constexpr size_t MOST_LINES = LogSender::KEEP_LINES_FROM_START + LogSender::KEEP_LINES_FROM_END;
    if (static_cast<size_t>(std::ranges::count(log, '\n')) < MOST_LINES)
        return std::string(log);
    return std::string(log.substr(0, endOfLine(log, LogSender::KEEP_LINES_FROM_START))) +
           "\n\n(... log cutter was here ...)\n\n" +
           std::string(log.substr(startOfLastLine(log, LogSender::KEEP_LINES_FROM_END)));
}

// Where the server put the logs; empty when it didn't take them.
std::string logAddress(std::string_view answer) {
    const auto json = parseJson(answer, "the log server's answer");
    if (!json || !json->is_object())
        return {};
    const JsonReader reader(*json, "the log server's answer");
    return reader.text("result", "") == "success" ? reader.object("data").text("url_to_log", "") : "";
}

}

void LogSender::sendLog(const Log::Texts& logs, std::function<void()> callback) {
    constexpr double LONGEST_WAIT = 20 * 60;
    const std::string url = URLConfig::mobileLogURL();
    if (url.empty()) // nobody takes logs, but support still reads letters
        return openLetter("");
    _callback = std::move(callback);
    _failures = 0;
    _isLogSent = false;
    _request = {.url = url,
                .post = true,
                .form = {{"log", cut(logs.log.value_or(""))}, {"log_old", cut(logs.oldLog.value_or(""))}},
                .idleTimeout = LONGEST_WAIT};
    // The game server may well be there while this one isn't.
    _requester.doNotGoOfflineOnNetwrorkError = true;
    Log::log(LOG, "LogLoader.sendToLogServer: Sending report to", url);
    send();
}

void LogSender::send() {
    _requester.load({.http = _request, .done = [this](const HttpAnswer& answer) { received(answer); }});
}

void LogSender::received(const HttpAnswer& answer) {
    if (!answer.ok()) {
        Log::error(LOG, "LogLoader.urlLoader_ioErrorHandler: error=", answer.problem);
        if (++_failures <= MAX_NUM_TRY_TO_UPLOAD)
            return send();
        finish();
        return tellPlayer("support_away_text");
    }
    Log::log(LOG, "LogLoader.urlLoader_completeHandler: Report sent to", _request.url);
    const std::string address = logAddress(answer.text());
    if (address.empty())
        tellPlayer("support_away_text");
    else
        openLetter(address);
    if (const auto callback = finish())
        callback();
}

std::function<void()> LogSender::finish() {
    _request = {};
    _isLogSent = true;
    return std::exchange(_callback, nullptr);
}

void LogSender::openLetter(const std::string& logAddress) {
    const std::string support = URLConfig::supportEMail();
    if (support.empty())
        return tellPlayer("support_away_text");
    Log::log(LOG, "[Email] Send mail with log link :", support, logAddress);
    const std::string subject = _systemManager.languageManager()->get("support_email_title"),
                      body = _systemManager.getController<SupportData>()->mailBody(logAddress);
    if (!Machine::current().phone.openAddress("mailto:" + support + "?subject=" + encodeUrl(subject) +
                                              "&body=" + encodeUrl(body)))
        tellPlayer("support_no_mail_text", support);
}

void LogSender::tellPlayer(const char* textKey, const std::string& address) {
    const LanguageManager& texts = *_systemManager.languageManager();
    Machine::current().phone.alert(
        {.title = texts.get("support_email_title"), .text = texts.get(textKey, {address})});
}
