// What the rows of both letter boxes have in common: the paper, the icon of a kind of letter, and the button
// that accepts it.
#pragma once

#include "framework/widgets/ItemList.h"
#include "player/PlayerModel.h"
#include "social/MailItemVO.h"

class MailModel;
class ZButton;

class MailItemBase : public BaseItem<UpdatedMailItemVO> {
protected:
    // The drawing has a part for a single letter, "OneLetter", and one for a group, "ManyLetters".
    explicit MailItemBase(const char* shownPart);

    virtual void showLetters(const UpdatedMailItemVO& letters) = 0;
    virtual void accept() = 0; // with a connection

    void assignView() override;
    void refreshData() override;
    // The cat stands for whoever is no friend.
    const PlayerModel& senderOf(const MailItemVO& mail);
    static MailModel& mailModel();

    // What the statistics call the things in letters, and the letter itself.
    struct Tracking {
        const char *life, *time, *moves, *resource;
        std::string id;
    };
    static void track(const MailItemVO& mail, const Tracking& names);

    ZButton* _button = nullptr;

private:
    void updateTexts() override { refreshData(); }

    const char* _shownPart;
    PlayerModel _cat;
};
