#include "support/BugReporter.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/URLConfig.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"
#include "support/SupportData.h"

#include <nlohmann/json.hpp>

namespace {

std::string errorName(const std::string& tag) {
    std::string name = "MOB_" + AppConfig::versionString() + "-" + tag;
    std::ranges::replace_if(
        name, [](unsigned char sign) { return std::isspace(sign); }, '_');
    return name;
}

// None before the game itself has started.
const SupportData* supportData() {
    const SystemManager* systemManager = SystemManager::getInstance();
    return systemManager ? systemManager->getController<SupportData>() : nullptr;
}

std::string reportLog(const Json& user, const std::string& userId) {
    const SupportData* support = supportData();
    return "userSocialId: " + (userId.empty() ? "null" : userId) + " userData: " + toText(user) + "\n" +
           Log::getTotalInfo() + "\n\n\n" + Log::getLogData().value_or("") + "\n" +
           (support ? support->bottomLogData() : "");
}

std::string reportAddress() {
    constexpr std::string_view NETWORK = "{snname}";
    std::string url = URLConfig::bugReportURL();
    for (size_t at; (at = url.find(NETWORK)) != std::string::npos;)
        url.replace(at, NETWORK.size(), "android");
    return url;
}

}

void BugReporter::errorReport(const std::string& tag, const std::string& error) {
    Log::error(LOG, "(errorReport) [ERROR]", tag, "error:", error);
    if (!checkReportEnabled() || !_reported.insert(error).second)
        return;
    try {
        send(tag, error);
    } catch (const std::exception& problem) {
        Log::error(LOG, "the report was given up:", problem.what());
    }
}

bool BugReporter::checkReportEnabled() {
    const double now = Machine::current().clock.now();
    const bool isSoon = _lastReport && now - *_lastReport < REPORT_MIN_INTERVAL;
    _countInInterval = isSoon ? _countInInterval + 1 : 0;
    if (_countInInterval > MAX_REPORT_COUNT_IN_INTERVAL) {
        Log::warn(LOG, "(checkReportEnabled) <return-false> Too much reports in interval!");
        return false;
    }
    _lastReport = now;
    return true;
}

void BugReporter::send(const std::string& tag, const std::string& error) {
    constexpr double LONGEST_WAIT = 60.5;
    const std::string url = reportAddress(), network = AppConfig::socialNetwork();
    const Json user = supportData() ? supportData()->userData() : Json::object();
    const std::string userId = user.value("user_id", "");
    HttpValues form = {{"network", "prod_" + (network.empty() ? "no" : network)},
                       {"stack_trace", error},
                       {"hash", md5(ByteView(error))},
                       {"error", errorName(tag)}};
    if (!userId.empty())
        form.emplace_back("user_id", userId);
    if (std::exchange(_isAttachLog, false) && AppConfig::isBugReporterAttachLog())
        form.emplace_back("log", reportLog(user, userId));
    if (url.empty())
        return Log::fatal(LOG, "(getLogRequest) bug_report_url in config.json is empty!");
    _requests.load(
        {.http = {.url = url, .post = true, .form = std::move(form), .idleTimeout = LONGEST_WAIT}});
}
