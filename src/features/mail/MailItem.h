// A row of the letter box: letters of one kind, or a single one, with the faces of those who wrote them and a
// button that accepts them.
#pragma once

#include "framework/widgets/ItemList.h"
#include "player/PlayerModel.h"
#include "social/MailItemVO.h"

class FriendFace;
class MailModel;
class ZButton;

class MailItem : public BaseItem<MailGroup> {
public:
    MailItem();

    bool isSingle = false; // never shows more than one
    void showTime();

private:
    static constexpr size_t FACES = 5;

    void assignView() override;
    void updateTexts() override { refreshData(); }
    void refreshData() override;
    void showSenders();
    void showKind();
    const PlayerModel& senderOf(const MailItemVO& mail) const;
    std::string sentence() const; // "Anna and 2 friends each send you a life."

    void accept();
    std::vector<std::string> usersToAnswer() const;

    ZButton* _button = nullptr;
    FriendFace* _face = nullptr;
    std::array<FriendFace*, FACES> _faces{};
    PlayerModel _cat; // stands for whoever is no friend
};
