/*
 * Rewrites the currency signs inside a price text as three-letter codes. replaceSymbolToISO4217
 * cuts the price into pieces: plain characters, measured by plainLength, are copied, and what
 * stands between them is looked up as a whole by symbolToISO4217. All lengths are in bytes of
 * UTF-8.
 */
#include "core/utils/CurrencyFormatter.h"

namespace CurrencyFormatter {

namespace {

struct Sign {
    std::string_view symbol;
    const char* code;
};

// Each sign once, with the currency that is meant where several share it.
constexpr Sign SIGNS[] = {
    {"Lek", "ALL"},  {"؋", "AFN"},   {"ман", "AZN"}, {"p.", "BYR"},  {"BZ$", "BZD"}, {"$b", "BOB"},
    {"KM", "BAM"},   {"P", "BWP"},   {"R$", "BRL"},  {"៛", "KHR"},   {"₡", "CRC"},   {"kn", "HRK"},
    {"Kč", "CZK"},   {"RD$", "DOP"}, {"€", "EUR"},   {"¢", "GHC"},   {"Q", "GTQ"},   {"L", "HNL"},
    {"Ft", "HUF"},   {"Rp", "IDR"},  {"₪", "ILS"},   {"J$", "JMD"},  {"¥", "JPY"},   {"₭", "LAK"},
    {"Ls", "LVL"},   {"Lt", "LTL"},  {"ден", "MKD"}, {"RM", "MYR"},  {"₮", "MNT"},   {"MT", "MZN"},
    {"ƒ", "ANG"},    {"C$", "NIO"},  {"₦", "NGN"},   {"B/.", "PAB"}, {"Gs", "PYG"},  {"S/.", "PEN"},
    {"₱", "PHP"},    {"zł", "PLN"},  {"lei", "RON"}, {"₽", "RUB"}, {"руб", "RUB"}, {"Руб", "RUB"},
    {"Дин.", "RSD"}, {"S", "SOS"},   {"R", "ZAR"},   {"₩", "KRW"},   {"₨", "LKR"},   {"kr", "SEK"},
    {"CHF", "CHF"},  {"NT$", "TWD"}, {"฿", "THB"},   {"TT$", "TTD"}, {"₤", "TRL"},   {"₴", "UAH"},
    {"£", "GBP"},    {"$", "USD"},   {"﹩", "USD"},  {"＄", "USD"},  {"$U", "UYU"},  {"лв", "UZS"},
    {"Bs", "VEF"},   {"₫", "VND"},   {"﷼", "YER"},   {"Z$", "ZWD"},
};

// Stores put these between a price's thousands, and before its currency.
constexpr std::string_view NO_BREAK_SPACES[] = {"\u00A0", "\u202F"};

// The length of what may stand between currency signs at the start of the text: a digit, separator or space.
size_t plainLength(std::string_view text) {
    // These spaces take two and three bytes and must be skipped whole, or their bytes would count
    // as part of a sign. The text must not be empty, since its first byte is read below.
    for (std::string_view space : NO_BREAK_SPACES)
        if (text.starts_with(space))
            return space.size();
    return std::string_view("0123456789,.= \t\n\v\f\r").find(text[0]) != std::string_view::npos ? 1 : 0;
}

}

std::string symbolToISO4217(std::string_view symbol) {
    for (const Sign& sign : SIGNS)
        if (sign.symbol == symbol)
            return sign.code;
    // A price that already holds a code, such as RUB, passes through unchanged this way.
    return std::string(symbol);
}

std::string replaceSymbolToISO4217(std::string_view price) {
    std::string result;
    while (!price.empty()) {
        size_t length = 0;
        // Going byte by byte is enough, as no later byte of a UTF-8 character looks like the start
        // of a plain one. The run is compared as a whole, so "R$" becomes BRL and is not taken for
        // "R" followed by "$".
        while (length < price.size() && plainLength(price.substr(length)) == 0)
            ++length;
        if (length > 0) {
            result += symbolToISO4217(price.substr(0, length));
        } else {
            // The price begins with a plain character here, so at least one byte is taken and the
            // loop comes to an end.
            length = plainLength(price);
            result += price.substr(0, length);
        }
        price.remove_prefix(length);
    }
    return result;
}

}
