// The player's letters. The game server sends them whenever they were asked for or have changed, and takes
// each one away when it is accepted; what lay in it comes with the same answer.
#pragma once

#include "server/SharedQuestion.h"
#include "social/FriendsService.h"

class PlayerController;
class ServerConnection;

struct MailUpdate {
    int count = 0;
    bool accept = false, send = false; // what has led to it
};

class MailModel : public EventDispatcher {
public:
    static constexpr const char *LOG = "game.mail.model", *SERVICE_LOG = "framework.mail.service";
    static constexpr Event<MailUpdate> UPDATE_MAIL_DATA{"updateMailData"};
    static constexpr size_t MAX_MAILS_IN_GROUP = 5;

    using IDs = FriendsService::IDs;
    using Done = std::function<void(bool isSent)>; // again when what seemed lost was sent after all

    // The player and the server's connection must be registered before.
    explicit MailModel(SystemManager& systemManager);

    void getMailList();            // UPDATE_MAIL_DATA follows, whatever comes of it
    void refresh(int64_t seconds); // the same where nothing was heard of them for so long
    bool hasEndedLetter() const;   // which the server has taken away, or will
    // What can't be used yet, such as a life while all are there, comes last.
    const std::vector<MailItemVO>& mailItemVOArray() const { return _mails; }
    int mailCount() const { return _mailCount; }
    bool hasMail() const { return _mailCount > 0; }
    std::vector<UpdatedMailItemVO> groups() const; // in the order of their first letters

    // They stay until the server says that it has accepted them, and it is asked once.
    void acceptMail(int64_t id);
    void acceptMultiplyMails(std::vector<int64_t> ids, bool returnGifts = false);
    // Senders who get something back hear of it first: those of lives, then those of resources. The other
    // letters don't wait for that. Calls back when no more is to be asked of the player.
    void acceptAll(std::function<void()> done);

    // Only the network tells them: the game server sends what they are promised when their letter is
    // accepted.
    void sendMultipleRequests(const IDs& recipients, const std::string& message, Done done);

    // For trying them out, without a server.
    void addTestMail(const Json& record);
    static std::vector<MailItemVO> updateMailDataTest(const Json& list) { return MailItemVO::readAll(list); }

private:
    void updateList(const Json& section);
    void sortMailList();
    void accept(const std::vector<int64_t>& ids, Json parameters);
    void answerAndAccept(MailType asked, MailType sent, const char* textKey, std::function<void()> next);

    SystemManager& _systemManager;
    PlayerController& _players;
    ServerConnection& _server;
    FriendsService _service;
    std::vector<MailItemVO> _mails;
    int _mailCount = 0;
    int64_t _askedAt = 0;        // by the clock that nobody can set
    std::set<int64_t> _accepted; // which the server has not confirmed yet
    SharedQuestion _list{_server, "mail/get"};
    Listener _sectionListener, _playerListener, _friendsListener;
    Alive _alive;
};
