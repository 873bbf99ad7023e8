// Puts a web page around the game for as long as this object lives.
//     FakePage page;
//     page.answers["getUserAgent"] = "Firefox/33.0";
//     page.callGame("handleLiked");
//     EXPECT_EQ(page.callsOf("showFBLike").size(), 1u);
#pragma once

#include "platform/machine/Machine.h"

#include <map>
#include <nlohmann/json.hpp>
#include <set>

class FakePage {
public:
    FakePage() {
        _page.connect([this](const std::string& function, const Json& arguments) -> std::optional<Json> {
            _calls[function].push_back(arguments);
            if (failing.contains(function))
                return std::nullopt;
            return std::make_optional(answers[function]);
        });
    }
    FakePage(const FakePage&) = delete;
    ~FakePage() { _page.connect(nullptr); }

    std::map<std::string, Json> answers; // what each function returns; the others return null
    std::set<std::string> failing;

    // The list of arguments of each call so far.
    const std::vector<Json>& callsOf(const std::string& function) { return _calls[function]; }
    std::optional<Json> callGame(const std::string& name, const Json& arguments = Json::array()) {
        return _page.callGame(name, arguments);
    }

private:
    PageBridge& _page = Machine::current().page;
    std::map<std::string, std::vector<Json>> _calls;
};
