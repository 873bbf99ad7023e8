/*
 * Shows one location's chest and passes a touch or a menu request on to the model. Apart from its
 * location it stores no state of the chest: show() reads the model anew, so it may run at any
 * time. The model's events lead to show(), or to showTime() alone while seconds are still running.
 * A touch goes through touched(), which checks the connection first, and a menu request goes
 * straight to open().
 */
#include "map/TreasureChest.h"

#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/DialogManager.h"
#include "platform/text/Text.h"
#include "services/MobileController.h"

TreasureChest::TreasureChest(int location) : _location(location) {
    setViewClassName("CommonElements.ChestLocation");
    viewOptions.isScale = false;
}

void TreasureChest::assignView() {
    auto* chests = getModel<TreasureChestModel>();
    for (const char* never : {"ChestOpen2", "ChestOpen3"})
        part(never).setVisible(false);
    keep(chests->on(TreasureChestModel::EVENT_CHESTS_UPDATE, [this] { show(); }));
    // The event comes for whichever chest is counting, so the location is compared. At 0 the
    // pictures must change from open to closed as well, which showTime() alone would not do.
    keep(chests->on(TreasureChestModel::UPDATE_TIME, [this](const ChestVO& chest) {
        if (chest.location == _location)
            chest.timeout > 0 ? showTime(chest.timeout) : show();
    }));
    keep(chests->on(ITreasureChestModel::OPEN_CHEST_FROM_TOP_MENU, [this](int location) {
        if (location == _location)
            open();
    }));
    keep(viewObject()->on(DisplayObject::TOUCH, [this](const Touch& touch) {
        if (touch.phase == TouchPhase::ENDED)
            touched();
    }));
    show();
}

void TreasureChest::show() {
    const auto* chests = getModel<TreasureChestModel>();
    const bool isOpen = chests->isChestOpen(_location);
    for (const char* name : {"GlowChestOpen", "ChestOpen1"})
        part(name).setVisible(isOpen);
    for (const char* name : {"GlowChestClose", "ChestClose"})
        part(name).setVisible(!isOpen);
    part("ChestExclamationMark").setVisible(chests->isChestReadyToBeOpened(_location));
    // Null means that it was not opened yet. That hides the timer, as does a timeout of -1, which
    // stands for no next opening.
    const ChestVO* chest = chests->getOpenData(_location);
    showTime(chest ? chest->timeout : 0);
}

void TreasureChest::showTime(int seconds) {
    part("ChestTimer").setVisible(seconds > 0);
    text("ChestTimer.tfCount").setText(ChestVO::convertToHHMMSS(std::max(0, seconds)));
}

Point TreasureChest::mouth() const {
    return viewObject()->toGlobal(viewObject()->ownBounds().center());
}

void TreasureChest::touched() {
    const SocialManager& social = getController<MobileController>()->mobile().socialManager();
    if (getModel<TreasureChestModel>()->isChestOpen(_location))
        return;
    // Somebody who plays without a social network gets past this check and may open the chest.
    if (!social.isNoSocialNetwork() && social.isSocOffline())
        dialogManager()->showConnectionErrorDialogServer();
    else
        open();
}

void TreasureChest::open() {
    auto* chests = getModel<TreasureChestModel>();
    if (!chests->isChestReadyToBeOpened(_location))
        return;
    // The pictures change when the answer comes, not at the touch. After a failed answer the model
    // does not call back, and the chest stays as it was.
    chests->open(_location, forView([this](const Json& drop) {
                     audioManager()->playSound(AudioName::CHEST_OPEN);
                     show();
                     if (onOpened)
                         onOpened(drop);
                 }));
}
