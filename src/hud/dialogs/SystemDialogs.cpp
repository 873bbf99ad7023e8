/*
 * Fills and wires the small dialogs about the game itself. Most only choose texts and connect a
 * button, but the download dialog keeps a state. Its download button, the updater's events and a
 * change of connection write to _state and then call showState, which draws the dialog from it.
 */
#include "hud/dialogs/SystemDialogs.h"

#include "core/config/Device.h"
#include "core/net/InternetChecker.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/ZButton.h"
#include "platform/display/Stage.h"
#include "platform/text/Text.h"
#include "resource/MobileBackloadAssetsUpdater.h"
#include "services/CurrentMobile.h"

void ConnectionErrorDialog::assignView() {
    attach<ZButton>("BtnOk").click([this] { hide(); });
}

void ConnectionErrorDialog::updateTexts() {
    const std::string& error = arguments().error;
    // The kind of error decides first. A title of 1 counts only when the error is neither PURCHASE
    // nor FACEBOOK, and whatever is left gets this plain text.
    const char* message = "no_internet_mob";
    if (error == ConnectionError::PURCHASE)
        message = "no_internet_purchase_failed";
    else if (error == ConnectionError::FACEBOOK)
        message = "no_internet_facebook_failed";
    else if (arguments().title == 1)
        message = "no_internet_after_purchase";
    translate("tfTitle", "error_text");
    translate("txt", message);
    translate("BtnOk.txt", "ok_btn");
}

void DisconnectDialog::assignView() {
    bool isConnected = arguments().isConnected;
    // A view may lack either of these parts, so each is looked for first.
    for (auto [name, isShown] :
         {std::pair("ConnectedBeads", isConnected), {"DisconnectedBeads", !isConnected}})
        if (hasPart(name))
            part(name).setVisible(isShown);

    std::string key = isConnected ? "connection_restored" : "connection_lost";
    // A given key wins over the two above. If it has no translation, the text is
    // "connection_lost", whatever isConnected says.
    if (!arguments().textKey.empty())
        key =
            languageManager()->hasTranslation(arguments().textKey) ? arguments().textKey : "connection_lost";
    translate(hasPart("tfTitle") ? "tfTitle" : "txt", key);
    // The time runs from the moment the view is assigned, 3 seconds unless the caller names
    // another.
    clock().call(arguments().hideAfter, forView([this] { hide(); }));
}

void DisconnectDialog::placeParts() {
    DialogFor::placeParts();
    // Comes after the base class has placed the view, or that would move the notice away from the
    // top again.
    viewObject()->setY(0);
}

void LoadOriginContentDialog::beginShowing() {
    using Updater = MobileBackloadAssetsUpdater;
    // The dialog can be shown more than once, so the numbers of the last showing go before any
    // listener reports new ones.
    _state = {};
    keepForShowing(getController<BackKey>()->hold("content download"));
    keepForShowing(Updater::getInstance().on(Updater::LOADING_COMPLETE, [this](const Updater::Count& count) {
        setProgress(count.loadedAssets, count.totalAssets);
    }));
    keepForShowing(Updater::getInstance().on(Updater::LOADING_FAILED, [this] { offerAgain(); }));
    keepForShowing(InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, [this] {
        // This can only set the flag. When the connection returns, the message stays until a file
        // arrives or download() checks anew.
        _state.isOffline |= !InternetChecker::isInternetAvailable(); // the next file clears it
        showState();
    }));
}

void LoadOriginContentDialog::assignView() {
    attach<ZButton>("BtnDownload").click([this] { download(); });
}

void LoadOriginContentDialog::updateTexts() {
    translate("BtnDownload.txt", "download_btn");
    translate("txt", "new_content_text");
    showState();
}

