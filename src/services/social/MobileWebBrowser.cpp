/*
 * Lays a web page over the whole stage and reports where it goes. `show` checks the address, takes
 * a web view from the machine and hooks up the listeners before the page loads, so that not even
 * its first address is missed. `dispose` stops the listeners and drops the view; the back key runs
 * it before CLOSED is told.
 */
#include "services/social/MobileWebBrowser.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "services/BackKey.h"

MobileWebBrowser::MobileWebBrowser(SystemManager& systemManager) : _systemManager(systemManager) {}

bool MobileWebBrowser::show(const std::string& address) {
    constexpr int BEFORE_DIALOGS = 2000;
    if (!address.starts_with("https://") && !address.starts_with("http://")) {
        Log::error(LOG, this, "(show) this is no web page");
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
    _backListener = backKey->on(
        BackKey::PRESSED,
        [this, backKey] {
            backKey->stopEvent();
            dispose();
            dispatch(CLOSED);
        },
        BEFORE_DIALOGS);
    if (Stage* stage = _systemManager.stage()) {
        const auto cover = [this, stage] {
            _webView->setViewport(0, 0, static_cast<int>(stage->stageWidth()),
                                  static_cast<int>(stage->stageHeight()));
        };
        cover();
        _sizeListener = stage->on(Stage::RESIZED, cover); // the phone may be turned during a login
    }
    // A page may come to its end at once, and its user may end this browser then.
    auto focus = _alive.guard([this] {
        // The load may already have led to `dispose`, which leaves no view to focus. The guard
        // covers the other case, a browser that was destroyed meanwhile.
        if (_webView && !_webView->assignFocus())
            Log::error(
                LOG, this,
                "MobileWebBrowser :: show() _webView.assignFocus :: the page has refused the keyboard");
    });
    // This comes last because the page may report an address at once, and the listeners have to
    // stand by then.
    _webView->show(address);
    focus();
    return true;
}

void MobileWebBrowser::dispose() {
    _locationListener.stop();
    _backListener.stop();
    _sizeListener.stop();
    _webView.reset();
}
