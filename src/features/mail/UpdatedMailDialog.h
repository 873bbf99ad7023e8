// The letter box of the top panel. Letters of one kind lie together, and a single press accepts them all.
#pragma once

#include "features/mail/MailDialogBase.h"
#include "player/DialogRequests.h"

class UpdatedMailDialog : public DialogFor<Mail, MailDialogBase> {
    std::shared_ptr<MailItemBase> createRow() override;
    std::vector<UpdatedMailItemVO> lettersByRow() const override;
    const char* buttonTextKey() const override { return "accept_all_btn"; }
    void pressButton() override;

    void beginShowing() override;
    void assignView() override;
    void callShowStart() override;
    void showList();

    // It comes in only when the server has told what lies in it.
    enum class List { AWAITED, AWAITED_TO_COME_IN, THERE } _list = List::AWAITED;
};
