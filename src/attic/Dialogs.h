// The dialogs that nothing opens. Once they are bound, they open like any other.
#pragma once

#include "attic/mail/MovingMailDialog.h"
#include "attic/presents/LikeUsDialog.h"
#include "attic/presents/PlainRateGameDialog.h"
#include "attic/presents/ReferrerReward.h"
#include "attic/shop/FullCashShopDialog.h"
#include "attic/shop/PayPromoDialog.h"
#include "attic/shop/ShopSaleDialog.h"
#include "attic/shop/UpdatedCashShopDialog.h"
#include "framework/dialogs/DialogManager.h"

// The request is taken by value and moved on, so a caller that needs its own afterwards passes a
// copy. The result is what the manager returns.
inline Dialog* showTempDialog(DialogManager& dialogs, ShowRequest request) {
    return dialogs.show(std::move(request));
}

// The dialogs are bound by type, so another one needs its header included above as well as a line
// here.
inline void bindSleepingDialogs(DialogManager& dialogs) {
    dialogs.bind<LikeUsDialog>();
    dialogs.bind<MovingMailDialog>();
    dialogs.bind<PayPromoDialog>();
    dialogs.bind<PlainRateGameDialog>();
    dialogs.bind<ReferrerRewardDialog>();
    dialogs.bind<FullCashShopDialog>();
    dialogs.bind<ShopSaleDialog>();
    dialogs.bind<UpdatedCashShopDialog>();
}
