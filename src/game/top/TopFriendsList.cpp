/*
 * Shows the scores of friends in a level page by page, with one more friend to invite, or a login
 * button while there is no connection. requestTop() asks a service, whose answer goes through
 * updateList() into _model; the pager's change event then has showPage() fill the rows. Logins, a
 * returning connection and newly loaded friends lead back into this path. Scores may come while
 * there is no view: the model keeps them, and assignView() draws from it. showLoginState() settles
 * last what can be seen.
 */
#include "game/top/TopFriendsList.h"

#include "core/config/Device.h"
#include "core/net/InternetChecker.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/Pager.h"
#include "hud/friends/AskPermissionFriendPanel.h"
#include "hud/friends/FourDots.h"
#include "platform/display/Image.h"
#include "player/PlayerController.h"
#include "services/CurrentMobile.h"
#include "services/Online.h"

#include <nlohmann/json.hpp>

namespace {

constexpr double INVITE_CHANGE_SECONDS = 5;

Point screenSize() {
    const ResizeManager& screen = *SystemManager::getInstance()->resizeManager();
    return {static_cast<float>(screen.stageWidth()), static_cast<float>(screen.stageHeight())};
}

}

TopFriendsList::TopFriendsList() {
    setViewClassNames("CommonElementsBox.TopListFriendV", "CommonElementsBox.TopListFriendH");
    _model.updateFriends(Json::array()); // friends to invite are there before any scores
}

void TopFriendsList::assignView() {
    // The view that was built tells the orientation. isLandscape() reads _panel, so this has to
    // come before everything that asks for it.
    _panel = hasPart("TopListAvatarPanelV") ? "TopListAvatarPanelV" : "TopListAvatarPanelH";
    part(_panel + ".BtnSocialVK").setVisible(false);
    _btnEnterSocial = &attach<ZButton>(_panel + ".BtnSocialFb").click([] {
        whenOnline([] { mobile().socialLogIn("fb"); });
    });
    setUpPermission();
    // This connects showPage() with the pager's change event and creates _inviteItem, so it must
    // precede the choice of the first page and showInvitable().
    setUpRows();
    keep(setFourDots(*_pager, container(_panel + ".PanelPages")));
    _pager->container().setPagesCount(_model.pagesCount());
    _pager->container().changePage(1, true);
    showInvitable();
    // A view built while the dialog is open starts visible; before the first fade(true) it starts
    // at 0.
    viewObject()->setAlpha(_alpha);

    followPlayerAndFriends();
    _inviteChange = clock().repeat(INVITE_CHANGE_SECONDS, [this] {
        _model.changeInviteData();
        showInvitable();
    });
}

void TopFriendsList::followPlayerAndFriends() {
    // The game knows the friends of a network once the player is authorised.
    keep(getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, [this] {
        showLoginState();
        // A level of 0 means that no scores have been asked for yet, so there is nothing to
        // repeat.
        if (_level > 0)
            requestTop(_level);
    }));
    keep(mobile().on(SocialManager::NOT_INITIALIZED, [this] { showLoginState(); }));
    keep(mobile().on(Mobile::INTERNET_AVAILABLE_CHANGE, [this] {
        showLoginState();
        // When the connection is lost only the display changes; the scores are asked for again
        // when it is back.
        if (_level > 0 && isConnected())
            requestTop(_level);
    }));
    keep(getController<PlayerController>()->on(PlayerController::FRIENDS_DATA_UPDATED_FROM_GAME_SERVER,
                                               [this] {
                                                   _model.getNextInviteData();
                                                   showInvitable();
                                               }));
    // After a login the scores may come before the friends whom they belong to.
    keep(getController<PlayerController>()->on(PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE, [this] {
        // The model skips scores of users it can't find, so the stored answer is run through it
        // again now that more friends are known.
        if (_levelTop)
            updateList(_levelTop);
    }));
}

