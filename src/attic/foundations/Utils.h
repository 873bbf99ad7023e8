// Helpers beside those of core/utils, in the same families.
#pragma once

#include "platform/basics/Bytes.h"
#include "platform/basics/Geometry.h"
#include "platform/basics/Json.h"
#include "platform/display/Bitmap.h"
#include "platform/machine/Http.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class DisplayObject;

namespace ArrayUtil {

// What each item holds under this property; null for an item that lacks it.
Json getSubArrayByProperty(const Json& list, std::string_view property);
// A list as it is, an object's values as a list, and null for null, false, 0 and "".
Json toArray(const Json& value);
// The null that is nearest to `start`, forwards first; -1 without one. A start beyond the end is given back.
int getNearestNullIndex(const Json& list, int start = 0);

// Unless `isStrict`, the number 1 equals the text "1". Null where nothing matches.
Json getItemByProperty(const Json& list, std::string_view property, const Json& value);
Json removeItemByProperty(Json& list, std::string_view property, const Json& value,
                          bool isStrict = false); // the last one

}

namespace ObjectUtil {

void deleteByValue(Json& record, const Json& value, bool isStrict = true); // every key that holds it
void pushToPropertyArray(Json& record, const std::string& key, const Json& value, bool isUnique = false);
void removeFromPropertyArray(Json& record, const std::string& key, const Json& value); // the first one

}

namespace MathUtil {

double randomRangeNumber(double min, double max);
int randomRangeInt(int min, int max);              // both included
float getAngleBetweenPoints(Point from, Point to); // radians

}

namespace StringUtil {

// A longer text ends with "..." and has just this many letters.
std::string limitStringLength(std::string_view text, size_t maximum);

}

namespace DateUtil {

std::string getDateStringByDateDifference(double days); // 07.03.2015, so many days from now
std::string getTimeStringFromUnix(int64_t seconds, bool withDay = true,
                                  bool withSeconds = true); // 7:09:05:03
// Of "2015-03-07 09:05:03", read as universal time; 0 for any other text.
int64_t getSecondInTimeStampString(const std::string& text);

}

namespace URLUtil {

// "?a=1&b" or "&a=1&b" after the address; a parameter without a value is a bare name.
std::string buildGetURL(std::string_view url, const HttpValues& parameters);
std::string getFileName(std::string_view path); // "c.png" of "a/b/c.png"; "" without a folder

}

namespace FileUtil {

void deleteFiles(const std::vector<std::string>& paths);
Bytes compressString(std::string_view text); // with LZMA

}

namespace DisplayTreeUtil {

// One object on a transparent picture of the stage's size, where it stands on the stage.
Bitmap getBitmapData(DisplayObject& object);
std::string traceParentVisible(const DisplayObject& object); // why it can't be seen

}

float convertFontSize(float fontSize); // for the density of the screen
