/*
 * Gives each letter a row of its own and enables the invitation button while there is a friend to
 * invite. The letters already known are shown at once, and the list is then requested, so that
 * UPDATE_MAIL_DATA can fill the rows again.
 */
#include "features/mail/MailDialog.h"

#include "features/mail/MailItem.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/ZButton.h"
#include "player/PlayerController.h"
#include "social/MailModel.h"

std::shared_ptr<MailItemBase> MailDialog::createRow() {
    return componentManager()->createComponent<MailItem>();
}

std::vector<UpdatedMailItemVO> MailDialog::lettersByRow() const {
    std::vector<UpdatedMailItemVO> rows;
    for (const MailItemVO& letter : mail().mailItemVOArray())
        rows.push_back({letter.mailType, {letter}});
    return rows;
}

void MailDialog::assignView() {
    // The base must come first: it sets the button and the pager that the refreshes below use.
    MailDialogBase::assignView();
    const auto refreshButton = [this] {
        _button->setEnabled(getController<PlayerController>()->hasFriendToInvite());
    };
    keep(getController<PlayerController>()->on(PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE,
                                               refreshButton));
    refreshButton();
    refreshData();
    keep(mail().on(MailModel::UPDATE_MAIL_DATA, [this] {
        refreshData();
        // Decided only on an update, so the note does not appear while the first answer is still
        // awaited.
        part("NoMail").setVisible(_letters.empty());
    }));
    mail().getMailList();
}

void MailDialog::pressButton() {
    hide();
    dialogManager()->show(InviteFriends{});
}
