// A row with a single letter, in the letter box of an event's map.
#pragma once

#include "features/mail/MailItemBase.h"

class FriendFace;

class MailItem : public MailItemBase {
public:
    MailItem() : MailItemBase("OneLetter") {}

protected:
    void assignView() override;
    void unassignView() override;

private:
    void showLetters(const UpdatedMailItemVO& letters) override;
    void accept() override;

    FriendFace* _face = nullptr;
};
