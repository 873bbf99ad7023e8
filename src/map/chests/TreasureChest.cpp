/*
 * Shows one location's chest by switching the parts of its drawing between closed and open. Events
 * of the model and of the connection make it read its record again, and both open() methods and
 * close() end in show() and showTimer(). It holds no time itself.
 */
#include "map/chests/TreasureChest.h"

#include "core/net/InternetChecker.h"
#include "platform/text/Text.h"
#include "services/CurrentMobile.h"

TreasureChest::TreasureChest(int location, OnOpenComplete onOpenComplete)
    : _location(location),
      _onOpenComplete(std::move(onOpenComplete)) {
    setViewClassName("CommonElements.ChestLocation");
    viewOptions.isScale = false;
}

void TreasureChest::assignView() {
    for (const char* never : {"ChestOpen2", "ChestOpen3"})
        part(never).setVisible(false);
    part("ChestExclamationMark").setScale(0.5f);
    close();
    const auto showTime = [this] {
        if (const ChestVO* record = getModel<TreasureChestModel>()->getOpenData(_location))
            open(*record);
    };
    keep(getModel<TreasureChestModel>()->on(TreasureChestModel::UPDATE_TIME, showTime));
    keep(mobile().on(Mobile::INTERNET_AVAILABLE_CHANGE, showTime));
}

// A timeout of 0 shows the chest closed with its mark, -1 shows it open without a timer, and 90
// shows it open with 00:01:30. The mark comes last because show() hides it.
void TreasureChest::open(const ChestVO& record) {
    const bool isReadyAgain = record.timeout() == 0;
    show(!isReadyAgain);
    showTimer(record.timeout());
    if (isReadyAgain)
        showExclamationMark();
}

void TreasureChest::open(const ChestVO& record, const Json& drop) {
    open(record);
    _onOpenComplete(drop);
}

void TreasureChest::close() {
    show(false);
    showTimer(0);
}

void TreasureChest::show(bool isOpened) {
    _isOpened = isOpened;
    for (const char* name : {"GlowChestOpen", "ChestOpen1"})
        part(name).setVisible(isOpened);
    for (const char* name : {"GlowChestClose", "ChestClose"})
        part(name).setVisible(!isOpened);
    part("ChestExclamationMark").setVisible(false);
}

// Without a connection the countdown is hidden, because only the server can close the chest again.
void TreasureChest::showTimer(int seconds) {
    part("ChestTimer").setVisible(seconds > 0 && InternetChecker::isInternetAvailable());
    if (seconds > 0)
        text("ChestTimer.tfCount").setText(ChestVO::convertToHHMMSS(seconds));
}

// A negative scale turns the timer to the other side of its x, so it is moved by its width. The
// shift adds to the current x, so call this once for a view.
void TreasureChest::setTimeContainerInvert() {
    DisplayObject& timer = part("ChestTimer");
    timer.setScaleX(-1);
    timer.setX(timer.x() + timer.width());
}
