/*
 * Offers the web page a "showSubscription" call that opens the VIP dialog; it holds the controller
 * by reference, which must outlive the subscription.
 */
#include "features/shop/VipTopMenuControllerJS.h"

#include "core/Log.h"
#include "platform/machine/Machine.h"
#include "shop/VIPController.h"

#include <nlohmann/json.hpp>

VipTopMenuControllerJS::VipTopMenuControllerJS(VIPController& vip)
    : _subscriptionOffer(Machine::current().page.offer("showSubscription", [&vip](const Json&) {
          Log::log(LOG, TypeKey::of<VipTopMenuControllerJS>(), "VipTopMenuControllerJS.showSubscription");
          vip.showVIPDialog();
          return Json();
      })) {}
