/*
 * Joins the map of the lands with its buttons and an optional event button. beginShowing has to
 * run before assignView, which attaches the panel made there. After that, changes to the player or
 * to the map buttons lead to placeParts, which lays out the offers, the screen's other parts and
 * the event button anew.
 */
#include "features/lobby/LobbyScreen.h"

#include "features/lobby/LobbyMap.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/tutorial/HeroLevelUpTutorial.h"
#include "hud/panels/MapButtons.h"
#include "map/MobileBackloadAssetsHelper.h"
#include "map/chests/TreasureChestModel.h"
#include "player/PlayerController.h"
#include "services/BackKey.h"

std::shared_ptr<MapLocationBased> LobbyScreen::createMapComponent() {
    return makeComponent<LobbyMap>();
}

void LobbyScreen::beginShowing() {
    MapScreen::beginShowing();
    // Every showing starts with a new panel, whose arrows are enabled until setTravelEnabled says
    // otherwise.
    _buttons = makeComponent<LobbyButtonsPanel>();
    keepForShowing(getController<BackKey>()->on(BackKey::PRESSED, [] { screenManager()->show(Start{}); }));
    // A login that had to wait for the download is offered again.
    if (auto* download = getController<MobileBackloadAssetsHelper>())
        keepForShowing(download->on(MobileBackloadAssetsHelper::SHOW_DIALOG_CONNECT_TO_FB,
                                    [] { dialogManager()->stackAsFirst(FbConnect{}); }));
}

void LobbyScreen::assignView() {
    MapScreen::assignView();
    for (const char* ofAnEvent : {"TitleBg", "txt", "TimerTest", "BtnInfo", "BtnClose_NY"})
        part(ofAnEvent).setVisible(false);
    attach(_buttons).setViewObject(viewObject());
    // An offer that comes or goes changes the height of their column, and so its place.
    keep(getController<PlayerController>()->on(PlayerController::ME_UPDATED, [this] { placeParts(); }));
    keep(getModel<MapButtons>()->on(MapButtons::CHANGED, [this] { placeParts(); }));
}

void LobbyScreen::onShowComplete() {
    MapScreen::onShowComplete();
    HeroLevelUpTutorial::arrived(HeroLevelUpTutorial::MAP, *this);
    // The tutorial is taken up again only when the player comes straight from the Start screen and
    // the chest of the tutorial's land is open. Coming back from another screen does not restart
    // it.
    if (screenManager()->previousScreenType() == TypeKey::of<Start>() &&
        getModel<TreasureChestModel>()->isChestOpen(HeroLevelUpTutorial::TUTORIAL_MAP_LOCATION_ID))
        HeroLevelUpTutorial::beginAgain(*this);
}

void LobbyScreen::setEventButton(std::shared_ptr<DisplayObject> button) {
    _eventButton = std::move(button);
    // This does nothing without a view, so a button may be handed over early. A null button is
    // accepted too and leaves the place empty.
    placeParts();
}

void LobbyScreen::showEventButton(bool isShown) {
    if (_eventButton)
        _eventButton->setVisible(isShown);
}

void LobbyScreen::placeParts() {
    if (!viewObject())
        return;
    _buttons->showOffers();
    MapScreen::placeParts();
    if (!_eventButton)
        return;
    // The panel is measured in the container's coordinates, not the view's, and the button
    // therefore gets the view's scale separately. The gap is a tenth of the button's height: a
    // panel at 0 with height 80 and a button 50 high give 85.
    const Rect panel = part("TopPanelButtons").bounds(viewContainer().get());
    _eventButton->setScale(viewObject()->scaleX());
    _eventButton->setPosition({panel.x, panel.y + panel.height + _eventButton->height() / 10});
}
