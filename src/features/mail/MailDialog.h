// The letter box that opens by itself on the map of an event. Each letter has its own row, and more friends
// can be invited.
#pragma once

#include "features/mail/MailDialogBase.h"
#include "player/DialogRequests.h"

class MailDialog : public DialogFor<EventMail, MailDialogBase> {
protected:
    std::shared_ptr<MailItemBase> createRow() override;
    std::vector<UpdatedMailItemVO> lettersByRow() const override;
    void assignView() override;

private:
    const char* buttonTextKey() const override { return "invite_btn"; }
    void pressButton() override;
};
