// A type as a value: to find a service by its type, and to name the type in a log line.
#pragma once

#include <string_view>

class TypeKey {
public:
    constexpr TypeKey() = default;

    // Works also where the type is only declared.
    template <class Type> static constexpr TypeKey of() { return TypeKey(&NAME<Type>); }

    // The bare name of the class; "null" where there is no type.
    constexpr std::string_view name() const { return _name ? *_name : std::string_view("null"); }
    constexpr explicit operator bool() const { return _name != nullptr; }
    constexpr bool operator==(const TypeKey&) const = default;

private:
    friend struct std::hash<TypeKey>;

    constexpr explicit TypeKey(const std::string_view* name) : _name(name) {}

    // The compiler writes "... [with Type = ShopController; ...]" or "... [Type = ShopController]".
    template <class Type> static constexpr std::string_view findName() {
        std::string_view text = __PRETTY_FUNCTION__;
        text.remove_prefix(text.find("Type = ") + 7);
        return text.substr(0, text.find_first_of(";]"));
    }
    template <class Type> static constexpr std::string_view NAME = findName<Type>();

    // Each type has a name of its own, so the place of the name tells types apart.
    const std::string_view* _name = nullptr;
};

template <> struct std::hash<TypeKey> {
    size_t operator()(TypeKey key) const { return std::hash<const void*>()(key._name); }
};
