// The player's letters in rows, three to a page, with a large button under them. Guests have none, and can
// join a network here.
#pragma once

#include "features/mail/MailItem.h"
#include "framework/dialogs/Dialog.h"

class Pager;

class MailDialogBase : public Dialog {
protected:
    MailDialogBase() { setViewClassName("PopupsPack_2.PopupMail"); }

    virtual size_t mailsInRow() const = 0; // letters of one kind may share one
    virtual const char* buttonTextKey() const = 0;
    virtual bool isButtonEnabled() const = 0;
    virtual void pressButton() = 0;
    void updateButton();

    static MailModel& mail();

private:
    void assignView() override;
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void unassignView() override { _rows.clear(); }
    void updateTexts() override;
    void setUpPages();
    void showMails();
    void showPage();
    void countDown();

    std::vector<MailGroup> _groups;
    ItemList<MailItem, MailGroup> _rows;
    Pager* _pager = nullptr;
    ZButton* _button = nullptr;
};
