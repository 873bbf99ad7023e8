// The letter box of an event's map, with rows that pop in one by one, and one that flies off.
#pragma once

#include "features/mail/MailDialog.h"
#include "features/mail/MailItem.h"
#include "platform/basics/Event.h"

class MovingMailItem : public MailItem {
public:
    // Sent through the model of the letters. A row that leaves names its place.
    static constexpr Event<int> MOVE_MAIL{"moveMail"};
    static constexpr Event<> START_MOVE{"startMove"}, FINISH_MOVE{"finishMove"};

    void moveMail(); // Its heart flies off, and then the dialog closes the gap.

private:
    void assignView() override;
    void unassignView() override;
};

struct MovingMail {};

class MovingMailDialog : public DialogFor<MovingMail, MailDialog> {
public:
    void updatePageAnimation(int page);
    void moveMail(size_t row);

private:
    std::shared_ptr<MailItemBase> createRow() override;
    void assignView() override;
    std::shared_ptr<MailItemBase> addMailItem();
    void closeGap(int row);
    void enableScroll();
    void setScrollable(bool isScrollable);
};