// Can be called at any time: the listeners live as long as the showing, perhaps without a view,
// and updateTexts calls this once there is one.
void LoadOriginContentDialog::showState() {
    if (!viewObject())
        return;
    // Nobody is locked in where nothing can be loaded.
    part("BtnClose")
        .setVisible(!arguments().isCloseHidden || !MobileBackloadAssetsUpdater::getInstance().canLoad());
    part("BtnDownload").setVisible(!_state.isDownloading);
    part("txt").setVisible(!_state.isDownloading);
    translate("tfTitle", _state.isDownloading ? "new_content_download_title" : "new_content_title");

    part("ProgressDownload").setVisible(_state.isDownloading);
    translate("ProgressDownload.txt1", _state.isOffline ? "no_internet_mob" : "new_content_download_text1");
    DisplayObject& bar = part("ProgressDownload.ProgressBarDownload.ImageProgress");
    // Nothing has been counted yet, so the bar is empty and a plain text stands in for the
    // numbers. This also keeps the division below from dividing by zero.
    if (_state.total == 0) {
        bar.setScaleX(0);
        return translate("ProgressDownload.txt2", "new_content_download_title");
    }
    // With 30 of 120 files loaded the bar is scaled to 0.25 and the text ends in "30 / 120".
    bar.setScaleX(static_cast<float>(_state.loaded) / static_cast<float>(_state.total));
    text("ProgressDownload.txt2")
        .setText(languageManager()->get("new_content_download_text2") + " : " +
                 std::to_string(_state.loaded) + " / " + std::to_string(_state.total));
}

// The rest may have come while the dialog had to wait for others.
void LoadOriginContentDialog::onShowComplete() {
    if (!MobileBackloadAssetsUpdater::isBaseContentUsed())
        hide();
}

// Serves the first try and every later one, since offerAgain brings the same button back.
void LoadOriginContentDialog::download() {
    _state.isDownloading = true;
    _state.isOffline = !InternetChecker::isInternetAvailable();
    showState();
    MobileBackloadAssetsUpdater::getInstance().initializeAndStart(true);
}

// The server keeps failing, so the player may try again or leave.
void LoadOriginContentDialog::offerAgain() {
    // The counts stay as they are, so another try shows the last progress until the next file
    // reports.
    _state.isDownloading = false;
    showState();
}

void LoadOriginContentDialog::setProgress(int loaded, int total) {
    // A file has just arrived, so the message about the missing connection can go.
    _state.isOffline = false;
    _state.loaded = loaded;
    _state.total = total;
    showState();
    if (!MobileBackloadAssetsUpdater::isBaseContentUsed()) // the last file is not counted
        hide();
}

void LoadOriginContentDialog::baseCloseButton_onClick() {
    // Leaving by the close button also ends the download. The other ways to hide don't need this,
    // because they wait until the base content is no longer used.
    MobileBackloadAssetsUpdater::getInstance().stopLoading();
    hide();
}

void ExitGameDialog::assignView() {
    attach<ZButton>("BtnExitDialog").click([] {
        // Without a stage the click does nothing.
        if (auto* stage = systemManager()->stage())
            stage->quit();
    });
}

void PermissionDialog::assignView() {
    Text& title = text("tfTitle");
    title.resize(title.boxWidth() - 5, title.boxHeight());
    attach<ZButton>("BtnAccept").click([this] {
        mobile().socialLogIn("fb");
        // Doesn't wait for the outcome of the login.
        hide();
    });
}

void PermissionDialog::placeParts() {
    DialogFor::placeParts();
    // Reckoned from the drawn place and not from the current one, so the title doesn't creep
    // upwards each time the parts are placed.
    part("tfTitle").setY(drawnPlace("tfTitle").y - (Device::isHD() ? 4 : 3));
}

void PermissionDialog::updateTexts() {
    translate("tfTitle", "permission_mob_1");
    translate("txt1", "permission_mob_2");
    translate("txt2", "permission_mob_3");
    translate("txt3", "permission_mob_4");
    translate("BtnAccept.txt", "take_btn_1");
}

void DuplicateGameStartedDialog::updateTexts() {
    translate("tfTitle", "error_text");
    translate("txt", "too_many_instance_text");
}
