#include "support/CallStack.h"

#include "platform/basics/Demangle.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

namespace {

// The return addresses on the stack, from a given one outwards.
class ReturnAddresses {
public:
    void capture(const void* innermost) {
        _end = backtrace(_all, std::size(_all));
        _first = static_cast<int>(std::find(_all, _all + _end, innermost) - _all);
    }
    void* const* data() const { return _all + _first; }
    int size() const { return _end - _first; }

    std::vector<std::string> symbols() const {
        const std::unique_ptr<char*, void (*)(void*)> lines(backtrace_symbols(data(), size()), std::free);
        return lines ? std::vector<std::string>(lines.get(), lines.get() + size())
                     : std::vector<std::string>();
    }

private:
    void* _all[32] = {};
    int _first = 0, _end = 0;
};

thread_local const void* lastThrown = nullptr;
thread_local ReturnAddresses lastThrowPlace;

// "void Board::swap<int>(Cell&) const" becomes "Board::swap".
std::string bareName(std::string_view signature) {
    std::string name;
    int depth = 0;
    for (const char sign : signature.substr(0, signature.find("::operator"))) {
        if (sign == '<' || sign == '[')
            ++depth;
        else if (sign == '>' || sign == ']')
            --depth;
        else if (depth == 0 && sign == '(')
            break;
        else if (depth == 0 && sign == ' ')
            name.clear(); // that was the type of the result
        else if (depth == 0)
            name += sign;
    }
    return name;
}

std::string functionName(const std::string& symbol) {
    const size_t start = symbol.rfind('(') + 1;
    const std::string mangled = symbol.substr(start, symbol.find_first_of("+)", start) - start);
    return mangled.starts_with("_Z") ? bareName(demangled(mangled)) : mangled;
}

bool isInSharedLibrary(std::string_view symbol) {
    return symbol.find(".so.") != std::string_view::npos || symbol.find(".so(") != std::string_view::npos;
}

// Calls that only raise an error, pass it on or call a callback say nothing of where the fault lies.
bool isMachinery(std::string_view call) {
    return call.starts_with("std::") || call.starts_with("__") || call.starts_with("nlohmann::") ||
           call.ends_with("::errorReport");
}

// "game::Board::swap" becomes "Board.swap()".
std::string briefCall(std::string call) {
    if (call.empty())
        return "<anonymous>()";
    if (const size_t last = call.rfind("::"); last != std::string::npos)
        call.replace(last, 2, ".");
    return call.substr(call.rfind(':') + 1) + "()";
}

}

// Every `throw` of the program comes through here, because the stack is gone by the time it is caught.
extern "C" void __cxxabiv1::__cxa_throw(void* thrown, std::type_info* type, void (*destroy)(void*)) {
    static const auto libraryThrow =
        reinterpret_cast<decltype(&__cxa_throw)>(dlsym(RTLD_NEXT, "__cxa_throw"));
    lastThrown = thrown;
    lastThrowPlace.capture(__builtin_return_address(0));
    libraryThrow(thrown, type, destroy);
    std::abort();
}

CallStack CallStack::of(const std::exception& error) {
    if (dynamic_cast<const void*>(&error) == lastThrown)
        return CallStack(lastThrowPlace.symbols());
    ReturnAddresses here;
    here.capture(__builtin_return_address(0));
    return CallStack(here.symbols());
}

CallStack::CallStack(const std::vector<std::string>& symbols) {
    for (const std::string& symbol : symbols)
        if (!isInSharedLibrary(symbol))
            _calls.push_back(functionName(symbol));
}

std::string CallStack::text() const {
    std::string text;
    for (const std::string& call : _calls)
        text += "\n\tat " + briefCall(call);
    return text;
}

std::string CallStack::brief() const {
    constexpr int MOST_CALLS = 3;
    std::string text;
    auto call = std::ranges::find_if_not(_calls, isMachinery);
    for (int count = 0; count < MOST_CALLS && call != _calls.end() && !isMachinery(*call); ++count, ++call)
        text += (count > 0 ? " <- " : "") + briefCall(*call);
    return text;
}

void writeCallSymbols(int file, const void* returnAddress) {
    ReturnAddresses calls;
    calls.capture(returnAddress);
    backtrace_symbols_fd(calls.data(), calls.size(), file);
}
