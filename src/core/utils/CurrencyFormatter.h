// Store prices name their currency by a sign. The game shows its international code.
#pragma once

#include <string>
#include <string_view>

namespace CurrencyFormatter {

inline constexpr const char* USD = "USD";

// "$" is "USD"; a text that is no known sign stays. Where currencies share a sign, the best known wins.
std::string symbolToISO4217(std::string_view symbol);
// "75,00 руб" is "75,00 RUB".
std::string replaceSymbolToISO4217(std::string_view price);

}
