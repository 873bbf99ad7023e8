// The player's letters in rows, three to a page, with a large button under them. Guests have none, and can
// join a network here.
#pragma once

#include "features/mail/MailItemBase.h"
#include "framework/dialogs/Dialog.h"

class AskPermissionFriendPanel;
class Pager;

class MailDialogBase : public Dialog {
protected:
    static constexpr int ROWS = 3;

    using Rows = std::vector<std::shared_ptr<MailItemBase>>;

    MailDialogBase() { setViewClassName("PopupsPack_2.PopupMail"); }

    virtual std::shared_ptr<MailItemBase> createRow() = 0;
    virtual std::vector<UpdatedMailItemVO> lettersByRow() const = 0;
    virtual const char* buttonTextKey() const = 0;
    virtual void pressButton() = 0;

    void assignView() override;
    void unassignView() override { _rows.clear(); }
    void refreshData(); // takes the letters anew, and stays on its page if it can
    void showPage(int page);
    Rows shownRows() const;
    float rowHeight() const { return _rowHeight; }
    bool isGuest() const;
    static MailModel& mail();

    std::vector<UpdatedMailItemVO> _letters;
    Pager* _pager = nullptr;
    ZButton* _button = nullptr;

private:
    void updateTexts() override;
    void showLoginState();
    void setUpPages();
    void permissionAnswered(bool isGranted);

    Rows _rows;
    float _rowHeight = 0;
    AskPermissionFriendPanel* _permission = nullptr;
};
