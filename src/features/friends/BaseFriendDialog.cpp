/*
 * Shows friends in pages, to be searched, chosen and sent something. _choice knows the friends and
 * who is chosen, _pager which page is open, and _list the cells on it. Changes to the friends or
 * the search go through showFriends(); the pager's CHANGE then refills the cells, and showChoice()
 * brings ticks and buttons into line. With _isSendAll a tap chooses and a button sends to all
 * chosen; without it, on VK, a tap sends to that friend at once. beginShowing() settles this mode
 * and drops the old choice before the view is built.
 */
#include "features/friends/BaseFriendDialog.h"

#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/widgets/Pager.h"
#include "framework/widgets/SearchText.h"
#include "hud/friends/FourDots.h"
#include "platform/display/Image.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "services/Online.h"
#include "social/FriendsController.h"
#include "social/InviteFriendsService.h"

// A search field that passes on what was typed as an event, so that the dialog can listen without
// the field knowing it.
class SearchFriendText : public SearchText {
public:
    static constexpr Event<std::string> SEARCHED_CHANGE{"searchedChange"};

private:
    void handleSearch(const std::string& name) override { dispatch(SEARCHED_CHANGE, name); }
};

void BaseFriendDialog::beginShowing() {
    _isSendAll = AppConfig::socialNetwork() != SocialNetwork::VK;
    _choice.reset();
}

// Who is chosen outlives a turned phone; what was typed goes with its field.
void BaseFriendDialog::assignView() {
    // Made only once for each showing, so a view that is built again finds the same choice.
    if (!_choice) {
        _choice.emplace(*systemManager(), purpose().type);
        _choice->refresh(firstFriendID());
    }
    _choice->endSearch();

    // These pointers lead to the buttons of the former view and must be gone before new ones are
    // added.
    _sendButtons.clear();
    attachSendButton("BtnSend", [this] { pressSend(); });
    // Works as a switch: when all are chosen already, it clears them.
    _checkAll = &attach<ZButton>("CheckChoose").click([this] {
        _choice->chooseAll(!_choice->isAllChosen());
        showChoice();
    });
    _checkAll->expandTouchRegion(1.1f, 1.2f); // its words can be touched, too
    part("CheckChoose").setVisible(_isSendAll);
    attach<ZButton>("PermissionShowFriendsViral.BtnOK").click([this] { pressPermission(); });
    part("PermissionShowFriendsViral").setVisible(false);

    translate("tfSearchInput", "enter_friend_name");
    _search = &attach<SearchFriendText>("tfSearchInput");
    keep(_search->on(SearchFriendText::SEARCHED_CHANGE, [this](const std::string& name) {
        _choice->search(name);
        showFriends(1);
    }));
    // The pager and the list have to exist before the first showFriends(), which uses both.
    setUpPages();
    showFriends(1);
    // Stays on the page that is open, unlike a search, which starts again at the first.
    const auto refresh = [this] {
        _choice->refresh(firstFriendID());
        showFriends(_pager->container().page());
    };
    PlayerController& players = *getController<PlayerController>();
    keep(getController<LockController>()->on(LockController::USER_LOCK_CHANGED, refresh));
    keep(players.on(PlayerController::PLAYER_CHANGED, refresh));
    // Friends may finish loading after the player has begun to choose, so this goes through
    // refreshKeepingChoice() and not the refresh above.
    keep(players.on(PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE, [this] {
        _choice->refreshKeepingChoice(firstFriendID());
        showFriends(_pager->container().page());
    }));
}

void BaseFriendDialog::setUpPages() {
    const Rect room = container("ContainerFriends").ownBounds();
    // One container serves as every page: the factory below returns it whatever the number, and
    // only the contents of its cells change.
    auto page = std::make_shared<Container>();
    auto swiped = std::make_shared<Quad>(room.width, room.height);
    // Unseen, but as large as the room, so that a swipe also has something to touch between the
    // cells.
    swiped->setAlpha(0);
    page->add(swiped);
    _list.emplace(room, [this, page] {
        auto cell = makeComponent<BaseFriendItem>(_isSendAll, [this](const std::string& id) { press(id); });
        cell->initialize(assetManager(), page);
        return cell;
    });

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
    // The cells get their new friends first, because showChoice() reads from each cell whom it
    // shows.
    keep(_pager->container().on(PagerContainer::CHANGE, [this] {
        _list->changeItems(_choice->page(_pager->container().page()));
        showChoice();
    }));
}

