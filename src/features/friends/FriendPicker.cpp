/*
 * Joins three parts: the choice knows who is listed and chosen, the pager knows the page, and the
 * rows show its friends. When the list changes, showFriends() gives the pager its count and page;
 * the pager's CHANGE event leads to turnTo(), which fills the rows and ends in showChoice(). A
 * touch on a card changes the choice, or on VK sends to that friend at once.
 */
#include "features/friends/FriendPicker.h"

#include "core/AppConfig.h"
#include "core/Device.h"
#include "framework/widgets/Pager.h"
#include "framework/widgets/SearchText.h"
#include "hud/FourDots.h"
#include "hud/Online.h"
#include "platform/display/Image.h"
#include "player/PlayerController.h"
#include "social/FriendsController.h"

class FriendSearch : public SearchText {
public:
    // Has to be set before the first search, as it is called without a check.
    std::function<void(const std::string& name)> onSearch;

private:
    void handleSearch(const std::string& name) override { onSearch(name); }
};

void FriendPicker::assignView() {
    _isSendAll = AppConfig::socialNetwork() != SocialNetwork::VK;
    // Comes first, with the refresh, because the buttons and pages below read the choice. Each new
    // view begins with a new choice and no search.
    _choice.emplace(*systemManager(), purpose().type);
    _choice->refresh(firstFriendID());

    // Pointers to the buttons of an earlier view must not stay for showChoice() to use.
    _sendButtons.clear();
    attachSendButton("BtnSend", [this] { send(purpose().type, chosen()); });
    _checkAll = &attach<ZButton>("CheckChoose").click([this] {
        // When only some are chosen, the first touch chooses the rest and the next one clears all.
        _choice->chooseAll(!_choice->isAllChosen());
        showChoice();
    });
    _checkAll->expandTouchRegion(1.1f, 1.2f); // its words can be touched, too
    part("CheckChoose").setVisible(_isSendAll);
    translate("tfSearchInput", "enter_friend_name");
    _search = &attach<FriendSearch>("tfSearchInput");
    _search->onSearch = [this](const std::string& name) {
        _choice->search(name);
        showFriends(1);
    };
    setUpPages();
    showFriends(1);
    // The word searched for outlives the refresh, so the list stays narrowed, and the player stays
    // on the same page.
    keep(getController<SmartViralQueueController>()->on(SmartViralQueueController::USER_LOCK_CHANGED, [this] {
        _choice->refresh(firstFriendID());
        showFriends(_pager->container().page());
    }));
}

void FriendPicker::setUpPages() {
    constexpr float GAP = 30;
    auto& box = container("ContainerFriends");
    const Rect room = box.ownBounds();
    // One container serves as every page: the factory below returns it for any number, and turning
    // a page gives its cards other friends. The clear quad gives it the size of the whole room,
    // even where no card stands.
    auto page = std::make_shared<Container>();
    auto swiped = std::make_shared<Quad>(room.width, room.height);
    swiped->setAlpha(0);
    page->add(swiped);

    auto pager = componentManager()->createComponent<Pager>();
    pager->containerName = "ContainerFriends";
    pager->prevButtonName = "BtnListPanelLeft";
    pager->nextButtonName = "BtnListPanelRight";
    pager->allowHSwipe = true;
    pager->setViewObject(viewObject());
    attach(pager);
    _pager = pager.get();
    _pager->container().setPageFactory([page](int, Rect) { return page; });
    keep(setFourDots(*_pager, container("PanelPages")));
    keep(_pager->container().on(PagerContainer::CHANGE, [this] { turnTo(_pager->container().page()); }));

    // In a room 630 wide a card is 630 / 3 - 30 = 180 wide and the step is (630 - 180) / 2 = 225.
    // The cards begin at 0, 225 and 450, and the last ends at the right edge.
    const float width = room.width / FriendChoice::FRIENDS_ON_PAGE - GAP;
    _rows.itemDeltaX = static_cast<int>((room.width - width) / (FriendChoice::FRIENDS_ON_PAGE - 1));
    // Set before the first showFriends(), so that the first cards get their width and click as
    // well.
    _rows.onCreate = [this, page, room, width](FriendItem& item) {
        item.initialize(assetManager(), page);
        if (!item.viewObject())
            return;
        // The width goes first: it changes the scale, and the row is centred by the height that
        // results.
        item.setWidth(width);
        _rows.itemStartY = static_cast<int>((room.height - item.viewObject()->height()) / 2);
        item.onClick = [this](const std::string& id) { press(id); };
        if (!_isSendAll)
            item.hideCheckBox();
    };
}