// Its view may be built anew for a turned phone where the dialog's is not, and is then as it was.
void TopFriendsList::fade(bool isIn) {
    // Noted before the check for a view, so that one built later takes over the right state.
    _alpha = isIn ? 1 : 0;
    if (!viewObject())
        return;
    // Touch changes at once, so a list that is fading out can't be pressed during its 0.3 seconds.
    viewObject()->setTouchable(isIn);
    tween(clock(), viewObject(), 0.3).to(ALPHA, _alpha);
}

void TopFriendsList::unassignView() {
    // The repeated call uses _inviteItem, which is released below, so it has to stop first. The
    // model, the scores and the level stay for the next view.
    clock().cancel(_inviteChange);
    _rows.clear();
    _inviteItem.reset();
}

// One list of rows serves every page.
void TopFriendsList::setUpRows() {
    auto box = container(_panel + ".ContainerAvatarsTopList").shared_from_this();
    // Measured while the box still stands in its old place, in its parent's coordinates, before
    // the pager takes it over.
    const Rect room = box->bounds(box->parent());
    auto pages = std::make_shared<Container>();
    // showLoginState() finds the pages by this name.
    pages->setName("container");
    // The transparent quad gives the pages the full extent of the room, even where there are no
    // rows.
    auto swiped = std::make_shared<Quad>(room.width, room.height);
    swiped->setPosition({room.x, room.y});
    swiped->setAlpha(0);
    pages->add(swiped);
    container(_panel).add(pages);

    _pager = &attach<Pager>(_panel);
    // Pages are swiped along the direction in which the rows are laid out: sideways in portrait,
    // up and down in landscape.
    _pager->allowHSwipe = !isLandscape();
    _pager->allowVSwipe = isLandscape();
    // Whatever the page number, the same box is returned; showPage() changes what is in it.
    _pager->container().setPageFactory([box](int, Rect) { return box; });
    keep(_pager->container().on(PagerContainer::CHANGE, [this] { showPage(); }));

    const float indent = (isLandscape() ? 24 : 20) * Device::qualityCoeff();
    // The cast assigns only the layout part of _rows. With two friends in sight, a room 401 wide
    // gives a step of 200, as the division is in whole numbers.
    static_cast<ItemPlaces&>(_rows) = {.isHorizontal = !isLandscape(),
                                       .itemStartX = static_cast<int>(indent),
                                       .itemDeltaX = static_cast<int>(room.width) / TOP_FRIENDS_COUNT,
                                       .itemDeltaY = static_cast<int>(room.height) / TOP_FRIENDS_COUNT};
    _rows.onItemInitialize = [this, box](auto& row) {
        row.onInvite = [this] { dispatch(INVITE); };
        row.initialize(assetManager(), std::static_pointer_cast<Container>(box));
    };

    _inviteItem = componentManager()->createComponent<TopFriendsListItemRenderer>();
    attach(_inviteItem);
    _inviteItem->onInvite = [this] { dispatch(INVITE); };
    auto& inviteBox = container(_panel + ".ContainerAvatarsInvite");
    _inviteItem->initialize(assetManager(),
                            std::static_pointer_cast<Container>(inviteBox.shared_from_this()));
    // The invitation stands in a box of its own, but takes the place of a first row to get the
    // same indent.
    if (_inviteItem->viewObject())
        _rows.place(*_inviteItem->viewObject(), 0);
}

// The question for the player's friends stays hidden: nothing shows it yet.
void TopFriendsList::setUpPermission() {
    if (!hasPart("PermissionShowFriendsTopList"))
        return;
    auto& question = attach<AskPermissionFriendPanel>("PermissionShowFriendsTopList");
    question.setDescriptionText("solve_friends_4");
    // The rows are looked up now, because the pager takes them out of their place in the drawing.
    DisplayObject& rows = part(_panel + ".ContainerAvatarsTopList");
    keep(question.on(AskPermissionFriendPanel::ANSWERED, [this, &question, &rows](bool isGranted) {
        dispatch(UPDATE_PERMISSION_FRIEND);
        rows.setVisible(isGranted);
        question.setVisible(!isGranted);
    }));
}

