/*
 * Shows faces of friends who have bought and moves on to the next ones by a timer, or offers a
 * guest a login button. The view has an upright and a wide variant; assignView finds out which is
 * there and builds the part paths from it, so the other methods depend on it having run. A login
 * event runs showLoginState again, which switches between the two states.
 */
#include "features/shop/offers/BuyedFriendsPanel.h"

#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/ZButton.h"
#include "hud/friends/AskPermissionFriendPanel.h"
#include "services/CurrentMobile.h"
#include "shop/FirstPaidModel.h"

std::shared_ptr<BuyedFriendsPanel> BuyedFriendsPanel::make(Pack pack, std::shared_ptr<Container> layer) {
    auto panel = makeComponent<BuyedFriendsPanel>();
    panel->initialize(std::move(pack), std::move(layer));
    return panel;
}

void BuyedFriendsPanel::assignView() {
    _isPortrait = hasPart("TopListAvatarFriendPanelV");
    _panel = _isPortrait ? "TopListAvatarFriendPanelV" : "TopListAvatarFriendPanelH";
    // In the wide variant the title lies one level deeper, inside TopListTitle.
    _title = _panel + (_isPortrait ? ".tfTitle" : ".TopListTitle.tfTitle");
    Mobile& mobile = ::mobile();
    attach<ZButton>(_panel + ".BtnSocialFb").click([&mobile] { mobile.socialLogIn("fb"); });
    keep(mobile.on(Mobile::MOBILE_AUTHORIZED, [this] { showLoginState(); }));
    assignList();
    assignPermission();
    showLoginState();
}

void BuyedFriendsPanel::unassignView() {
    clock().cancel(_timer);
    _faces.clear();
}

void BuyedFriendsPanel::updateTexts() {
    translate(_title, "friends_already_buy");
}

void BuyedFriendsPanel::assignList() {
    Container& holder = container(_panel + ".ContainerAvatars");
    const Rect room = holder.ownBounds();
    // The cast assigns just the layout part of the list and leaves the rest of it alone. Upright,
    // the faces stand side by side, otherwise one below the other. Steps are whole numbers: a room
    // 310 wide, divided among three faces, would give 103.
    static_cast<ItemPlaces&>(_faces) = {
        .isHorizontal = _isPortrait,
        .itemDeltaX = _isPortrait ? static_cast<int>(room.width) / FirstPaidModel::FRIEND_ITEM_COUNT : 0,
        .itemDeltaY = _isPortrait ? 0 : static_cast<int>(room.height) / FirstPaidModel::FRIEND_ITEM_COUNT};
    _faces.onItemInitialize = [this, &holder](FriendAvatarItem& face) {
        face.initialize(assetManager(), std::static_pointer_cast<Container>(holder.shared_from_this()));
    };
}

// It would cover the friends of a player who has not let the game see them. Nothing shows it yet.
void BuyedFriendsPanel::assignPermission() {
    auto& question = attach<AskPermissionFriendPanel>("PermissionShowFriendsTopList");
    question.setDescriptionText("solve_friends_4");
    keep(question.on(AskPermissionFriendPanel::ANSWERED, [this, &question](bool isGranted) {
        part(_panel).setVisible(isGranted);
        question.setVisible(!isGranted);
    }));
}

void BuyedFriendsPanel::showLoginState() {
    const bool isGuest = !mobile().isInSocialNetwork();
    part(_panel + ".BtnSocialFb").setVisible(isGuest);
    part(_title).setVisible(!isGuest);
    // Cancelled before the branch, so that a guest has no timer and a repeated login event doesn't
    // leave two running.
    clock().cancel(_timer);
    if (isGuest)
        return showFriends({});
    FirstPaidModel& offer = *getModel<FirstPaidModel>();
    showFriends(offer.getFriends());
    _timer =
        clock().repeat(NEXT_FRIEND_SECONDS, forView([this, &offer] { showFriends(offer.nextFriends()); }));
}

void BuyedFriendsPanel::showFriends(const std::vector<PlayerModel*>& friends) {
    _faces.setDataProvider({friends.begin(), friends.end()});
}

void BuyedFriendsPanel::placeParts() {
    const Point screen{static_cast<float>(resizeManager()->stageWidth()),
                       static_cast<float>(resizeManager()->stageHeight())};
    // The room left beside the panel. Upright it sits centred at the bottom, otherwise halfway
    // down the left edge: a screen 1000 wide and a panel 600 wide leave 400, so x is 200.
    const Point free = screen - guiView()->size();
    viewObject()->setPosition(_isPortrait ? Point{free.x / 2, free.y} : Point{0, free.y / 2});
}
