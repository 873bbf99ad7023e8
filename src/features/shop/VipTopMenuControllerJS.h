// The VIP button in the menu of the web page around a browser build.
#pragma once

#include "platform/basics/Event.h"

class VIPController;

class VipTopMenuControllerJS {
public:
    static constexpr const char* LOG = "vipController";

    explicit VipTopMenuControllerJS(VIPController& vip); // from now on the button opens the VIP dialog

private:
    Listener _subscriptionOffer;
};
