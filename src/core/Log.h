// The one logger. Each class writes on its own channel, the text of its constant LOG:
//     Log::warn(LOG, this, "(open) no such dialog:", name, "level:", level);
// The first value names who writes: `this`, or `TypeKey::of<Device>()` in a class without objects.
#pragma once

#include "core/TypeKey.h"

#include <charconv>
#include <exception>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Anything that can stand in a log line. Secrets inside JSON come out masked.
struct LogValue {
    std::string text;
    bool isText = false;

    LogValue(std::string_view value) : text(value), isText(true) {}
    LogValue(const std::string& value) : text(value), isText(true) {}
    LogValue(const char* value) : text(value ? value : "null"), isText(value != nullptr) {}
    LogValue(std::nullptr_t) : text("null") {}
    LogValue(bool value) : text(value ? "true" : "false") {}
    LogValue(TypeKey type) : text("[class " + std::string(type.name()) + "]") {}
    LogValue(const nlohmann::json& value);

    template <class Number>
        requires std::is_arithmetic_v<Number> || std::is_enum_v<Number>
    LogValue(Number number) {
        char digits[64];
        char* end;
        if constexpr (std::is_enum_v<Number>)
            end = std::to_chars(digits, std::end(digits), static_cast<long long>(number)).ptr;
        else
            end = std::to_chars(digits, std::end(digits), number).ptr;
        text.assign(digits, end);
    }

    // An object that has no text of its own is named by its class.
    template <class Object>
    LogValue(const Object* object)
        : text(object ? "[object " + std::string(TypeKey::of<Object>().name()) + "]" : "null") {}

    template <class Value>
    LogValue(const std::optional<Value>& value) : LogValue(value ? LogValue(*value) : LogValue(nullptr)) {}

    template <class Value> LogValue(const std::vector<Value>& values) {
        for (const Value& value : values)
            text.append(text.empty() ? "" : ",").append(LogValue(value).text);
    }
};

class Log {
public:
    static constexpr int INFO_PRIORITY = 1, LOG_PRIORITY = 2, LOG_REQUEST_PRIORITY = 3, LOG_USER_PRIORITY = 4,
                         WARN_PRIORITY = 5, DEBUG_PRIORITY = 6, ERROR_PRIORITY = 7, FATAL_PRIORITY = 8,
                         NONE_PRIORITY = 9;

    // The on-screen console.
    class Console {
    public:
        virtual ~Console() = default;
        virtual void write(int priority, const std::string& line) = 0;
        virtual void setVisible(bool visible) = 0;
        virtual std::string text() const = 0;
    };

    // This run's log and the one before it, as far as their files can be read.
    struct Texts {
        std::optional<std::string> log, oldLog;
    };

    // The log files.
    class Writer {
    public:
        virtual ~Writer() = default;
        virtual void write(const std::string& line) = 0;
        virtual void writeBufferToFile() = 0;
        virtual std::optional<Texts> getLogsData() = 0;
    };

    // Sends the log files to support.
    class Sender {
    public:
        virtual ~Sender() = default;
        virtual bool isLogSent() const = 0; // no upload is in progress
        virtual void sendLog(const Texts& logs, std::function<void()> callback) = 0;
    };

    // Tells the game's makers of an error.
    class Reporter {
    public:
        virtual ~Reporter() = default;
        virtual void errorReport(const std::string& tag, const std::string& error) = 0;
        virtual void errorReport(const std::string& tag, const std::exception& error) = 0;
    };

    template <class... Values> static void info(std::string_view channel, const Values&... values) {
        write(INFO_PRIORITY, channel, values...);
    }
    template <class... Values> static void log(std::string_view channel, const Values&... values) {
        write(LOG_PRIORITY, channel, values...);
    }
    template <class... Values> static void request(std::string_view channel, const Values&... values) {
        write(LOG_REQUEST_PRIORITY, channel, values...);
    }
    template <class... Values> static void user(std::string_view channel, const Values&... values) {
        write(LOG_USER_PRIORITY, channel, values...);
    }
    template <class... Values> static void warn(std::string_view channel, const Values&... values) {
        write(WARN_PRIORITY, channel, values...);
    }
    template <class... Values> static void error(std::string_view channel, const Values&... values) {
        write(ERROR_PRIORITY, channel, values...);
    }
    template <class... Values> static void fatal(std::string_view channel, const Values&... values) {
        write(FATAL_PRIORITY, channel, values...);
    }

