#include "hud/dialogs/SystemDialogs.h"

#include "core/net/InternetChecker.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/ZButton.h"
#include "platform/display/Stage.h"
#include "platform/text/Text.h"
#include "resource/MobileBackloadAssetsUpdater.h"
#include "services/MobileController.h"

void ConnectionErrorDialog::assignView() {
    attach<ZButton>("BtnOk").click([this] { hide(); });
}

void ConnectionErrorDialog::updateTexts() {
    const std::string& error = arguments().error;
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
    for (auto [name, isShown] :
         {std::pair("ConnectedBeads", isConnected), {"DisconnectedBeads", !isConnected}})
        if (hasPart(name))
            part(name).setVisible(isShown);

    std::string key = isConnected ? "connection_restored" : "connection_lost";
    if (!arguments().textKey.empty())
        key =
            languageManager()->hasTranslation(arguments().textKey) ? arguments().textKey : "connection_lost";
    translate(hasPart("tfTitle") ? "tfTitle" : "txt", key);
    clock().call(arguments().hideAfter, forView([this] { hide(); }));
}

void DisconnectDialog::centerDialog() {
    DialogFor::centerDialog();
    viewObject()->setY(0);
}

void LoadOriginContentDialog::assignView() {
    using Updater = MobileBackloadAssetsUpdater;
    _isOfflineShown = false;
    _backHold = getController<BackKey>()->hold("content download");
    part("BtnClose").setVisible(!arguments().isCloseHidden);
    part("ProgressDownload").setVisible(false);
    part("ProgressDownload.ProgressBarDownload.ImageProgress").setScaleX(0);
    attach<ZButton>("BtnDownload").click([this] { download(); });
    keep(Updater::getInstance().on(Updater::LOADING_COMPLETE, [this](const Updater::Count& count) {
        showProgress(count.loadedAssets, count.totalAssets);
    }));
    keep(Updater::getInstance().on(Updater::LOADING_FAILED, [this] { offerAgain(); }));
    keep(InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, [this] {
        if (!InternetChecker::isInternetAvailable())
            showOffline(true);
    }));
}

void LoadOriginContentDialog::updateTexts() {
    translate("BtnDownload.txt", "download_btn");
    translate("tfTitle",
              part("ProgressDownload").visible() ? "new_content_download_title" : "new_content_title");
    translate("txt", "new_content_text");
    translate("ProgressDownload.txt1", "new_content_download_text1");
    translate("ProgressDownload.txt2", "new_content_download_title");
}

// The rest may have come while the dialog had to wait for others.
void LoadOriginContentDialog::onShowComplete() {
    if (!MobileBackloadAssetsUpdater::isBaseContentUsed())
        hide();
}

void LoadOriginContentDialog::download() {
    auto& updater = MobileBackloadAssetsUpdater::getInstance();
    part("BtnDownload").setVisible(false);
    if (!updater.loadingStarted())
        updater.initializeAndStart(true);
    part("ProgressDownload").setVisible(true);
    part("txt").setVisible(false);
    translate("tfTitle", "new_content_download_title");
    showOffline(!InternetChecker::isInternetAvailable());
}

// The server keeps failing, so the player may try again or leave.
void LoadOriginContentDialog::offerAgain() {
    for (const char* name : {"BtnDownload", "BtnClose", "txt"})
        part(name).setVisible(true);
    part("ProgressDownload").setVisible(false);
    updateTexts();
}

void LoadOriginContentDialog::showOffline(bool isOffline) {
    if (_isOfflineShown == isOffline)
        return;
    _isOfflineShown = isOffline;
    translate("ProgressDownload.txt1", isOffline ? "no_internet_mob" : "new_content_download_text1");
}

void LoadOriginContentDialog::showProgress(int loaded, int total) {
    showOffline(false);
    text("ProgressDownload.txt2")
        .setText(languageManager()->get("new_content_download_text2") + " : " + std::to_string(loaded) +
                 " / " + std::to_string(total));
    float share = total > 0 ? static_cast<float>(loaded) / static_cast<float>(total) : 1;
    part("ProgressDownload.ProgressBarDownload.ImageProgress").setScaleX(share);
    if (loaded >= total)
        hide();
}

void LoadOriginContentDialog::baseCloseButton_onClick() {
    MobileBackloadAssetsUpdater::getInstance().stopLoading();
    hide();
}

void ExitGameDialog::assignView() {
    attach<ZButton>("BtnExitDialog").click([] {
        if (auto* stage = systemManager()->stage())
            stage->quit();
    });
}

void PermissionDialog::assignView() {
    attach<ZButton>("BtnAccept").click([this] {
        getController<MobileController>()->mobile().socialLogIn("fb");
        hide();
    });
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
