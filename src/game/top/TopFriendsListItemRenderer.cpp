/*
 * Fills one row from its data and from the player model found by the user's id. refreshData()
 * draws the whole row and ends with showLocks(), which a change of locks also calls alone, to
 * update just the two buttons.
 */
#include "game/top/TopFriendsListItemRenderer.h"

#include "framework/widgets/ImageLoader.h"
#include "framework/widgets/ZButton.h"
#include "player/PlayerController.h"
#include "services/Online.h"
#include "social/RequestsService.h"
#include "social/SmartViralQueueController.h"

void TopFriendsListItemRenderer::assignView() {
    _picture = &attach<ImageLoader>("AvatarFriend.ContainerAvatar");
    // onInvite is looked up at the click, so the owner has to set it before the row can be
    // pressed.
    _inviteButton = &attach<ZButton>("BtAdd").click([this] { onInvite(); });
    _giftButton = &attach<ZButton>("IconGiftHeart").click([this] { sendGift(); });
    keep(getController<LockController>()->on(LockController::USER_LOCK_CHANGED, [this] { showLocks(); }));
}

void TopFriendsListItemRenderer::refreshData() {
    if (!dataProvider() || !viewObject())
        return;
    // The first of those in sight wears gold, whatever page it is; the crown is for the best of all.
    constexpr const char* FRAMES[] = {"GoldFrame", "SilverFrame", "BronzeFrame", "WoodenFrame"};
    for (int frame = 0; frame < 4; ++frame)
        part(std::string("AvatarFriend.") + FRAMES[frame])
            .setVisible(frame == (itemIndex < 0 ? 3 : std::min(itemIndex, 3)));
    part("IconCrown").setVisible(dataProvider()->isGolden);

    const TopFriendListItemData& row = *dataProvider();
    const PlayerModel nobody;
    // Neither an entry without an id nor a user who can't be found leaves a null pointer: both
    // fall back to the empty model, so the lines below need no checks.
    const PlayerModel* user = row.userID.empty() && !row.isMe
                                  ? &nobody
                                  : getController<PlayerController>()->getUserByID(row.userID);
    if (!user) // friends have changed since
        user = &nobody;
    // The player's own row gets no button, a friend in the game the gift, and anyone else the
    // invitation, with its text in place of the score.
    const bool isToInvite = !row.isMe && !user->isInGame;
    _inviteButton->viewObject()->setVisible(isToInvite);
    _giftButton->viewObject()->setVisible(!row.isMe && user->isInGame);
    text("AvatarFriend.tfName").setText(user->firstName());
    text("TxtBgBlue.txt")
        .setText(isToInvite ? languageManager()->get("invite_btn") : std::to_string(row.score));
    _picture->setUrl(user->photoBigURL());
    if (hasPart("AvatarFriend.VipAvatar"))
        part("AvatarFriend.VipAvatar").setVisible(user->isVIP());
    showLocks();
}

// Whoever was asked just now is left in peace.
void TopFriendsListItemRenderer::showLocks() {
    if (!dataProvider())
        return;
    const auto& locks = *getController<LockController>();
    const std::string& id = dataProvider()->userID;
    _inviteButton->setEnabled(!locks.checkRequestLocked(id, RequestType::INVITE));
    // A life that is still being sent blocks the button as well as a lock does.
    _giftButton->setEnabled(!locks.checkRequestLocked(id, RequestType::LIFE) &&
                            !getController<RequestsService>()->isHeartOnItsWay(id));
}

// Whether or not the life is sent, the button stays disabled until the row is drawn again.
void TopFriendsListItemRenderer::sendGift() {
    whenOnline([this] {
        _giftButton->setEnabled(false);
        const PlayerModel* user = getController<PlayerController>()->getUserByID(dataProvider()->userID);
        if (!user)
            return;
        // The answer may come when the row already shows someone else, so the callback keeps the
        // id and not the row.
        getController<RequestsService>()->sendHeart(*user, [id = user->socialID()](bool isSent) {
            auto& queue = *getController<SmartViralQueueController>();
            if (isSent)
                queue.setUserActivityDone(id, RequestType::LIFE);
            else
                queue.skipUserFromQueues(id);
        });
    });
}
