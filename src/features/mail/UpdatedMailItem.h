// A row with up to five letters of one kind: the faces of those who wrote them, and the time that is left.
#pragma once

#include "features/mail/MailItemBase.h"
#include "social/MailModel.h"

class FriendFace;

class UpdatedMailItem : public MailItemBase {
public:
    UpdatedMailItem() : MailItemBase("ManyLetters") {}

private:
    void assignView() override;
    void showLetters(const UpdatedMailItemVO& letters) override;
    // Each once, however many letters they have written.
    std::vector<const PlayerModel*> sendersOf(const UpdatedMailItemVO& letters);
    void showTime();
    std::string title(const UpdatedMailItemVO& letters); // "Anna and 2 friends each send you a life."
    void accept() override;

    std::array<FriendFace*, MailModel::MAX_MAILS_IN_GROUP> _faces{};
};
