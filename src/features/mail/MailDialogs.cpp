/*
 * Decides when the large button of each letter box can be pressed and what the press does.
 * Accepting everything runs as a chain: requests about lives are answered first, then those about
 * resources, each step starting the next from its callback. Letters that are no requests are
 * accepted alongside. A flag keeps the button disabled until the chain has ended.
 */
#include "features/mail/MailDialogs.h"

#include "framework/dialogs/DialogManager.h"
#include "player/PlayerController.h"
#include "social/FriendsController.h"
#include "social/MailModel.h"

bool UpdatedMailDialog::isButtonEnabled() const {
    return !_isAccepting && !mail().mailItemVOArray().empty();
}

// Some senders hear first that they get something back. All other letters need not wait for that.
void UpdatedMailDialog::acceptAll() {
    _isAccepting = true;
    updateButton();
    std::vector<int64_t> others;
    // The ids are collected before any request goes out, so the answers cannot change the list
    // during the loop.
    for (const MailItemVO& item : mail().mailItemVOArray())
        if (!item.isRequest())
            others.push_back(item.id);
    answerAndAccept(MailType::ASK_LIFE, MailType::LIFE, _alive.guard([this] {
        answerAndAccept(MailType::ASK_RESOURCE, MailType::RESOURCE, _alive.guard([this] {
            _isAccepting = false;
            updateButton();
        }));
    }));
    mail().acceptMultiplyMails(others, true);
}

void UpdatedMailDialog::answerAndAccept(MailType asked, MailType sent, std::function<void()> next) {
    std::vector<int64_t> ids;
    std::vector<std::string> users;
    for (const MailItemVO& item : mail().mailItemVOArray())
        if (item.isRequest() && (item.mailType == asked || item.mailType == sent)) {
            ids.push_back(item.id);
            users.push_back(item.userFromID);
        }
    // With nobody to answer, the chain moves on at once, so the flag is cleared even when neither
    // group has letters.
    if (users.empty())
        return next();
    getController<FriendsController>()->tell(asked == MailType::ASK_LIFE ? RequestType::LIFE
                                                                         : RequestType::RESOURCE,
                                             users, [ids, next = std::move(next)](bool isSent) {
                                                 // If sending fails, these letters are not accepted,
                                                 // but the chain still goes on and the button is
                                                 // refreshed at its end. The callback holds its own
                                                 // copy of the ids and uses no member of the dialog.
                                                 if (isSent)
                                                     mail().acceptMultiplyMails(ids, true);
                                                 next();
                                             });
}

bool MailDialog::isButtonEnabled() const {
    const auto& friends = getController<PlayerController>()->friendPlayerModelVec();
    // An empty list gives false, so the button stays disabled until there are friends and one of
    // them does not play yet.
    return std::ranges::any_of(friends, [](const auto& user) { return !user->isInGame; });
}

void MailDialog::pressButton() {
    hide();
    dialogManager()->show(InviteFriends{});
}
