/*
 * Shows a friend as a card that can be touched, and moves that card when a page turns. setWidth()
 * remembers the scale that fits the column; comeIn() grows to it and rest() restores it, so the
 * width has to be set before either. Apart from refreshData, the methods here expect a view.
 */
#include "features/friends/FriendItem.h"

#include "framework/widgets/ZButton.h"
#include "hud/DialogTweenHelper.h"
#include "hud/FriendFace.h"
#include "platform/display/Filter.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"

FriendItem::FriendItem() {
    setViewClassName("CommonElements.ItemFriendInvite");
    viewOptions.isScale = false;
}

void FriendItem::assignView() {
    auto pale = Filter::colors();
    pale->adjustContrast(-0.75f).adjustBrightness(0.2f);
    auto face = componentManager()->createComponent<FriendFace>();
    auto card = componentManager()->createComponent<ZButton>();
    for (const std::shared_ptr<Component>& part : {std::shared_ptr<Component>(face), {card}}) {
        part->setViewObject(viewObject());
        attach(part);
    }
    _face = face.get();
    _card = card.get();
    // onClick is looked up at the touch, so it may be set after the view is assigned, but both it
    // and the data must be there by then.
    _card->setStateFilter(ZButton::STATE_DISABLED, pale).click([this] { onClick(*dataProvider()); });
}

void FriendItem::refreshData() {
    if (!viewObject())
        return;
    const PlayerModel* user =
        dataProvider() ? getController<PlayerController>()->getFriendModelBySocialID(*dataProvider())
                       : nullptr;
    _face->show(user);
    text("tfName").setText(user ? user->firstName() : "");
}

void FriendItem::showState(bool isLocked, bool isChosen) {
    _card->setEnabled(!isLocked);
    part("CheckBox.IconCheck").setVisible(isChosen);
}

void FriendItem::hideCheckBox() {
    part("CheckBox").setVisible(false);
}

void FriendItem::setWidth(float width) {
    // The ratio multiplies the present scale, because the width is taken as already scaled: a view
    // 200 wide at scale 0.5 that should be 150 wide gets 0.375.
    _scale = width / viewObject()->width() * viewObject()->scaleX();
    viewObject()->setScale(_scale);
}

void FriendItem::comeFrom(float distance) {
    // The present position is the goal, so the card must already stand where it should end. With x
    // at 40 and a distance of 100, it starts at 140 and returns to 40.
    const Point place = viewObject()->position();
    viewObject()->setX(place.x + distance);
    DialogTweenHelper::moveFriendItemTween(viewObject(), place);
}

// It grows from its middle.
void FriendItem::comeIn() {
    const Point place = viewObject()->position(), size{viewObject()->width(), viewObject()->height()};
    // Puts the corner where the card's middle will be: at x 40 and 100 wide, it starts from 90.
    viewObject()->setPosition(place + size * 0.5f);
    DialogTweenHelper::showFriendItemTween(viewObject(), place, _scale);
}

void FriendItem::rest() {
    DialogTweenHelper::removeTweens(*viewObject());
    // A tween stopped halfway leaves the card small or faint, so both are set back. The position
    // is left as it is.
    viewObject()->setScale(_scale);
    viewObject()->setAlpha(1);
}
