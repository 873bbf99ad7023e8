// The way of everything that the player sends to friends: their network tells them first, and then the game
// server keeps the letter. Recipients are named by whatever ids the network knows.
#pragma once

#include "platform/basics/Event.h"
#include "social/MailItemVO.h"

class Social;
class SystemManager;

// What a network says of a request that has gone out.
struct SentRequest {
    using IDs = std::vector<std::string>;

    // None for one that has failed or was cancelled.
    static std::optional<SentRequest> read(const Json& answer);

    IDs sent;                   // as they were passed
    std::optional<IDs> invited; // as Facebook reports them
    std::optional<std::string> requestID;

    const IDs& reached() const { return invited ? *invited : sent; }
};

class FriendsService : public EventDispatcher {
public:
    static constexpr const char* LOG = "FriendsService";
    static constexpr Event<Json> INVITE_SENT_EVENT{
        "FriendsService.InviteSentEvent"}; // any answer of a network

    using IDs = SentRequest::IDs;
    // With none when the network or the game server has not taken the request. A request that seemed lost may
    // have gone out after all: then this is called a second time, so that it is recorded.
    using Done = std::function<void(const std::optional<SentRequest>&)>;

    explicit FriendsService(SystemManager& systemManager) : _systemManager(systemManager) {}

    void sendRequest(const IDs& recipients, MailType type, const std::string& message, Done done);
    void sendInvite(const IDs& recipients, const std::string& message, Done done);
    void sendInviteWQ(Done done); // that network lets the player choose the friends
    // The two halves by themselves.
    void sendMultipleRequestOnly(const IDs& recipients, const std::string& message, Done done);
    void tellServer(const char* method, const Json& parameters, const SentRequest& request, Done done);

    // The parameters of "mail/send".
    static Json letter(const IDs& recipients, MailType type);

private:
    void recordInvitation(const SentRequest& request, const Done& done);
    Social& social() const;

    SystemManager& _systemManager;
    Alive _alive;
};
