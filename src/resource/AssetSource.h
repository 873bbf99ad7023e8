// What an asset pack gives by name once it is loaded.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

class Sound;

class AssetSource : public EventDispatcher {
public:
    static constexpr Event<> POST_LOAD_COMPLETE{"postLoadComplete"}; // what was put off is there as well

    // The file's content under its name without the ending. None where the pack has no such file.
    virtual const Json* getObject(std::string_view name) const = 0;
    virtual std::shared_ptr<Sound> getSound(std::string_view name) const = 0;
};
