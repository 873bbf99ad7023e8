/*
 * Has the C++ runtime demangle a name, frees its buffer, and falls back to the symbol itself.
 */
#include "platform/basics/Demangle.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

std::string demangled(const std::string& symbol) {
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(symbol.c_str(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : symbol;
}
