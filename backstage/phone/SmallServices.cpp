/*
 * Stands in for the web view, the local notifications and the push messages of a phone. The web
 * view fetches a page and follows its redirect, notifications are kept by id in a JSON file, and
 * push enrolment answers later with a made-up token.
 */
#include "backstage/phone/SmallServices.h"

#include "backstage/JsonFile.h"
#include "core/Log.h"
#include "core/utils/DateUtil.h"
#include "platform/machine/Machine.h"

namespace backstage {

void RehearsalWebView::show(const std::string& address) {
    auto loaded = [this, address](const HttpAnswer& page) {
        constexpr std::string_view REDIRECT = "; url=";
        const std::string_view html = page.text();
        const size_t start = html.find(REDIRECT), end = html.rfind('"');
        // In `content="0; url=game:done"` the address is game:done, up to the last quotation mark
        // of the whole page. A missing redirect gives npos, which is never below `end`; a page
        // without quotation marks needs the check of its own.
        if (page.ok() && start < end && end != std::string_view::npos)
            _address = html.substr(start + REDIRECT.size(), end - start - REDIRECT.size());
        else
            _address = address + "#error=unreachable";
        dispatch(LOCATION_CHANGED);
    };
    _page = Machine::current().http.send({.url = address, .headers = {{"Cookie", _cookie}}}, loaded);
}

void RehearsalNotifications::schedule(int id, const std::string& title, const std::string& text,
                                      double seconds) {
    Log::log("backstage", "a notification in", seconds, "seconds:", text);
    _traffic.pass("notification", {{"id", id}, {"title", title}, {"text", text}, {"seconds", seconds}});
    Json kept = readJsonFile(_folder, _file);
    // Keyed by id, so scheduling the same id again replaces the earlier notification. Fractions
    // are cut off: 90.7 seconds are due 90 from now.
    kept[std::to_string(id)] = {
        {"title", title}, {"text", text}, {"due", DateUtil::unixTime() + static_cast<int64_t>(seconds)}};
    _folder.write(_file, toText(kept));
}

void RehearsalNotifications::cancel(int id) {
    Json kept = readJsonFile(_folder, _file);
    if (kept.erase(std::to_string(id)) > 0)
        _folder.write(_file, toText(kept));
}

void RehearsalNotifications::cancelAll() {
    _folder.remove(_file);
}

void RehearsalPush::enroll(const std::string& senderId,
                           std::function<void(std::optional<std::string>)> done) {
    answerLater("push", {{"sender", senderId}}, [senderId, done](Fault::Kind fault) {
        // Sender "42" gets "push-42"; a fault or an empty sender gets no token.
        done(fault == Fault::NONE && !senderId.empty() ? std::optional("push-" + senderId) : std::nullopt);
    });
}

}
