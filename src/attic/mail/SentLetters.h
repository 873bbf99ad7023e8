// Letters that the player could send from the letter box. Whoever is sent what they had asked for has their
// letters accepted.
#pragma once

#include "social/MailModel.h"

class SentLetters {
public:
    // The letters and what they need must be registered before.
    explicit SentLetters(SystemManager& systemManager);

    void sendMail(const MailModel::IDs& recipients, MailType type, const std::string& message);
    void acceptMailExternally(const MailModel::IDs& friendIDs, MailType asked);

private:
    MailModel& _mail;
    FriendsService _service;
};
