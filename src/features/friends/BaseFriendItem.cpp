/*
 * Turns a social id into a card with a face, a name and a button, and hands the id back through
 * the callback when the card is touched. Its parts are made in assignView, so refreshData and
 * showState do nothing while there is no view.
 */
#include "features/friends/BaseFriendItem.h"

#include "framework/widgets/ZButton.h"
#include "hud/friends/FriendFace.h"
#include "platform/display/Filter.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"

BaseFriendItem::BaseFriendItem(bool hasCheckBox, std::function<void(const std::string&)> onClick)
    : _hasCheckBox(hasCheckBox),
      _onClick(std::move(onClick)) {
    setViewClassName("CommonElements.ItemFriendInvite");
    viewOptions.isScale = false;
}

void BaseFriendItem::assignView() {
    auto pale = Filter::colors();
    pale->adjustContrast(-0.75f).adjustBrightness(0.2f);
    auto face = componentManager()->createComponent<FriendFace>();
    auto card = componentManager()->createComponent<ZButton>();
    // Both parts take the item's own view object rather than a child of it, which is what makes
    // the whole card the button.
    for (const std::shared_ptr<Component>& part : {std::shared_ptr<Component>(face), {card}}) {
        part->setViewObject(viewObject());
        attach(part);
    }
    _face = face.get();
    _card = card.get();
    _card->setStateFilter(ZButton::STATE_DISABLED, pale).click([this] { _onClick(*dataProvider()); });
    part("CheckBox").setVisible(_hasCheckBox);
}

void BaseFriendItem::refreshData() {
    if (!viewObject())
        return;
    // Without an id, or with one that finds no friend, this is null: the name is emptied, so a
    // reused card doesn't keep the last friend's name.
    const PlayerModel* user =
        dataProvider() ? getController<PlayerController>()->getFriendModelBySocialID(*dataProvider())
                       : nullptr;
    _face->show(user);
    text("tfName").setText(user ? user->firstName() : "");
}

void BaseFriendItem::showState(bool isLocked, bool isChosen) {
    if (!viewObject())
        return;
    _card->setEnabled(!isLocked);
    part("CheckBox.IconCheck").setVisible(isChosen);
}