    // For callers that would build an expensive text for nothing.
    static bool isEnabled(int priority, std::string_view channel);

    // Lines below a channel's priority are dropped, and so are those at or below its block priority.
    static void setChannelPriority(std::string_view channel, int priority);
    static void setBlockChannelPriority(std::string_view channel, int priority);

    static inline int defaultPriority = LOG_PRIORITY;
    static inline size_t minChannelLength = 36;
    static inline size_t minSubChannelLength = 26;
    static inline bool isShowChannel = true;
    static inline bool isOmitObjectAsSubChannel = false;
    static inline bool isVerboseAssetManager = false;
    static constexpr bool isLogFullData = false; // whole documents are shortened by those who log them

    // Where written lines go, in this order.
    static inline std::function<void(const std::string& line)> onTrace;
    static inline std::shared_ptr<Console> console;
    static inline std::shared_ptr<Writer> mobileLogWriter;
    // Whether a written line tells of something to mend: an error, or a part or a text that the content
    // lacks.
    static bool isMistake(std::string_view line);
    // 0 for log, request and user lines, 1 info, 2 warnings, 3 errors, 4 fatal ones.
    static inline std::function<void(int priorityClass)> priorityCounterCallback;

    static inline std::shared_ptr<Sender> logSender;
    static inline std::shared_ptr<Reporter> bugReporter;
    static inline std::map<std::string, int, std::less<>> logCounter; // written lines of each channel

    // Logs the error and files a bug report. `tag` names the place.
    static void errorReport(const std::string& tag, const std::string& error = "null");
    static void errorReport(const std::string& tag, const std::exception& error);

    // A number with three decimals, a class by its bare name, anything else as in a line.
    template <class Value> static std::string toString(const Value& value) {
        if constexpr (std::is_same_v<Value, TypeKey>)
            return std::string(value.name());
        else if constexpr (std::is_arithmetic_v<Value> && !std::is_same_v<Value, bool>)
            return withThreeDecimals(static_cast<double>(value));
        else
            return LogValue(value).text;
    }

    static std::string appTimeInfo();
    static std::string getTotalInfo();
    static std::string getStack(); // innermost caller first

    static std::optional<std::string> getLogData();
    static void captureInitializationLog(); // once; later calls keep the first copy
    static void writeBufferToFile();
    static bool isLogSent();
    // Ignored while an upload is in progress.
    static void sendMobileLog(std::function<void()> callback = nullptr);

    // ---- Nothing in the game asks for these.

    static bool isInfoEnabled(std::string_view channel) { return isEnabled(INFO_PRIORITY, channel); }
    static bool isLogEnabled(std::string_view channel) { return isEnabled(LOG_PRIORITY, channel); }
    static bool isLogRequestEnabled(std::string_view channel) {
        return isEnabled(LOG_REQUEST_PRIORITY, channel);
    }
    static bool isLogUserEnabled(std::string_view channel) { return isEnabled(LOG_USER_PRIORITY, channel); }
    static bool isWarnEnabled(std::string_view channel) { return isEnabled(WARN_PRIORITY, channel); }
    static bool isErrorEnabled(std::string_view channel) { return isEnabled(ERROR_PRIORITY, channel); }
    static bool isFatalEnabled(std::string_view channel) { return isEnabled(FATAL_PRIORITY, channel); }

    static void setChannelsPriorityByData(const nlohmann::json& priorityByChannel);
    static void resetChannelsPriority(); // block priorities stay
    // Tells two objects of one class apart: "[object Shade]{55d0c8a1} ".
    template <class Object> static std::string getClassMemory(const Object* object) {
        return LogValue(object).text + "{" + identity(object) + "} ";
    }
    static std::string capabilitiesInfo();           // what the game runs on
    static std::optional<std::string> browserInfo(); // none without a web page
    static std::string logInfo();
    static std::string logChannelInfo();
    static void showLogUssage(); // on the console, the busiest channel first

    static void showConsole();
    static void hideConsole();
    static std::string getPreviousLogData();
    static const std::optional<std::string>& initializationLogData();

private:
    template <class... Values>
    static void write(int priority, std::string_view channel, const Values&... values) {
        if (isEnabled(priority, channel))
            writeLine(priority, channel, {LogValue(values)...});
    }
    static std::string withThreeDecimals(double number);
    static std::string identity(const void* object);
    static void writeLine(int priority, std::string_view channel, std::vector<LogValue> values);
};