// The next page begins one friend later: the others move aside, and one comes in.
void FriendPicker::turnTo(int page) {
    // From page 2 to 3 the step is 1, and back it is -1. showFriends() has already stored the
    // page, so its step is 0 and the cards appear without moving.
    const int step = page - std::exchange(_page, page);
    // A turn can begin while the last one still moves. The cards take their present position as
    // their goal, so old tweens must end before new ones begin.
    for (const auto& item : _rows.getAllItems())
        item->rest();
    _rows.setDataProvider(_choice->page(page));
    showChoice();
    const auto& items = _rows.getAllItems();
    // Neighbouring pages share two friends, which is what makes the motion look right. After a
    // longer jump, or with fewer than three cards, the new friends just appear.
    if (std::abs(step) != 1 || items.size() < FriendChoice::FRIENDS_ON_PAGE)
        return;
    // Going forward, the last card is the newcomer and the others start one column to the right;
    // going back, the first is new and they start one to the left.
    for (const auto& item : items)
        if (item == (step > 0 ? items.back() : items.front()))
            item->comeIn();
        else
            item->comeFrom(static_cast<float>(step * _rows.itemDeltaX));
}

ZButton& FriendPicker::attachSendButton(std::string_view path, std::function<void()> click) {
    // The online check is added here, so callers pass only the action itself.
    ZButton& button = attach<ZButton>(path).click([click = std::move(click)] { whenOnline(click); });
    button.setEnabled(!chosen().empty());
    part(path).setVisible(_isSendAll);
    _sendButtons.push_back(&button);
    return button;
}

void FriendPicker::updateTexts() {
    translate("tfTitle", purpose().title);
    // Having no one to choose covers more than an empty list: friends who are all locked give this
    // text, too.
    translate("txt", _choice->canChoose() ? purpose().description : "no_friends_text");
    translate("BtnSend.txt", "send_btn");
    translate("CheckChoose.tfCheckBox", "send_all_chbox");
}

void FriendPicker::unassignView() {
    _rows.clear();
    // Tells hideStart() that there is no text field left to remove.
    _search = nullptr;
}

void FriendPicker::hideStart() {
    if (_search) // else it never was seen
        _search->removeTextField();
}

void FriendPicker::showFriends(int page) {
    _page = page; // nothing moves
    // The count is set first, as the page asked for belongs to the new list.
    _pager->container().setPagesCount(_choice->pagesCount());
    _pager->container().changePage(page, true);
}

void FriendPicker::showChoice() {
    for (const auto& item : _rows.getAllItems())
        item->showState(_choice->isLocked(*item->dataProvider()), _choice->isChosen(*item->dataProvider()));
    part("CheckChoose.CheckBox.IconCheck").setVisible(_choice->isAllChosen());
    _checkAll->setEnabled(_choice->canChoose());
    // This also wakes the buttons that send() put to rest, provided somebody is chosen.
    for (ZButton* button : _sendButtons)
        button->setEnabled(!chosen().empty());
}

void FriendPicker::press(const std::string& friendID) {
    if (_isSendAll) {
        _choice->choose(friendID, !_choice->isChosen(friendID));
        showChoice();
        return;
    }
    const PlayerModel* user = getController<PlayerController>()->getFriendModelBySocialID(friendID);
    // A friend who isn't in the game, or can't be found, is sent an invitation whatever the dialog
    // is for.
    const RequestType type = user && user->isInGame ? purpose().type : RequestType::INVITE;
    // The id is copied, since the reference may not last until the action runs.
    whenOnline([this, type, friendID] { send(type, {friendID}); });
}

void FriendPicker::send(RequestType type, const FriendChoice::Friends& friendIDs) {
    for (ZButton* button : _sendButtons)
        button->setEnabled(false); // until the friends have it, or won't
    // The result is ignored: sent or not, the cards and buttons are set again from the choice and
    // the locks as they are then.
    getController<FriendsController>()->send(type, friendIDs, forView([this](bool) { showChoice(); }));
}
