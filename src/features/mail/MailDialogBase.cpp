#include "features/mail/MailDialogBase.h"

#include "framework/widgets/Pager.h"
#include "hud/FourDots.h"
#include "platform/display/Image.h"
#include "services/MobileController.h"
#include "social/MailModel.h"

static constexpr int ROWS = 3, ROW_HEIGHT = 240;

MailModel& MailDialogBase::mail() {
    return *getModel<MailModel>();
}

void MailDialogBase::assignView() {
    _button = &attach<ZButton>("BtnInvite").click([this] { pressButton(); });
    attach<ZButton>("ButtonEnerSocial").click([this] {
        getController<MobileController>()->mobile().socialLogIn("fb");
        hide();
    });
    const bool isGuest = getController<MobileController>()->mobile().socialManager().isNoSocialNetwork();
    part("BtnInvite").setVisible(!isGuest);
    part("ButtonEnerSocial").setVisible(isGuest);

    setUpPages();
    showMails();
    part("NoMail").setVisible(false); // until the server has said so
    keep(mail().on(MailModel::UPDATE_MAIL_DATA, [this] { showMails(); }));
    keep(systemManager()->on(SystemManager::TIMER_EVERY_SECOND, [this] { countDown(); }));
    mail().getMailList();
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
    const Rect bounds = room.bounds();
    auto swiped = std::make_shared<Quad>(bounds.width, bounds.height);
    swiped->setAlpha(0);
    room.add(swiped);
    auto page = std::make_shared<Container>();
    static_cast<ItemPlaces&>(_rows) = {.isHorizontal = false, .itemDeltaY = ROW_HEIGHT};
    _rows.onCreate = [this, page](MailItem& row) {
        row.isSingle = mailsInRow() == 1;
        row.initialize(assetManager(), page);
    };

    auto pager = componentManager()->createComponent<Pager>();
    pager->containerName = "ContainerItems";
    pager->allowHSwipe = true;
    pager->setViewObject(viewObject());
    _pager = &static_cast<Pager&>(attach(pager));
    _pager->container().setPageFactory([page](int, Rect) { return page; });
    keep(_pager->container().on(PagerContainer::CHANGE, [this] { showPage(); }));
    keep(setFourDots(*_pager, container("PanelPages")));
}

void MailDialogBase::showMails() {
    _groups = mail().groups(mailsInRow());
    part("NoMail").setVisible(_groups.empty());
    _pager->container().setPagesCount((static_cast<int>(_groups.size()) + ROWS - 1) / ROWS);
    _pager->container().refreshPages();
    updateButton();
}

void MailDialogBase::showPage() {
    const size_t first = (std::max(_pager->container().page(), 1) - 1) * ROWS;
    const auto page = std::span(_groups).subspan(std::min(first, _groups.size()));
    _rows.setDataProvider({page.begin(), page.begin() + std::min<size_t>(page.size(), ROWS)});
}

void MailDialogBase::updateButton() {
    if (viewObject())
        _button->setEnabled(isButtonEnabled());
}

void MailDialogBase::countDown() {
    for (const auto& row : _rows.getAllItems())
        row->showTime();
    const auto& mails = mail().mailItemVOArray();
    if (std::ranges::any_of(mails, [](const MailItemVO& item) { return item.lifetime() == 0; }))
        mail().getMailList(); // the server takes it away
}
