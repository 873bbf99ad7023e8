// A bridge to a Facebook whose people are the cast. Its windows ask nothing: the user agrees.
#pragma once

#include "backstage/Seal.h"
#include "backstage/phone/Service.h"
#include "platform/phone/PhoneServices.h"

#include <set>

namespace backstage {

class RehearsalFacebook : public FacebookBridge, Service {
public:
    RehearsalFacebook(Traffic& traffic, const Seal& seal, std::string user, std::string address);

    bool supported() const override { return !_traffic.isGone("facebook/login"); }
    void logIn(const std::vector<std::string>& permissions, Answer done) override;
    void resumeLogin(const std::string& accessToken) override;
    void logOut() override { _permissions.clear(); }
    void request(const std::string& path, const Values& parameters, bool post, Answer done) override;
    void showDialog(const std::string& kind, const Values& parameters, Answer done) override;
    void logEvent(const std::string& name, const Values& parameters) override;

private:
    // `work` gives the answer's text, or none for a failure.
    void call(const std::string& name, const Json& values, Answer done,
              std::function<std::optional<std::string>()> work);
    std::optional<Json> read(const std::string& path) const;
    std::optional<Json> dialog(const std::string& kind, const Json& values);
    Json record(const Person& person) const;
    std::string nextId() { return std::to_string(++_lastId); }

    const Seal& _seal;
    std::string _user, _address;
    std::set<std::string> _permissions; // none while nobody is logged in
    int _lastId = 1000;                 // of requests and posts
};

}
