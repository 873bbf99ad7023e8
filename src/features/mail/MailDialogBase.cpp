/*
 * Builds the letter box around a fixed set of rows that is reused for every page. refreshData
 * takes the letters from the subclass and sets the number of pages; the pager's CHANGE event then
 * leads to showPage, which hands each row its letters or nothing. Assigning the view here does not
 * load letters, so a subclass calls refreshData once this assignView has run.
 */
#include "features/mail/MailDialogBase.h"

#include "framework/widgets/Pager.h"
#include "hud/friends/AskPermissionFriendPanel.h"
#include "hud/friends/FourDots.h"
#include "platform/display/Image.h"
#include "services/CurrentMobile.h"
#include "services/MobileController.h"
#include "social/MailModel.h"

MailModel& MailDialogBase::mail() {
    return *getModel<MailModel>();
}

bool MailDialogBase::isGuest() const {
    return mobile().socialManager().isNoSocialNetwork();
}

void MailDialogBase::assignView() {
    _button = &attach<ZButton>("BtnInvite").click([this] { pressButton(); });
    attach<ZButton>("ButtonEnerSocial").click([this] {
        mobile().socialLogIn("fb");
        // The dialog closes without waiting for the outcome of the login.
        hide();
    });
    // A login that succeeds while the dialog is open swaps the two buttons.
    keep(getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, [this] { showLoginState(); }));
    showLoginState();
    part("NoMail").setVisible(false);
    _permission = &attach<AskPermissionFriendPanel>("PermissionShowFriendsMail");
    keep(_permission->on(AskPermissionFriendPanel::ANSWERED,
                         [this](bool isGranted) { permissionAnswered(isGranted); }));
    setUpPages();
}

void MailDialogBase::showLoginState() {
    part("BtnInvite").setVisible(!isGuest());
    part("ButtonEnerSocial").setVisible(isGuest());
}

void MailDialogBase::updateTexts() {
    translate("tfTitle", "email_title");
    translate("NoMail.tfNoMail", "not_email");
    translate("BtnInvite.tfCount", buttonTextKey());
    translate("ButtonEnerSocial.tfEnter", "connect_btn");
}

// The same rows serve every page. What lies behind them can be swiped.
void MailDialogBase::setUpPages() {
    Container& room = container("ContainerItems");
    const Rect bounds = room.ownBounds();
    _rowHeight = bounds.height / ROWS;
    auto swiped = std::make_shared<Quad>(bounds.width, bounds.height);
    swiped->setAlpha(0);
    room.add(swiped);
    auto page = std::make_shared<Container>();
    for (int index = 0; index < ROWS; ++index) {
        // The list must be empty at this point. unassignView clears it, otherwise a second view
        // would add three more rows to the old ones.
        _rows.push_back(createRow());
        _rows.back()->itemIndex = index;
        _rows.back()->initialize(assetManager(), page);
    }

    auto pager = componentManager()->createComponent<Pager>();
    pager->containerName = "ContainerItems";
    pager->prevButtonName = "BtnListPanelLeft";
    pager->nextButtonName = "BtnListPanelRight";
    pager->allowHSwipe = true;
    pager->setViewObject(viewObject());
    _pager = &static_cast<Pager&>(attach(pager));
    // The factory ignores the number and the size it is given. Its copy of the pointer keeps the
    // page alive after this method returns.
    _pager->container().setPageFactory([page](int, Rect) { return page; });
    keep(_pager->container().on(PagerContainer::CHANGE, [this] { showPage(_pager->container().page()); }));
    keep(setFourDots(*_pager, container("PanelPages")));
}

void MailDialogBase::refreshData() {
    _letters = lettersByRow();
    // Rounds up, so that a last page that is not full still counts: 7 letters give (7 + 2) / 3 = 3
    // pages, 3 letters give 1, and none give 0.
    const int pages = (static_cast<int>(_letters.size()) + ROWS - 1) / ROWS;
    _pager->container().setPagesCount(pages);
    _pager->container().refreshPages();
}

void MailDialogBase::showPage(int page) {
    Log::info(MailModel::LOG, this, "(updatePage) pageNum", page);
    for (const auto& row : _rows) {
        // Pages count from 1 and rows from 0, so row 1 of page 2 shows letter 1 * 3 + 1 = 4. A
        // page of 0 is treated as the first, which keeps the unsigned index from wrapping.
        const size_t index = (std::max(page, 1) - 1) * ROWS + row->itemIndex;
        if (!row->viewObject())
            continue;
        row->viewObject()->setVisible(index < _letters.size());
        row->viewObject()->setPosition({0, static_cast<float>(row->itemIndex) * _rowHeight});
        // Rows past the last letter are emptied as well as hidden, because shownRows tells them
        // apart by their missing data.
        row->setDataProvider(index < _letters.size() ? std::optional(_letters[index]) : std::nullopt);
    }
}

MailDialogBase::Rows MailDialogBase::shownRows() const {
    // Works on a copy: erasing from the member would lose rows that later pages need.
    Rows rows = _rows;
    std::erase_if(rows, [](const auto& row) { return !row->dataProvider(); });
    return rows;
}

void MailDialogBase::permissionAnswered(bool isGranted) {
    _permission->setVisible(!isGranted);
    for (const char* name :
         {"ContainerItems", "NoMail", "PanelPages", "BtnListPanelLeft", "BtnListPanelRight", "BtnInvite"})
        part(name).setVisible(isGranted);
    if (isGranted)
        mail().getMailList();
}
