// The letter box that opens by itself on the map of an event. Each letter has its own row, and more friends
// can be invited.
#pragma once

#include "features/mail/MailDialogBase.h"
#include "player/DialogRequests.h"

class MailDialog : public DialogFor<EventMail, MailDialogBase> {
public:
    // Nothing uses these yet: a page whose rows pop in one by one, and a row that flies off.
    void updatePageAnimation(int page);
    void moveMail(size_t row);

private:
    std::shared_ptr<MailItemBase> createRow() override;
    std::vector<UpdatedMailItemVO> lettersByRow() const override;
    const char* buttonTextKey() const override { return "invite_btn"; }
    void pressButton() override;

    void assignView() override;
    std::shared_ptr<MailItemBase> addMailItem();
    void closeGap(int row);
    void enableScroll();
    void setScrollable(bool isScrollable);
};
