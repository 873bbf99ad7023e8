#include "features/mail/MailDialog.h"

#include "features/mail/MailItem.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/Pager.h"
#include "hud/motion/DialogTweenHelper.h"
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
    MailDialogBase::assignView();
    _button->setEnabled(!getController<PlayerController>()->sortedFriendsPlayerModelVecNotInApp().empty());
    refreshData();
    keep(mail().on(MailModel::UPDATE_MAIL_DATA, [this] {
        refreshData();
        setScrollable(true); // whatever moved has stopped
        part("NoMail").setVisible(_letters.empty());
    }));
    keep(mail().on(MailModel::START_MOVE, [this] { setScrollable(false); }));
    keep(mail().on(MailModel::MOVE_MAIL, [this](int row) {
        closeGap(row);
        centerDialog();
    }));
    mail().getMailList();
}

void MailDialog::pressButton() {
    hide();
    dialogManager()->show(InviteFriends{});
}

// ---- Rows that move

void MailDialog::updatePageAnimation(int page) {
    setScrollable(false);
    showPage(page);
    std::vector<DialogTweenHelper::Target> views;
    for (const auto& row : shownRows())
        views.push_back(row->viewObject());
    DialogTweenHelper::showMails(views, 0, forView([this] { enableScroll(); }));
}

void MailDialog::moveMail(size_t row) {
    static_cast<MailItem&>(*shownRows().at(row)).moveMail();
}

// The rows below move up, and then the next letter pops in at the end of the page.
void MailDialog::closeGap(int row) {
    auto fillPage = forView([this] {
        refreshData();
        enableScroll();
        if (const Rows rows = shownRows(); rows.size() == ROWS)
            DialogTweenHelper::showMails({rows.back()->viewObject()}, 0);
    });
    std::vector<DialogTweenHelper::Target> below;
    for (const auto& other : shownRows())
        if (other->itemIndex >= row)
            below.push_back(other->viewObject());
    if (below.empty())
        fillPage();
    else
        DialogTweenHelper::animateMoveMails(below, ROW_HEIGHT, fillPage);
}

void MailDialog::enableScroll() {
    setScrollable(true);
    part("NoMail").setVisible(_letters.empty());
    mail().dispatch(MailModel::FINISH_MOVE);
}

void MailDialog::setScrollable(bool isScrollable) {
    for (const char* name : {"BtnListPanelLeft", "BtnListPanelRight", "PanelPages", "ContainerItems"})
        part(name).setTouchable(isScrollable);
}
