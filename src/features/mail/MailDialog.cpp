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
    const auto refreshButton = [this] {
        _button->setEnabled(getController<PlayerController>()->hasFriendToInvite());
    };
    keep(getController<PlayerController>()->on(PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE,
                                               refreshButton));
    refreshButton();
    refreshData();
    keep(mail().on(MailModel::UPDATE_MAIL_DATA, [this] {
        refreshData();
        setScrollable(true); // whatever moved has stopped
        part("NoMail").setVisible(_letters.empty());
    }));
    keep(mail().on(MailModel::START_MOVE, [this] { setScrollable(false); }));
    keep(mail().on(MailModel::MOVE_MAIL, [this](int row) {
        closeGap(row);
        placeParts();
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

// A row for the letter that comes up from the next page. It stands in until the page is filled anew.
std::shared_ptr<MailItemBase> MailDialog::addMailItem() {
    const auto letters = lettersByRow();
    const size_t index = std::max(_pager->container().page(), 1) * ROWS - 1;
    const Rows rows = shownRows();
    if (index >= letters.size() || rows.empty() || !rows.back()->viewObject())
        return nullptr;
    const DisplayObject& last = *rows.back()->viewObject();
    const auto row = createRow();
    row->initialize(assetManager(), std::static_pointer_cast<Container>(last.parent()->shared_from_this()));
    attach(row);
    row->viewObject()->setPosition(last.position());
    row->setDataProvider(letters[index]);
    return row;
}

// The rows below move up, while the next letter pops in at the end of the page.
void MailDialog::closeGap(int row) {
    const auto newcomer = addMailItem();
    auto fillPage = forView([this, newcomer, moving = std::make_shared<int>(newcomer ? 2 : 1)] {
        if (--*moving > 0)
            return;
        if (newcomer)
            newcomer->dispose();
        refreshData();
        enableScroll();
    });
    if (newcomer)
        DialogTweenHelper::showMails({newcomer->viewObject()}, 0, fillPage);
    std::vector<DialogTweenHelper::Target> below;
    for (const auto& other : shownRows())
        if (other->itemIndex >= row)
            below.push_back(other->viewObject());
    if (below.empty())
        fillPage();
    else
        DialogTweenHelper::animateMoveMails(below, rowHeight(), fillPage);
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
