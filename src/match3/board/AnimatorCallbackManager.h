// Lets animations tell the game play of moments that matter to it, by name and without knowing who listens.
#pragma once

#include <any>
#include <functional>
#include <map>
#include <string>
#include <vector>

class AnimatorCallbackManager {
public:
    // A collected item sets off for its goal's counter, and has reached it.
    static constexpr const char* REQUIREMENT_FLY_START = "requirementFlyStartCallback";
    static constexpr const char* REQUIREMENT_FLY_END = "requirementFlyEndCallback";

    using Arguments = std::vector<std::any>;
    using Callback = std::function<void(const Arguments&)>;

    // The first callback of a name stays until it is removed.
    void add(const std::string& name, Callback callback) {
        _callbacks.try_emplace(name, std::move(callback));
    }
    void add(const std::string& name, std::function<void()> callback) {
        add(name, [callback = std::move(callback)](const Arguments&) { callback(); });
    }
    void remove(const std::string& name) { _callbacks.erase(name); }
    void call(std::string_view name, const Arguments& arguments = {}) const {
        // A copy is called, because a callback may remove itself.
        if (const auto found = _callbacks.find(name); found != _callbacks.end())
            std::function(found->second)(arguments);
    }

private:
    std::map<std::string, Callback, std::less<>> _callbacks;
};
