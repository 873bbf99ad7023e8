/*
 * Shows the model's current pack through a CoinPackOffer and rotates friends through three places
 * below it. The model's events drive the rest: a changed payment state closes the dialog, new data
 * redraws the pack and each time update rewrites the timer. A repeating call asks the model for
 * the next friends and ends with the view.
 */
#include "features/shop/FirstPaidDialog.h"

#include "features/shop/CoinPackOffer.h"
#include "features/shop/OfferButton.h"
#include "framework/widgets/ImageLoader.h"
#include "hud/LifePanel.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "shop/FirstPaidModel.h"

void FirstPaidDialog::assignView() {
    constexpr double NEXT_FRIEND_SECONDS = 3;
    FirstPaidModel& offer = *getModel<FirstPaidModel>();
    _offer = makeComponent<CoinPackOffer>();
    // The component shares the dialog's own view, so its button and pictures are looked up from
    // the root of this drawing.
    attach(_offer).setViewObject(viewObject());
    _offer->button().click([&offer] { offer.purchaseItem(); });
    for (size_t place = 0; place < _pictures.size(); ++place)
        _pictures[place] =
            &attach<ImageLoader>("BuyedFriendsPanel.Friend" + std::to_string(place + 1) + ".ContainerAvatar");
    keep(offer.on(FirstPaidModel::PAYED_STATE_CHANGED, [this] { hide(); }));
    keep(offer.on(FirstPaidModel::UPDATE_FIRST_PAID_DATA, [this] { showOffer(); }));
    keep(offer.on(FirstPaidModel::UPDATE_ACTION_TIME,
                  [this](int left) { text("tfTimer").setText(LifePanel::convertToHHMMSS(left)); }));
    // Filled here too, so that the timer does not stay blank until the first time event.
    text("tfTimer").setText(offer.firstPaidTime() > 0 ? LifePanel::convertToHHMMSS(offer.firstPaidTime())
                                                      : "");
    part("TimerPill").setVisible(offer.firstPaidTime() > 0);
    showFriends(offer.getFriends());
    _nextFriend =
        clock().repeat(NEXT_FRIEND_SECONDS, forView([this, &offer] { showFriends(offer.nextFriends()); }));
}

void FirstPaidDialog::unassignView() {
    // The repeating call is known only by this id, so it is cancelled here before the view goes.
    clock().cancel(_nextFriend);
}

void FirstPaidDialog::updateTexts() {
    translate("tfTitle", "first_paid_title");
    translate("txt", "first_paid_text");
    translate("BuyedFriendsPanel.tfTitle", "friends_already_buy");
    showOffer();
}

void FirstPaidDialog::showOffer() {
    // Without a pack the last one shown stays as it is.
    if (const auto pack = getModel<FirstPaidModel>()->paidItem())
        _offer->setPack(*pack);
}

void FirstPaidDialog::showFriends(const std::vector<PlayerModel*>& friends) {
    part("BuyedFriendsPanel").setVisible(!friends.empty());
    // With two friends, Friend1 and Friend2 are filled and Friend3 is hidden; the skip keeps the
    // index inside the list. FRIEND_ITEM_COUNT must not exceed the size of _pictures.
    for (size_t place = 0; place < FirstPaidModel::FRIEND_ITEM_COUNT; ++place) {
        const std::string name = "BuyedFriendsPanel.Friend" + std::to_string(place + 1);
        part(name).setVisible(place < friends.size());
        if (place >= friends.size())
            continue;
        text(name + ".tfName").setText(friends[place]->firstName());
        _pictures[place]->setUrl(friends[place]->photoBigURL());
    }
}

// Without friends the sheet alone stands in the middle.
void FirstPaidDialog::centerDialog() {
    constexpr float PANEL_HEIGHT = 250;
    // The base class centres first, since the shift is added to its result. Half the panel's
    // height is scaled with the view: at a scale of 0.8 the sheet moves by 100.
    DialogFor::centerDialog();
    if (!part("BuyedFriendsPanel").visible())
        viewObject()->setY(viewObject()->y() + PANEL_HEIGHT / 2 * viewObject()->scaleY());
}
