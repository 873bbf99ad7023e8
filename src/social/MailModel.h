// The player's letters. The game server sends them whenever they were asked for or have changed, and takes
// each one away when it is accepted; what lay in it comes with the same answer.
#pragma once

#include "platform/basics/Event.h"
#include "social/MailItemVO.h"

class PlayerController;
class ServerConnection;
class SystemManager;

class MailModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "game.mail.model";
    static constexpr Event<> UPDATE_MAIL_DATA{"updateMailData"};

    // The player and the server's connection must be registered before.
    explicit MailModel(SystemManager& systemManager);

    void getMailList(); // UPDATE_MAIL_DATA follows, whatever comes of it
    // What can't be used yet, such as a life while all are there, comes last.
    const std::vector<MailItemVO>& mailItemVOArray() const { return _mails; }
    int mailCount() const { return _mailCount; }
    bool hasMail() const { return _mailCount > 0; }

    // In the order of their first letters. No group has more than so many.
    std::vector<MailGroup> groups(size_t mostMails) const;

    // They stay until the server says that it has accepted them.
    void acceptMail(int64_t id);
    void acceptMultiplyMails(const std::vector<int64_t>& ids, bool returnGifts = false);
    // These friends have just got what they had asked for.
    void acceptMailExternally(const std::vector<std::string>& friendIDs, MailType asked);

private:
    void updateList(const Json& section);
    void sortMailList();
    void accept(const std::vector<int64_t>& ids, Json parameters);

    PlayerController& _players;
    ServerConnection& _server;
    std::vector<MailItemVO> _mails;
    int _mailCount = 0;
    bool _isAsked = false; // and has not answered yet
    Listener _listener;
    Alive _alive;
};
