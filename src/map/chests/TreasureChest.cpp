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
    keep(getModel<TreasureChestModel>()->on(TreasureChestModel::UPDATE_TIME, [this](const ChestVO& record) {
        if (record.location == _location && _isCountingDown)
            open(record);
    }));
    // Without a connection the countdown is hidden, because only the server can close the chest again.
    keep(mobile().on(Mobile::INTERNET_AVAILABLE_CHANGE, [this] {
        if (!InternetChecker::isInternetAvailable())
            showTimer(0);
    }));
}

void TreasureChest::open(const ChestVO& record) {
    const bool isReadyAgain = record.hasNextOpening && record.timeout <= 0;
    show(!isReadyAgain);
    showTimer(record.timeout);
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

void TreasureChest::showTimer(int seconds) {
    _isCountingDown = seconds > 0;
    part("ChestTimer").setVisible(_isCountingDown);
    if (seconds > 0)
        text("ChestTimer.tfCount").setText(ChestVO::convertToHHMMSS(seconds));
}

void TreasureChest::setTimeContainerInvert() {
    DisplayObject& timer = part("ChestTimer");
    timer.setScaleX(-1);
    timer.setX(timer.x() + timer.width());
}