void BaseFriendDialog::attachSendButton(std::string_view path, std::function<void()> click) {
    ZButton& button = attach<ZButton>(path).click(std::move(click));
    button.setEnabled(!chosen().empty());
    part(path).setVisible(_isSendAll);
    // All buttons kept here are switched on and off together by showChoice() and beginSending().
    _sendButtons.push_back(&button);
}

void BaseFriendDialog::updateTexts() {
    text("tfTitle").setText(purpose().title);
    translate("txt", purpose().description);
    translate("BtnSend.txt", "send_btn");
    translate("CheckChoose.tfCheckBox", "send_all_chbox");
    translate("PermissionShowFriendsViral.txt", purpose().permissionText);
    translate("PermissionShowFriendsViral.BtnOK.txt", "ok_btn");
}

void BaseFriendDialog::unassignView() {
    _list.reset();
    // Tells hideStart() that there is no field to remove.
    _search = nullptr;
}

void BaseFriendDialog::hideStart() {
    if (const ShowRequest next = purpose().next)
        dialogManager()->show(next);
    if (_search) // else it never was seen
        _search->removeTextField();
}

void BaseFriendDialog::showFriends(int page) {
    // The count comes first, since a search or a refresh may have changed how many pages there
    // are.
    _pager->container().setPagesCount(_choice->pagesCount());
    _pager->container().changePage(page, true);
}

void BaseFriendDialog::showChoice() {
    for (const auto& cell : _list->cells())
        cell->showState(_choice->isLocked(*cell->dataProvider()), _choice->isChosen(*cell->dataProvider()));
    part("CheckChoose.CheckBox.IconCheck").setVisible(_choice->isAllChosen());
    _checkAll->setEnabled(_choice->canChoose());
    for (ZButton* button : _sendButtons)
        button->setEnabled(!chosen().empty());
}

// ---- Sending

std::function<void(bool)> BaseFriendDialog::beginSending() {
    // Off until the answer comes, so that a second press cannot send the same again. The returned
    // callback ignores the result: showChoice() turns them on again if anyone is still chosen.
    for (ZButton* button : _sendButtons)
        button->setEnabled(false);
    return forView([this](bool) { showChoice(); });
}

void BaseFriendDialog::pressSend() {
    // beginSending() is called only once online, so the buttons are not left disabled when nothing
    // is sent.
    whenOnline(
        [this] { getController<FriendsController>()->send(purpose().type, chosen(), beginSending()); });
}

void BaseFriendDialog::press(const std::string& friendID) {
    if (_isSendAll) {
        _choice->choose(friendID, !_choice->isChosen(friendID));
        showChoice();
        return;
    }
    // The id is copied, because this may run after the caller's string is gone.
    whenOnline([this, friendID] {
        FriendsController& friends = *getController<FriendsController>();
        // Null for a friend who is no known player. Such a friend, or one who is not in the game,
        // gets an invitation; the others get what this dialog is for.
        const PlayerModel* user = getController<PlayerController>()->getFriendModelBySocialID(friendID);
        if (user && user->isInGame)
            friends.sendSaying(purpose().messageOfATap, purpose().type, {friendID});
        else
            friends.send(RequestType::INVITE, {friendID});
    });
}

// ---- The permission to see friends

void BaseFriendDialog::pressPermission() {
    getController<InviteFriendsService>()->askForPermisssionForFriends(
        forView([this](bool isGranted) { permissionAnswered(isGranted); }));
}

void BaseFriendDialog::permissionAnswered(bool isGranted) {
    // The friends who can be seen may differ after the answer, so they are read anew and shown
    // from the first page.
    _choice->refresh(firstFriendID());
    showFriends(1);
    part("PermissionShowFriendsViral").setVisible(!isGranted);
    // The list and the question take each other's place: one is shown exactly when the other is
    // not.
    for (const char* name : {"ContainerFriends", "BtnListPanelLeft", "BtnListPanelRight", "txt"})
        part(name).setVisible(isGranted);
    // A grant alone does not bring this box back, as it has no use where a tap sends at once.
    part("CheckChoose").setVisible(isGranted && _isSendAll);
}
