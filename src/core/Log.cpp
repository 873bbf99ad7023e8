/*
 * Filters, formats and hands out log lines, and gives the collected log back for reading or
 * upload. The templates in the header ask isEnabled first and call writeLine only for lines that
 * pass, so the counters see written lines alone. Channel and block priorities and the captured
 * initialization log live in logState, while the console, writer, sender and reporter are static
 * members that may be unset and are checked before use.
 */
#include "core/Log.h"

#include "core/Secrets.h"
#include "core/utils/DateUtil.h"
#include "core/utils/StringUtil.h"
#include "platform/basics/Demangle.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"

#include <algorithm>
#include <chrono>
#include <execinfo.h>
#include <nlohmann/json.hpp>

namespace {

using Priorities = std::map<std::string, int, std::less<>>;

struct LogState {
    Priorities channelPriorities, blockPriorities;
    std::optional<std::string> initializationLog;
};
PerRun<LogState> logState;
// A steady clock, so that setting the system time does not disturb the time since start.
const auto START = std::chrono::steady_clock::now();

struct Level {
    const char* prefix;
    int priorityClass;
};

// Indexed by priority, so the order must follow the constants in Log. Places 0 and 6 have no
// prefix and must not reach writeLine; none of Log's own writing methods uses them. NONE_PRIORITY
// lies past the end and serves only as a threshold.
constexpr Level LEVELS[] = {
    {},
    {"[INF] ", 1},
    {"[LOG] ", 0},
    {"[LOG] ", 0},
    {"[LOG] ", 0},
    {"[WARN]! ", 2},
    {},
    {"[ERROR]!!! ", 3},
    {"[FATAL_ERROR]!!!!!! ", 4},
};

// Zero means that nothing is set, so giving a channel the priority 0 puts it back on the default.
int priorityOf(const Priorities& priorities, std::string_view channel) {
    auto found = priorities.find(channel);
    return found == priorities.end() ? 0 : found->second;
}

std::string message(std::string_view channel, std::vector<LogValue>& values) {
    // A first value that is not text is taken for the writer of the line: it is padded into a
    // column or blanked. A text in first place is left alone.
    if (!values.empty() && !values[0].isText)
        values[0].text = Log::isOmitObjectAsSubChannel
                             ? ""
                             : StringUtil::fitToMinLength(values[0].text, Log::minSubChannelLength);

    std::string text;
    // A line without values shows its channel even when channels are switched off, or it would say
    // nothing.
    if (Log::isShowChannel || values.empty())
        text = StringUtil::fitToMinLength("[" + std::string(channel) + "] ", Log::minChannelLength);
    for (size_t index = 0; index < values.size(); ++index)
        text.append(index ? " " : "").append(values[index].text);
    return text;
}

// "./game(_ZN9SomeClass4openEv+0x1f) [0x55...]" becomes "SomeClass::open()".
std::string functionName(const std::string& frame) {
    size_t start = frame.find('('), end = frame.find('+', start);
    // A frame without a symbol, such as "./game(+0x1f)", has nothing between the bracket and the
    // plus and is returned whole.
    if (start == std::string::npos || end == std::string::npos || end == start + 1)
        return frame;
    return demangled(frame.substr(start + 1, end - start - 1));
}

}

LogValue::LogValue(const nlohmann::json& value)
    : text(value.is_string() ? value.get<std::string>() : toText(secrets::masked(value))),
      isText(value.is_string()) {}

bool Log::isEnabled(int priority, std::string_view channel) {
    int threshold = priorityOf(logState->channelPriorities, channel);
    int block = priorityOf(logState->blockPriorities, channel);
    // Both tests must pass. With threshold 3 and block 5, a warning (5) is dropped and an error
    // (7) is written; with nothing set, info (1) falls below the default of 2.
    return priority >= (threshold ? threshold : defaultPriority) && (block == 0 || priority > block);
}

