// The web page around a browser build: the game calls the page's script functions and offers it functions of
// its own. A phone has no page; there every call fails and nothing that is offered is ever called.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <nlohmann/json.hpp>

class PageBridge {
public:
    // Runs the page's function of this name with a list of arguments. None when that fails.
    using Script = std::function<std::optional<Json>(const std::string& function, const Json& arguments)>;
    // Takes a list of arguments, which come from outside and may be anything.
    using Callback = std::function<Json(const Json& arguments)>;

    bool isAvailable() const { return _script != nullptr; }
    // What the function returned; none when it failed or there is no page.
    //     page.call("showFBLike", Json::array({true, bounds}));
    std::optional<Json> call(const std::string& function, const Json& arguments) const;
    // The page can call `callback` by this name, a literal, for as long as the handle lives.
    [[nodiscard]] Listener offer(const char* name, Callback callback);

    // The browser's side.
    void connect(Script script) { _script = std::move(script); }
    std::optional<Json> callGame(const std::string& name, const Json& arguments); // none unless it is offered

private:
    Script _script;
    EventDispatcher _offers;
};
