// What shall be shown, and with what: the type of the arguments is the name of the dialog or screen.
//
//     struct EnterLevel { // stands where the lowest floor opens it
//         int level = 0;
//     };
//     dialogManager->show(EnterLevel{7});
#pragma once

#include "core/TypeKey.h"

#include <concepts>
#include <memory>

class ShowRequest {
public:
    ShowRequest() = default;
    // With the arguments' own default values.
    explicit ShowRequest(TypeKey type) : _type(type) {}
    template <class Arguments>
        requires(!std::same_as<Arguments, ShowRequest> && !std::same_as<Arguments, TypeKey>)
    ShowRequest(Arguments arguments)
        : _type(TypeKey::of<Arguments>()),
          _arguments(std::make_shared<const Arguments>(std::move(arguments))) {}

    TypeKey type() const { return _type; }
    explicit operator bool() const { return bool(_type); }

    // Their default values where it was made without any, or for another dialog.
    template <class Arguments> const Arguments& arguments() const {
        static const Arguments none{};
        const bool isTheirs = _arguments && _type == TypeKey::of<Arguments>();
        return isTheirs ? *static_cast<const Arguments*>(_arguments.get()) : none;
    }

private:
    TypeKey _type;
    std::shared_ptr<const void> _arguments;
};