void Log::writeLine(int priority, std::string_view channel, std::vector<LogValue> values) {
    // Looking up by view first builds a string only for a channel's first line.
    auto counter = logCounter.find(channel);
    if (counter == logCounter.end())
        counter = logCounter.emplace(channel, 0).first;
    ++counter->second;

    const Level& level = LEVELS[priority];
    std::string line = level.prefix + DateUtil::getCurrentFullTimeString() + " » " + message(channel, values);
    if (onTrace)
        onTrace(line);
    if (console)
        console->write(priority, line);
    if (mobileLogWriter)
        mobileLogWriter->write(line);
    if (priorityCounterCallback)
        priorityCounterCallback(level.priorityClass);
}

bool Log::isMistake(std::string_view line) {
    const auto says = [line](std::string_view words) { return line.find(words) != line.npos; };
    // The beginnings must match the prefixes in LEVELS. Lines of other levels, warnings included,
    // count only through one of the two phrases.
    return line.starts_with("[ERROR]") || line.starts_with("[FATAL") || says("Cannot get child by path!") ||
           says("There is no token with such a key");
}

void Log::setChannelPriority(std::string_view channel, int priority) {
    logState->channelPriorities[std::string(channel)] = priority;
}

void Log::setChannelsPriorityByData(const Json& priorityByChannel) {
    // Channels that the data does not name keep their priority.
    for (const auto& [channel, priority] : JsonReader(priorityByChannel, "the channels").members())
        setChannelPriority(channel, priority.integer());
}

void Log::setBlockChannelPriority(std::string_view channel, int priority) {
    logState->blockPriorities[std::string(channel)] = priority;
}

void Log::resetChannelsPriority() {
    logState->channelPriorities.clear();
}

void Log::errorReport(const std::string& tag, const std::string& error) {
    // With a reporter the error goes to it alone; the error line is written here only when there
    // is none.
    if (bugReporter)
        bugReporter->errorReport(tag, error);
    else
        Log::error("bugreporter", TypeKey::of<Log>(), "(errorReport) [ERROR]", tag, "error:", error);
}

void Log::errorReport(const std::string& tag, const std::exception& error) {
    if (bugReporter)
        bugReporter->errorReport(tag, error);
    else
        errorReport(tag, error.what());
}

std::string Log::withThreeDecimals(double number) {
    // Room for the longest double: 309 digits before the point, a sign, the point and three
    // decimals make 314.
    char digits[320];
    return {digits, std::to_chars(digits, std::end(digits), number, std::chars_format::fixed, 3).ptr};
}

std::string Log::identity(const void* object) {
    char digits[20];
    const auto address = reinterpret_cast<uintptr_t>(object);
    return object ? std::string(digits, std::to_chars(digits, std::end(digits), address, 16).ptr) : "-";
}

std::string Log::appTimeInfo() {
    std::time_t now = std::time(nullptr);
    std::tm local{};
    // Fills the local structure, where plain localtime would return one shared by the whole
    // process.
    localtime_r(&now, &local);
    char date[64];
    std::strftime(date, sizeof date, "%a %b %e %H:%M:%S %Y", &local);
    auto sinceStart =
        std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - START);
    return "Current time: " + std::string(date) + " From start: " + std::to_string(sinceStart.count()) +
           " msec";
}

std::string Log::getTotalInfo() {
    return "\n[appTimeInfo] " + appTimeInfo() + "\n";
}

std::string Log::capabilitiesInfo() {
    const PhoneFacts& facts = Machine::current().phone.facts;
    return "CAPABILITIES OS: " + facts.systemText + " CPU: " + facts.processor +
           " version: " + facts.appVersion + " manufacturer: " + facts.manufacturer +
           " resolution@dpi: " + std::to_string(facts.screenWidth) + "x" +
           std::to_string(facts.screenHeight) + "@" + LogValue(facts.screenDpi).text;
}

std::optional<std::string> Log::browserInfo() {
    std::string script = "function() { return 'BROWSER navigator.";
    for (const std::string fact : {"appCodeName", "appName", "platform", "appVersion", "userAgent",
                                   "language", "cookieEnabled", "onLine"})
        script += fact + ": \"' + navigator." + fact + " + '\" ";
    // Each round leaves a quoted text open that ends in a space. Overwriting the last space with a
    // quote closes it, so the script's return statement is complete.
    script.back() = '\'';
    const auto answer = Machine::current().page.call(script + "; }", Json::array());
    return answer ? std::optional(LogValue(*answer).text) : std::nullopt;
}

