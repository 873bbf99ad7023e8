/*
 * Shows the groups of letters the mail model holds, and keeps its own entrance back until the
 * model reports a list. beginShowing() asks for the list, and _list records which came first, the
 * report or the call to come in. Once the view is assigned, showList() follows the model's updates
 * and sets the pager, the arrows and the button by what has come.
 */
#include "features/mail/UpdatedMailDialog.h"

#include "features/mail/UpdatedMailItem.h"
#include "framework/widgets/Pager.h"
#include "hud/friends/FourDots.h"

std::shared_ptr<MailItemBase> UpdatedMailDialog::createRow() {
    return componentManager()->createComponent<UpdatedMailItem>();
}

std::vector<UpdatedMailItemVO> UpdatedMailDialog::lettersByRow() const {
    return mail().groups();
}

void UpdatedMailDialog::beginShowing() {
    _list = List::AWAITED;
    keepForShowing(mail().on(MailModel::UPDATE_MAIL_DATA, [this] {
        // Whichever comes second starts the entrance: this listener if the dialog is already
        // waiting, otherwise callShowStart(). Later updates find THERE and start nothing.
        if (std::exchange(_list, List::THERE) == List::AWAITED_TO_COME_IN)
            MailDialogBase::callShowStart();
    }));
    mail().getMailList();
}

void UpdatedMailDialog::callShowStart() {
    if (_list == List::THERE)
        MailDialogBase::callShowStart();
    else
        _list = List::AWAITED_TO_COME_IN;
}

void UpdatedMailDialog::assignView() {
    MailDialogBase::assignView();
    // From the second page on, the exact middle gets dot 2, as page 3 of 6 does.
    _pager->dotsCounterFunction = [](int page, int pages) {
        return page > 1 && page * 2 == pages ? 2 : dotOfPage(page, pages);
    };
    _letters.clear();
    showList();
    keep(mail().on(MailModel::UPDATE_MAIL_DATA, [this] { showList(); }));
}

// Other letters are read from the first page on. The same ones leave the player where they are.
void UpdatedMailDialog::showList() {
    const auto ids = [this] {
        std::vector<int64_t> all;
        for (const UpdatedMailItemVO& group : _letters)
            std::ranges::copy(group.mailIDArray(), std::back_inserter(all));
        return all;
    };
    const std::vector<int64_t> before = ids();
    refreshData();
    // The ids are compared in order, so the same letters in another order also lead back to page
    // 1.
    if (ids() != before)
        _pager->container().setPage(1);
    for (const char* arrow : {"BtnListPanelLeft", "BtnListPanelRight"})
        part(arrow).setVisible(_pager->container().pagesCount() > 1);
    _button->setEnabled(!_letters.empty());
    part("NoMail").setVisible(_letters.empty() && !isGuest());
}

void UpdatedMailDialog::pressButton() {
    _button->setEnabled(false);
    mail().acceptAll(forView([this] { _button->setEnabled(!_letters.empty()); }));
}
