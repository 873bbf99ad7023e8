/*
 * Shows a web page over the game until the back key is pressed. show() returns false for an
 * address that is not http or https, or where the phone has no web view; otherwise its listeners
 * live until dispose() lets them and the view go.
 */
#include "services/MobileWebBrowser.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "platform/machine/Machine.h"
#include "services/BackKey.h"

MobileWebBrowser::MobileWebBrowser(SystemManager& systemManager) : _systemManager(systemManager) {}

bool MobileWebBrowser::show(const std::string& address) {
    constexpr int BEFORE_DIALOGS = 2000;
    if (!address.starts_with("https://") && !address.starts_with("http://")) {
        Log::error(LOG, "(show) this is no web page");
        return false;
    }
    _webView = Machine::current().phone.services.webView();
    if (!_webView->supported()) {
        dispose();
        return false;
    }
    _locationListener =
        _webView->on(WebView::LOCATION_CHANGED, [this] { dispatch(LOCATION_CHANGED, _webView->address()); });
    auto* backKey = _systemManager.getController<BackKey>();
    // The high priority brings the key here before the dialogs, and stopping the event keeps them
    // from closing under the page.
    _backListener = backKey->on(
        BackKey::PRESSED,
        [this, backKey] {
            backKey->stopEvent();
            dispose();
            dispatch(CLOSED);
        },
        BEFORE_DIALOGS);
    _webView->show(address);
    return true;
}

void MobileWebBrowser::dispose() {
    _locationListener.stop();
    _backListener.stop();
    _webView.reset();
}
