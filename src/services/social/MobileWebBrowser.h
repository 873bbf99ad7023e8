// A page of a social network over the whole game, such as its login. The back key closes it.
#pragma once

#include "platform/phone/PhoneServices.h"

class SystemManager;

class MobileWebBrowser : public EventDispatcher {
public:
    static constexpr const char* LOG = "MobileWebBrowser";
    // Each time with the page's new address.
    static constexpr Event<std::string> LOCATION_CHANGED{"social_api_webbrowser_location_changed"};
    static constexpr Event<> CLOSED{"social_api_webbrowser_closed"}; // by the player

    explicit MobileWebBrowser(SystemManager& systemManager);

    // False for an address that is no web page, and on a phone that can't show one.
    bool show(const std::string& address);
    void dispose(); // the page goes

private:
    SystemManager& _systemManager;
    std::unique_ptr<WebView> _webView;
    Listener _locationListener, _backListener, _sizeListener;
    Alive _alive;
};
