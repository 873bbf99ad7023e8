// Lets animations tell the game play of moments that matter to it, by name and without knowing who listens.
#pragma once

#include <functional>
#include <map>
#include <string>

class AnimatorCallbackManager {
public:
    // A collected item has reached its goal's counter. This is the only moment that is told so far.
    static constexpr const char* REQUIREMENT_FLY_END = "requirementFlyEndCallback";
    static constexpr const char* REQUIREMENT_FLY_START = "requirementFlyStartCallback";
    static constexpr const char* REQUIREMENT_COMPLETE = "requirementCompleteCallback";
    static constexpr const char* COMBINATION_FLY_COMPLETE = "combinationFlyCompleteCallback";
    static constexpr const char* COMBINATION_PLAY_BEGIN = "combinationPlayBeginCallback";
    static constexpr const char* RESIZE_COMPLETE = "resizeComplete";

    // The first callback of a name stays until it is removed.
    void add(const std::string& name, std::function<void()> callback) {
        _callbacks.try_emplace(name, std::move(callback));
    }
    void remove(const std::string& name) { _callbacks.erase(name); }
    void call(std::string_view name) const {
        // A copy is called, because a callback may remove itself.
        if (const auto found = _callbacks.find(name); found != _callbacks.end())
            std::function(found->second)();
    }

private:
    std::map<std::string, std::function<void()>, std::less<>> _callbacks;
};
