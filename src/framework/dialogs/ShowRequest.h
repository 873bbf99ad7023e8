// What shall be shown, and with what: the type of the arguments is the name of the dialog or screen.
//
//     struct EnterLevel { // stands where the lowest floor opens it
//         int level = 0;
//     };
//     dialogManager->show(EnterLevel{7});
//
// One that names a level, a hero or a place says so. By its turn somebody else may play, or another screen
// may be there; then it is forgotten:
//
//     Needs needs() const { return {.place = Needs::MAP, .level = level}; }
#pragma once

#include "core/TypeKey.h"

#include <concepts>
#include <memory>

struct Needs {
    enum Place : uint8_t { ANYWHERE, MAP, MAP_OR_HOME, EVENT_MAP, LEVEL };
    static constexpr int ANY_HERO = -1;

    Place place = ANYWHERE;
    int level = 0, heroID = 0; // open to whoever plays; 0 where none is named
};

// Whoever knows levels, heroes and places is registered as this.
class IDoorkeeper {
public:
    virtual ~IDoorkeeper() = default;
    virtual bool admits(const Needs& needs) const = 0;
};

class ShowRequest {
public:
    ShowRequest() = default;
    // With the arguments' own default values.
    explicit ShowRequest(TypeKey type) : _type(type) {}
    template <class Arguments>
        requires(!std::same_as<Arguments, ShowRequest> && !std::same_as<Arguments, TypeKey>)
    ShowRequest(Arguments arguments)
        : _type(TypeKey::of<Arguments>()),
          _arguments(std::make_shared<const Arguments>(std::move(arguments))) {
        if constexpr (requires(const Arguments& made) { made.needs(); })
            _needs = this->arguments<Arguments>().needs();
    }

    TypeKey type() const { return _type; }
    const Needs& needs() const { return _needs; }
    explicit operator bool() const { return bool(_type); }

    // Their default values where it was made without any, or for another dialog.
    template <class Arguments> const Arguments& arguments() const {
        static const Arguments none{};
        const bool isTheirs = _arguments && _type == TypeKey::of<Arguments>();
        return isTheirs ? *static_cast<const Arguments*>(_arguments.get()) : none;
    }

private:
    TypeKey _type;
    Needs _needs;
    std::shared_ptr<const void> _arguments;
};
