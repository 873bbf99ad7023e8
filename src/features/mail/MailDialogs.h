// The letter box of the top panel, and the one that opens by itself on the map of an event.
#pragma once

#include "features/mail/MailDialogBase.h"
#include "player/DialogRequests.h"

// Letters of one kind lie together, and a single press accepts them all.
class UpdatedMailDialog : public DialogFor<Mail, MailDialogBase> {
    size_t mailsInRow() const override { return 5; }
    const char* buttonTextKey() const override { return "accept_all_btn"; }
    bool isButtonEnabled() const override;
    void pressButton() override { acceptAll(); }

    void acceptAll();
    void answerAndAccept(MailType asked, MailType sent, std::function<void()> next);

    bool _isAccepting = false; // goes on when the phone is turned or the dialog closes
    Alive _alive;
};

// Each letter has its own row, and more friends can be invited.
class MailDialog : public DialogFor<EventMail, MailDialogBase> {
    size_t mailsInRow() const override { return 1; }
    const char* buttonTextKey() const override { return "invite_btn"; }
    bool isButtonEnabled() const override;
    void pressButton() override;
};
