// Posts tickets to a support desk: the player's question with the log, or a picture of what they see.
#pragma once

#include "core/URLRequester.h"
#include "platform/basics/Json.h"

class SupportData;

class SupportTickets {
public:
    static constexpr const char* LOG = "support";
    using Answer = std::function<void(const std::optional<std::string>& answer)>; // none: it didn't arrive

    explicit SupportTickets(SupportData& data) : _data(data) {}

    // What goes with a picture.
    bool isAttachScreenShot = true, isAttachLog = true;

    // Calls back with what the desk answers, or with "Error".
    void sendTicket(const std::string& url, const std::string& message,
                    std::function<void(const std::string& answer)> callback = nullptr);
    // Tells at once who asks and how the files will be called, and sends them a moment later.
    Json createSupportData(const std::string& url, Answer callback = nullptr);
    void uploadSnapshot(const std::string& url, const Json& ticket, Answer callback = nullptr,
                        const std::string& screenShotField = "file0", const std::string& logField = "file1");

private:
    Json whoAsks();
    void post(const std::string& url, const std::string& boundary, const std::string& body, Answer callback);

    SupportData& _data;
    URLRequesterQueue _requests;
    Alive _alive;
};
