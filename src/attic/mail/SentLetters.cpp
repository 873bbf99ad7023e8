/*
 * Sends letters and, once the service answers with a request, accepts the matching pleas of those
 * it reached, then announces the new count.
 */
#include "attic/mail/SentLetters.h"

#include "core/SystemManager.h"

SentLetters::SentLetters(SystemManager& systemManager)
    : _mail(*systemManager.getModel<MailModel>()),
      _service(systemManager) {}

void SentLetters::sendMail(const MailModel::IDs& recipients, MailType type, const std::string& message) {
    // This object must still exist when the answer comes. Without a request, nothing is accepted
    // or announced.
    _service.sendRequest(recipients, type, message, [this, type](const std::optional<SentRequest>& request) {
        if (!request)
            return;
        if (type == MailType::LIFE || type == MailType::RESOURCE)
            acceptMailExternally(request->sent,
                                 type == MailType::LIFE ? MailType::ASK_LIFE : MailType::ASK_RESOURCE);
        _mail.dispatch(MailModel::UPDATE_MAIL_DATA, {.count = _mail.mailCount(), .send = true});
    });
}

void SentLetters::acceptMailExternally(const MailModel::IDs& friendIDs, MailType asked) {
    // The loop walks a copy, because accepting may change the model's list.
    for (const MailItemVO& mail : std::vector(_mail.mailItemVOArray())) // a guest is answered at once
        if (mail.mailType == asked && std::ranges::find(friendIDs, mail.userFromID) != friendIDs.end())
            _mail.acceptMail(mail.id);
}