std::string Log::logInfo() {
    return "defaultPriority: " + LogValue(defaultPriority).text +
           " isShowChannel: " + LogValue(isShowChannel).text +
           " isVerboseAssetManager: " + LogValue(isVerboseAssetManager).text +
           " isOmitObjectAsSubChannel: " + LogValue(isOmitObjectAsSubChannel).text +
           " minChannelLength: " + LogValue(minChannelLength).text +
           " minSubChannelLength: " + LogValue(minSubChannelLength).text;
}

std::string Log::logChannelInfo() {
    std::string text = "channel(priority,blockPriority) ";
    for (auto& [channel, priority] : logState->channelPriorities) {
        int block = priorityOf(logState->blockPriorities, channel);
        text += channel + "(" + std::to_string(priority) + "," + (block ? std::to_string(block) : "-") + ") ";
    }
    // The second pass adds channels that have only a block priority. Priority 3 with block 5 reads
    // "map(3,5)", and a block of 5 alone reads "map(-,5)".
    for (auto& [channel, block] : logState->blockPriorities)
        if (!logState->channelPriorities.contains(channel))
            text += channel + "(-," + std::to_string(block) + ") ";
    return text;
}

std::string Log::getStack() {
    void* frames[48];
    int count = backtrace(frames, std::size(frames));
    // The names come as one allocated block, so freeing the array frees the texts too; they must
    // not be freed singly.
    std::unique_ptr<char*, void (*)(void*)> names(backtrace_symbols(frames, count), std::free);
    if (!names || count < 2)
        return "*nostack*";
    std::string text;
    // Frame 0 is this function itself and is left out, which is why fewer than two frames count as
    // no stack.
    for (int index = 1; index < count; ++index)
        text.append(index > 1 ? " <- " : "").append(functionName(names.get()[index]));
    return text;
}

void Log::showLogUssage() {
    if (!console)
        return;
    std::vector<std::pair<int, std::string>> usage;
    for (auto& [channel, count] : logCounter)
        usage.emplace_back(count, channel);
    // Sorting through reverse iterators puts the largest count first, and equal counts in reverse
    // order of channel name.
    std::sort(usage.rbegin(), usage.rend());
    console->write(INFO_PRIORITY, "Console log ussage.......");
    // Goes straight to the console, past the priorities and writeLine, so the report does not
    // change the counts it shows.
    for (auto& [count, channel] : usage)
        console->write(INFO_PRIORITY, std::to_string(count) + " " + channel);
    console->write(INFO_PRIORITY, "---------------------");
}

void Log::showConsole() {
    if (console)
        console->setVisible(true);
}

void Log::hideConsole() {
    if (console)
        console->setVisible(false);
}

std::optional<std::string> Log::getLogData() {
    // The console is asked only if the writer returns no data at all. If it returns data whose
    // current log is missing, the result is none.
    if (mobileLogWriter)
        if (auto logs = mobileLogWriter->getLogsData())
            return logs->log;
    return console ? std::optional(console->text()) : std::nullopt;
}

std::string Log::getPreviousLogData() {
    auto logs = mobileLogWriter ? mobileLogWriter->getLogsData() : std::nullopt;
    return logs ? logs->oldLog.value_or("") : "";
}

void Log::captureInitializationLog() {
    // If there was no log to copy, the place stays empty and a later call tries again.
    if (!logState->initializationLog)
        logState->initializationLog = getLogData();
}

const std::optional<std::string>& Log::initializationLogData() {
    return logState->initializationLog;
}

void Log::writeBufferToFile() {
    if (mobileLogWriter)
        mobileLogWriter->writeBufferToFile();
}

bool Log::isLogSent() {
    // Without a sender no upload can be running, so this is true.
    return !logSender || logSender->isLogSent();
}

void Log::sendMobileLog(std::function<void()> callback) {
    // When the request is turned away here, the callback is not run.
    if (!logSender || !mobileLogWriter || !logSender->isLogSent())
        return;
    // Must come before the logs are read, so that lines still in the buffer reach the upload.
    writeBufferToFile();
    // If the writer returns no data, an upload with empty texts is still started.
    logSender->sendLog(mobileLogWriter->getLogsData().value_or(Texts{}), std::move(callback));
}