void TopFriendsList::requestTop(int level, Service ask) {
    // Kept even when there is no network to ask, because a later login or connection repeats the
    // request for this level.
    _level = level;
    if (!mobile().socialManager().isNoSocialNetwork())
        ask(level, _showing.guard(
                       [this](std::shared_ptr<const Json> levelTop) { updateList(std::move(levelTop)); }));
}

void TopFriendsList::updateList(std::shared_ptr<const Json> levelTop) {
    _levelTop = std::move(levelTop);
    _model.updateFriends(*_levelTop);
    if (!viewObject())
        return;
    // The count is set before the current page is shown again, which refills the rows. If the list
    // got shorter, the model clamps the page: page 3 of now 2 shows the second.
    _pager->container().setPagesCount(_model.pagesCount());
    _pager->container().changePage(_pager->container().page(), true);
    showInvitable();
}

void TopFriendsList::showPage() {
    _rows.setDataProvider(_model.page(_pager->container().page()));
    showLoginState();
}

void TopFriendsList::showInvitable() {
    if (_inviteItem->viewObject())
        _inviteItem->viewObject()->setVisible(_model.invitableData().has_value());
    _inviteItem->setDataProvider(_model.invitableData());
    showLoginState();
}

// Whoever has no friends here is only offered a network, and nobody sees an empty list.
void TopFriendsList::showLoginState() {
    const bool isConnected = this->isConnected();
    const std::string paper = isLandscape() ? ".TopListBgH" : ".TopListBgV";
    for (const std::string& name : {paper, std::string(".container"), std::string(".ContainerAvatarsInvite")})
        part(_panel + name).setVisible(isConnected);
    part(_panel + ".PanelPages").setVisible(isConnected && _model.pagesCount() > 1);
    _btnEnterSocial->viewObject()->setVisible(!isConnected);
    changeStateEnterSocial(!mobile().socialManager().isSocOfflineAndNoInitializing());
    // While connected, the list disappears if it has neither rows nor an invitation. This reads
    // the items of _rows, so showPage() fills them before it calls here.
    viewObject()->setVisible(!isConnected || !_rows.getAllItems().empty() || _model.invitableData());
}

bool TopFriendsList::isConnected() {
    return !mobile().socialManager().isNoSocialNetwork() && InternetChecker::isInternetAvailable();
}

void TopFriendsList::changeStateEnterSocial(bool isEnabled) {
    if (viewObject())
        _btnEnterSocial->setEnabled(isEnabled);
}

// Along the left edge in landscape, and at the bottom in portrait.
void TopFriendsList::placeParts() {
    const Point size = guiView()->size(), screen = screenSize();
    // Truncating keeps the list on whole pixels: a list 401 high on a screen of 1000 stands at
    // 299, not 299.5.
    viewObject()->setPosition(isLandscape() ? Point{0, std::trunc((screen.y - size.y) / 2)}
                                            : Point{std::trunc((screen.x - size.x) / 2), screen.y - size.y});
}

void TopFriendsList::centerBeside(GUIView& dialog) const {
    const Point size = dialog.size(), screen = screenSize();
    // Without a view nothing is taken, and the dialog gets the middle of the whole screen.
    // Otherwise only the list's width counts in landscape and only its height in portrait.
    Point taken = guiView() ? guiView()->size() : Point{};
    (isLandscape() ? taken.y : taken.x) = 0;
    // With a screen 1000 wide, a list of 200 and a dialog of 400, x becomes 400, which leaves 200
    // free on either side between the list and the right edge.
    dialog.setX(std::trunc((screen.x + taken.x - size.x) / 2));
    dialog.setY(std::trunc((screen.y - taken.y - size.y) / 2));
}
