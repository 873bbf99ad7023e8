// A Facebook bridge that answers as a real one does, at once, and writes down what friends are told.
#pragma once

#include "platform/phone/PhoneServices.h"

#include <nlohmann/json.hpp>

#include <map>
#include <sstream>

struct TestNetwork : FacebookBridge {
    struct Window {
        std::string kind; // "apprequests", "feed" or "story"
        std::map<std::string, std::string> values;
    };

    nlohmann::json me = {{"id", "me"}, {"token_for_business", "me"}}, playing = nlohmann::json::array(),
                   others = nlohmann::json::array();
    FacebookAnswer::Outcome outcome = FacebookAnswer::DONE; // of everything that it is asked
    std::string lie;                                        // instead of any answer
    bool isSilent = false;
    std::string onlyFor; // where it is set, the three above hold for this call alone: "login", "me", "feed"
    std::vector<Window> windows;
    std::vector<Answer> unanswered;
    std::string token; // of whoever is logged in

    bool supported() const override { return true; }
    void logIn(const std::vector<std::string>&, Answer done) override {
        answer("login", token = "secret-token", done);
    }
    void resumeLogin(const std::string& accessToken) override { token = accessToken; }
    void logOut() override { token.clear(); }

    void request(const std::string& path, const Values& values, bool post, Answer done) override {
        if (token.empty())
            return done({});
        if (post)
            windows.push_back({"story", {values.begin(), values.end()}});
        const nlohmann::json list = path == "me/friends"             ? playing
                                    : path == "me/invitable_friends" ? others
                                                                     : nlohmann::json::array();
        answer(path,
               (post           ? nlohmann::json{{"id", "s1"}}
                : path == "me" ? me
                               : nlohmann::json{{"data", list}})
                   .dump(),
               done);
    }

    void showDialog(const std::string& kind, const Values& values, Answer done) override {
        windows.push_back({kind, {values.begin(), values.end()}});
        nlohmann::json result = {{"post_id", "p1"}};
        if (kind == "apprequests") {
            result = {{"request", "r5"}, {"to", nlohmann::json::array()}};
            std::istringstream ids(windows.back().values["to"]);
            for (std::string id; std::getline(ids, id, ',');)
                result["to"].push_back(id);
        }
        answer(kind, result.dump(), done);
    }

private:
    void answer(const std::string& call, const std::string& text, const Answer& done) {
        if (!onlyFor.empty() && onlyFor != call)
            done({FacebookAnswer::DONE, text});
        else if (isSilent)
            unanswered.push_back(done);
        else
            done({outcome, lie.empty() ? text : lie});
    }
};
