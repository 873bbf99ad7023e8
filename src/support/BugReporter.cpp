#include "support/BugReporter.h"

#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "core/config/URLConfig.h"
#include "core/types/NumberedError.h"
#include "core/utils/DisplayTreeUtil.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"
#include "support/CrashNote.h"
#include "support/MobileLogWriter.h"
#include "support/Support.h"

#include <cstring>
#include <nlohmann/json.hpp>

namespace {

constexpr const char* UNCAUGHT = "uncaughtErrorHandler";

std::string errorName(const std::string& id, const std::string& tag) {
    std::string name = "MOB_" + id + AppConfig::versionString() + "-" + tag;
    std::ranges::replace_if(name, [](unsigned char sign) { return std::isspace(sign); }, '_');
    return name;
}

// None before the game itself has started.
const Support* runningSupport() {
    const SystemManager* systemManager = SystemManager::getInstance();
    return systemManager ? systemManager->getController<Support>() : nullptr;
}

std::string reportLog(const Json& user, const std::string& userId, const std::string& log) {
    const Support* support = runningSupport();
    return "userSocialId: " + (userId.empty() ? "null" : userId) + " userData: " + toText(user) + "\n" +
           Log::getTotalInfo() + "\n\n\n" + log + "\n" + (support ? support->bottomLogData() : "");
}

std::string reportAddress() {
    constexpr std::string_view NETWORK = "{snname}";
    std::string url = URLConfig::bugReportURL();
    for (size_t at; (at = url.find(NETWORK)) != std::string::npos;)
        url.replace(at, NETWORK.size(), "android");
    return url;
}

HttpValues reportForm(const std::string& name, const std::string& network, const std::string& userId,
                      const std::string& briefText) {
    HttpValues form = {{"network", (AppConfig::isDevVersion() ? "dev_" : "prod_") +
                                       (network.empty() ? SocialNetwork::NO : network)},
                       {"error", name}};
    if (!briefText.empty()) {
        form.emplace_back("stack_trace", briefText);
        form.emplace_back("hash", md5(ByteView(briefText)));
    }
    if (!userId.empty())
        form.emplace_back("user_id", userId);
    return form;
}

void post(HttpValues form, std::function<void(const HttpAnswer&)> done) {
    constexpr double LONGEST_WAIT = 60.5;
    const std::string url = reportAddress();
    if (url.empty())
        return Log::fatal(BugReporter::LOG, TypeKey::of<BugReporter>(),
                          "(getLogRequest) bug_report_url in config.json is empty!");
    HttpRequest request{.url = url, .post = true, .form = std::move(form), .idleTimeout = LONGEST_WAIT};
    Machine::current().http.send(std::move(request), std::move(done)).release();
}

void showOnPage(const std::string& tag, const std::string& message) {
    const PageBridge& page = Machine::current().page;
    if (!page.isAvailable() || AppConfig::isProduction())
        return;
    const std::string text = "[ERROR] " + tag + "<br/>" + (tag == UNCAUGHT ? message : "");
    if (!page.call("showError", Json::array({encodeUrl(text)})))
        Log::warn(BugReporter::LOG, TypeKey::of<BugReporter>(), "(errorReport) the page's showError failed");
}

}

void BugReporter::errorReport(const std::string& tag, const std::string& error) {
    report(tag, {.message = error, .briefText = error});
}

void BugReporter::errorReport(const std::string& tag, const std::exception& error) {
    const auto* numbered = dynamic_cast<const NumberedError*>(&error);
    const std::string id = std::to_string(numbered ? numbered->id() : 0);
    const CallStack stack = CallStack::of(error);
    report(tag, {id, error.what(), stack.text(), id + " | " + stack.brief()});
}

void BugReporter::uncaughtErrorHandler() {
    try {
        throw;
    } catch (const std::exception& error) {
        Log::error(LOG, TypeKey::of<BugReporter>(), "(uncaughtErrorHandler)", error.what(),
                   "getStackTrace:", CallStack::of(error).text());
        Log::errorReport(UNCAUGHT, error);
    } catch (...) {
        Log::error(LOG, TypeKey::of<BugReporter>(), "(uncaughtErrorHandler) a value that is no error");
        Log::errorReport(UNCAUGHT, "");
    }
}

void BugReporter::reportLastCrash() {
    constexpr const char* REPORT = "data/log/crash.json";
    Folder& storage = Machine::current().storage;
    if (const auto crash = CrashNote::read(storage)) {
        const std::string id = std::to_string(crash->signal), name = errorName(id, UNCAUGHT);
        Log::error(LOG, this, name, "The last run ended with:", strsignal(crash->signal),
                   crash->stack.text());
        HttpValues form = reportForm(name, crash->network, crash->userID, id + " | " + crash->stack.brief());
        if (AppConfig::isBugReporterAttachLog())
            form.emplace_back("log",
                              reportLog({{"user_id", crash->userID}}, crash->userID,
                                        storage.readText(MobileLogWriter::OLD_FILE_NAME).value_or("")));
        storage.write(REPORT, toText(form));
        storage.remove(CrashNote::FILE_NAME);
    }
    const std::optional<Bytes> kept = storage.read(REPORT);
    if (const auto form = kept ? parseJson(*kept, REPORT) : std::nullopt)
        post(form->get<HttpValues>(), [&storage](const HttpAnswer& answer) {
            if (answer.ok())
                storage.remove(REPORT);
        });
}

void BugReporter::report(const std::string& tag, const Error& error) {
    Log::error(LOG, this, "(errorReport) [ERROR]", tag, "error:", error.message);
    Log::log(LOG, this, Log::getTotalInfo());
    if (!checkReportEnabled())
        return;
    try {
        showOnPage(tag, error.message);
        send(tag, error);
    } catch (const std::exception&) {
        // A report of the failed report would fail in the same way.
    }
}

bool BugReporter::checkReportEnabled() {
    const double now = std::round(Machine::current().clock.now() * 1000), interval = now - _lastReportTime;
    _countInInterval = interval < REPORT_MIN_INTERVAL_MSEC ? _countInInterval + 1 : 0;
    if (_countInInterval > MAX_REPORT_COUNT_IN_INTERVAL) {
        Log::warn(LOG, this, "(checkReportEnabled) <return-false> Too much reports in interval!",
                  "MIN-INTERVAL:", REPORT_MIN_INTERVAL_MSEC, "lastReportInterval:", interval,
                  "MAX-COUNT:", MAX_REPORT_COUNT_IN_INTERVAL, "reportInIntervalCount:", _countInInterval);
        return false;
    }
    _lastReportTime = now;
    return true;
}

void BugReporter::send(const std::string& tag, const Error& error) {
    const std::string name = errorName(error.id, tag);
    if (error.message != "null")
        Log::error(LOG, this, name, error.message, error.stack);
    if (!_reported.insert(error.briefText.empty() ? name : error.briefText).second)
        return;

    const Json user = runningSupport() ? runningSupport()->userData() : Json::object();
    const std::string userId = user.value("user_id", "");
    HttpValues form = reportForm(name, AppConfig::socialNetwork(), userId, error.briefText);
    if (std::exchange(isAttachLog, false) && AppConfig::isBugReporterAttachLog())
        form.emplace_back("log", reportLog(user, userId, Log::getLogData().value_or("")));
    if (isAttachScreenShot)
        form.emplace_back("screen", DisplayTreeUtil::getScreenShotBase64(0.75F, 0, 40));
    post(std::move(form), [](const HttpAnswer&) {});
}
