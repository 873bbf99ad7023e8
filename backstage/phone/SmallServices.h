// The phone's services that have nothing to show: they keep what they are told in a file and write it into
// the log.
#pragma once

#include "backstage/phone/Service.h"
#include "platform/machine/Http.h"
#include "platform/phone/PhoneServices.h"

class Folder;

namespace backstage {

// A browser without a picture. It loads a page and goes where that page sends it.
class RehearsalWebView : public WebView {
public:
    explicit RehearsalWebView(std::string cookie) : _cookie(std::move(cookie)) {}

    bool supported() const override { return true; }
    void show(const std::string& address) override;
    bool assignFocus() override { return true; }
    std::string address() const override { return _address; }

private:
    std::string _cookie, _address;
    HttpTransfer _page;
};

// Keeps {id: {title, text, due}} in "notifications/USER.json".
class RehearsalNotifications : public LocalNotifications {
public:
    RehearsalNotifications(Traffic& traffic, Folder& folder, const std::string& user)
        : _traffic(traffic),
          _folder(folder),
          _file("notifications/" + user + ".json") {}

    bool supported() const override { return true; }
    void schedule(int id, const std::string& title, const std::string& text, double seconds) override;
    void cancel(int id) override;
    void cancelAll() override;

private:
    Traffic& _traffic;
    Folder& _folder;
    std::string _file;
};

class RehearsalPush : public PushMessages, Service {
public:
    explicit RehearsalPush(Traffic& traffic) : Service(traffic) {}

    bool supported() const override { return true; }
    void enroll(const std::string& senderId, std::function<void(std::optional<std::string>)> done) override;
};

class RehearsalRating : public RatingPrompt {
public:
    bool supported() const override { return true; }
};

}
