/*
 * Collects small helpers for JSON lists and records, numbers, texts, dates, addresses, files and
 * the display tree. The JSON helpers share one notion of equality and treat a value of the wrong
 * kind as empty or leave it alone. Those that search a list hand out copies, with null for nothing
 * found. The others stand alone, though some read the clock, the device, the storage or the
 * current stage.
 */
#include "attic/foundations/Utils.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "core/net/URLUtil.h"
#include "core/utils/DateUtil.h"
#include "core/utils/FileUtil.h"
#include "core/utils/MathUtil.h"
#include "core/utils/ObjectUtil.h"
#include "platform/basics/Codec.h"
#include "platform/basics/Utf8.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"

#include <ctime>
#include <nlohmann/json.hpp>

// Unless `isStrict`, the number 1 equals the text "1".
static bool isEqual(const Json& first, const Json& second, bool isStrict) {
    // Null equals only null, even in the loose comparison, so it never matches a text that merely
    // looks like it.
    return first == second || (!isStrict && first.is_null() == second.is_null() &&
                               ObjectUtil::toText(first) == ObjectUtil::toText(second));
}

static int lengthOf(const Json& list) {
    // Anything but an array has length 0, so the loops below skip it.
    return list.is_array() ? static_cast<int>(list.size()) : 0;
}

static bool hasValue(const Json& item, std::string_view property, const Json& value, bool isStrict) {
    // An item without the property does not match, even when null is looked for.
    return item.contains(property) && isEqual(ObjectUtil::valueOf(item, property), value, isStrict);
}

int ArrayUtil::getNearestNullIndex(const Json& list, int start) {
    start = std::max(start, 0);
    // A place past the end counts as free and is returned as it is.
    if (list.is_array() && start >= lengthOf(list))
        return start;
    // Searches outwards, the right side first: in [null, 5, null] a start of 1 gives 2, not 0. The
    // farthest place is less than a whole length away, so this bound reaches all of them.
    for (int distance = 0; distance < lengthOf(list); ++distance)
        for (int index : {start + distance, start - distance})
            if (index >= 0 && index < lengthOf(list) && list[index].is_null())
                return index;
    return -1;
}

Json ArrayUtil::getItemByProperty(const Json& list, std::string_view property, const Json& value) {
    // The first match wins, and the number 1 also finds the text "1".
    for (int index = 0; index < lengthOf(list); ++index)
        if (hasValue(list[index], property, value, false))
            return list[index];
    return nullptr;
}

Json ArrayUtil::removeItemByProperty(Json& list, std::string_view property, const Json& value,
                                     bool isStrict) {
    // Runs from the back, so of several matches the last one is removed, whereas
    // getItemByProperty() finds the first.
    for (int index = lengthOf(list) - 1; index >= 0; --index) {
        if (!hasValue(list[index], property, value, isStrict))
            continue;
        // The item is moved out before its place is erased, since the erasing destroys what is
        // left there.
        Json item = std::move(list[index]);
        list.erase(static_cast<size_t>(index));
        return item;
    }
    return nullptr;
}

Json ArrayUtil::getSubArrayByProperty(const Json& list, std::string_view property) {
    Json values = Json::array();
    // There is one value for each item, so the places in both lists agree. An empty property name
    // gives an empty list.
    for (int index = 0; index < lengthOf(list) && !property.empty(); ++index)
        values.push_back(ObjectUtil::valueOf(list[index], property));
    return values;
}

Json ArrayUtil::toArray(const Json& value) {
    if (!ObjectUtil::isTrue(value))
        return nullptr;
    // An object gives its values without their keys; a true value that is neither list nor object,
    // such as 5, gives an empty list.
    return value.is_structured() ? Json::array_t(value.begin(), value.end()) : Json::array_t();
}

void ObjectUtil::deleteByValue(Json& record, const Json& value, bool isStrict) {
    // Removes every member with that value. For a record that is no object the pointer is null and
    // nothing happens.
    if (auto* members = record.get_ptr<Json::object_t*>())
        std::erase_if(*members, [&](const auto& member) { return isEqual(member.second, value, isStrict); });
}

void ObjectUtil::pushToPropertyArray(Json& record, const std::string& key, const Json& value, bool isUnique) {
    if (!record.is_object())
        return;
    // A missing key is created here as null and then becomes a list. Any other value that is not a
    // list is replaced and lost.
    Json& list = record[key];
    if (!list.is_array())
        list = Json::array();
    // This comparison is strict: 1 and "1" can both be in the list.
    if (!isUnique || std::find(list.begin(), list.end(), value) == list.end())
        list.push_back(value);
}

void ObjectUtil::removeFromPropertyArray(Json& record, const std::string& key, const Json& value) {
    // Checked first, because record[key] would create a missing key.
    if (!valueOf(record, key).is_array())
        return;
    Json& list = record[key];
    // Only the first match goes, and a list that becomes empty stays in the record.
    if (const auto found = std::find(list.begin(), list.end(), value); found != list.end())
        list.erase(found);
}

double MathUtil::randomRangeNumber(double min, double max) {
    return min + random.unit() * (max - min);
}

