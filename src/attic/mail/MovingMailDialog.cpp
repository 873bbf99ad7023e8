#include "attic/mail/MovingMailDialog.h"

#include "attic/mail/MailTweens.h"
#include "framework/widgets/Pager.h"
#include "social/MailModel.h"

// ---- A row

void MovingMailItem::assignView() {
    MailItem::assignView();
    keep(mailModel().on(FINISH_MOVE, [this] { refreshData(); }));
}

void MovingMailItem::unassignView() {
    MailItem::unassignView();
    // These tweens run on the system's clock, which does not stop with the view.
    for (const char* heart : {"BtnHeartMail", "BtnHeartAsk"})
        DialogTweenHelper::removeTweens(part(heart));
}

void MovingMailItem::moveMail() {
    mailModel().dispatch(START_MOVE);
    DisplayObject& heart = part("BtnHeartMail");
    // The heart's matrix is copied now, before the tweens move and scale it.
    auto leave = [this, &heart, place = heart.matrix()] {
        heart.setMatrix(place); // the row will show another letter
        heart.setAlpha(1);
        mailModel().dispatch(MOVE_MAIL, itemIndex);
    };
    DialogTweenHelper::animateAcceptMailHeart(heart.shared_from_this(), nullptr, nullptr, viewObject(),
                                              forView(leave));
}

// ---- The letter box

std::shared_ptr<MailItemBase> MovingMailDialog::createRow() {
    return componentManager()->createComponent<MovingMailItem>();
}

void MovingMailDialog::assignView() {
    MailDialog::assignView();
    keep(mail().on(MailModel::UPDATE_MAIL_DATA,
                   [this] { setScrollable(true); })); // whatever moved has stopped
    keep(mail().on(MovingMailItem::START_MOVE, [this] { setScrollable(false); }));
    keep(mail().on(MovingMailItem::MOVE_MAIL, [this](int row) {
        closeGap(row);
        placeParts();
    }));
}

// Scrolling stays locked until the last letter has popped in.
void MovingMailDialog::updatePageAnimation(int page) {
    setScrollable(false);
    showPage(page);
    std::vector<DialogTweenHelper::Target> views;
    for (const auto& row : shownRows())
        views.push_back(row->viewObject());
    DialogTweenHelper::showMails(views, 0, forView([this] { enableScroll(); }));
}

void MovingMailDialog::moveMail(size_t row) {
    // The cast holds because createRow makes no other kind of row. A row out of range throws.
    static_cast<MovingMailItem&>(*shownRows().at(row)).moveMail();
}

// A row for the letter that comes up from the next page. It stands in until the page is filled anew.
std::shared_ptr<MailItemBase> MovingMailDialog::addMailItem() {
    const auto letters = lettersByRow();
    // This is the last place of the current page: were ROWS 4, page 2 would give 7. Page 0 counts
    // as page 1.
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
void MovingMailDialog::closeGap(int row) {
    const auto newcomer = addMailItem();
    // Both animations get a copy of this callback, so the count is shared between the copies. With
    // a newcomer it starts at 2, and the animation that ends last fills the page.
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
    // The row that left moves too, already faded. If row 1 of four leaves, rows 1, 2 and 3 go up.
    for (const auto& other : shownRows())
        if (other->itemIndex >= row)
            below.push_back(other->viewObject());
    // With nothing to move, no animation would count down, so it is done here.
    if (below.empty())
        fillPage();
    else
        DialogTweenHelper::animateMoveMails(below, rowHeight(), fillPage);
}

void MovingMailDialog::enableScroll() {
    setScrollable(true);
    part("NoMail").setVisible(_letters.empty());
    mail().dispatch(MovingMailItem::FINISH_MOVE);
}

void MovingMailDialog::setScrollable(bool isScrollable) {
    for (const char* name : {"BtnListPanelLeft", "BtnListPanelRight", "PanelPages", "ContainerItems"})
        part(name).setTouchable(isScrollable);
}