int MathUtil::randomRangeInt(int min, int max) {
    // The 1 lets the maximum be drawn: for 1 to 3, a unit of 0.99 gives 2.97, floored to 2, so 3.
    // The minimum must not exceed the maximum, and their distance plus 1 must fit an int.
    return min + static_cast<int>(std::floor(random.unit() * (max - min + 1)));
}

float MathUtil::getAngleBetweenPoints(Point from, Point to) {
    // In radians from -pi to pi, with 0 along the positive x axis.
    return std::atan2(to.y - from.y, to.x - from.x);
}

std::string StringUtil::limitStringLength(std::string_view text, size_t maximum) {
    // Counts code points, not bytes, so that no letter is cut in two. The dots are part of the
    // limit: "abcdefg" with 5 gives "ab...". The inner maximum keeps the unsigned subtraction from
    // wrapping below 3.
    const std::u32string letters = fromUtf8(text);
    return letters.size() <= maximum ? std::string(text)
                                     : toUtf8(letters.substr(0, std::max<size_t>(maximum, 3) - 3)) + "...";
}

std::string DateUtil::getDateStringByDateDifference(double days) {
    constexpr int DAY = 86400;
    // Days may be negative or broken: 0.5 adds 43200 seconds.
    return getDateStringFromUnix(unixTime() + static_cast<int64_t>(days * DAY));
}

std::string DateUtil::getTimeStringFromUnix(int64_t seconds, bool withDay, bool withSeconds) {
    const auto time = static_cast<std::time_t>(seconds);
    std::tm local{};
    localtime_r(&time, &local);
    char clock[16];
    std::strftime(clock, sizeof clock, withSeconds ? "%H:%M:%S" : "%H:%M", &local);
    // The day is that of the month in local time, not a number of elapsed days, and has no leading
    // zero: "5:09:30" without seconds.
    return (withDay ? std::to_string(local.tm_mday) + ":" : "") + clock;
}

int64_t DateUtil::getSecondInTimeStampString(const std::string& text) {
    std::tm parts{};
    // The text is read as UTC. A text that does not fit gives 0, the same as the start of 1970.
    return strptime(text.c_str(), "%Y-%m-%d %H:%M:%S", &parts) ? timegm(&parts) : 0;
}

std::string URLUtil::buildGetURL(std::string_view url, const HttpValues& parameters) {
    std::string suffix;
    // A name with an empty value stands without "=": a with 1 and b with nothing give "a=1&b".
    for (auto& [name, value] : parameters)
        suffix.append(suffix.empty() ? "" : "&")
            .append(encodeUrl(name))
            .append(value.empty() ? "" : "=" + encodeUrl(value));
    return addGetParamsSuffix(url, suffix);
}

std::string URLUtil::getFileName(std::string_view path) {
    const size_t slash = path.rfind('/');
    // A path without a slash gives an empty text, not the path itself.
    return std::string(slash == path.npos ? "" : path.substr(slash + 1));
}

Bytes FileUtil::compressString(std::string_view text) {
    return packLzma(text);
}

void FileUtil::deleteFiles(const std::vector<std::string>& paths) {
    // The prefix is cut from a view, so the caller's texts stay unchanged.
    for (std::string_view path : paths) {
        if (path.starts_with(APP_STORAGE_URL_PREFIX))
            path.remove_prefix(APP_STORAGE_URL_PREFIX.size());
        Machine::current().storage.remove(path);
    }
}

Bitmap DisplayTreeUtil::getBitmapData(DisplayObject& object) {
    // A current stage is required. Its pixel size, not the object's, is passed for the picture.
    Stage& stage = *Stage::current();
    return stage.picture(object, object.matrixTo(nullptr), stage.pixelWidth(), stage.pixelHeight());
}

std::string DisplayTreeUtil::traceParentVisible(const DisplayObject& object) {
    std::string chain;
    bool isVisible = true, isOnStage = false;
    for (const DisplayObject* link = &object; link; link = link->parent()) {
        chain += (link == &object ? " " : " > ") + link->name() + ":" + LogValue(link->visible()).text + ":" +
                 LogValue(link->alpha()).text;
        isVisible = isVisible && link->visible() && link->alpha() >= 0.1f;
        // Overwritten at each step, so in the end it tells whether the topmost parent is the
        // current stage.
        isOnStage = link == Stage::current();
    }
    return "stage:" + LogValue(isOnStage ? Stage::current() : nullptr).text + chain +
           " isTotalVisible:" + LogValue(isVisible && isOnStage).text;
}

float convertFontSize(float fontSize) {
    constexpr std::pair<int, float> FACTORS[] = {
        {160, 1.6f}, {240, 1.3f}, {320, 0.9f}, {480, 0.7f}, {640, 0.6f}};
    // Only an exact density has its own factor: at 320 a size of 20 becomes 18, at 300 it falls
    // through to 10.
    for (const auto& [dpi, factor] : FACTORS)
        if (dpi == Device::DPI())
            return fontSize * factor;
    return fontSize * 0.5f;
}
