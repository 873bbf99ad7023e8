#include "features/promo/PlaytemAdvert.h"

#include "core/SystemManager.h"
#include "core/utils/DateUtil.h"
#include "features/promo/PromotionAudience.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/layouts/ResizeManager.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"

#include <nlohmann/json.hpp>

void PlaytemAdvert::show() {
    constexpr int EACH = 3;
    const bool isDue = _calls++ % EACH == 0;
    PageBridge& page = Machine::current().page;
    if (!page.isAvailable())
        return;
    _openedListener = page.offer("playtemOpenAdsCallback", [this](const Json&) {
        opened();
        return Json();
    });
    _finishedListener = page.offer("playtemAdsCallback", [this](const Json&) {
        finished();
        return Json();
    });
    if (!isDue)
        return;
    _systemManager.resizeManager()->setFullScreen(false);
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    page.call("playtemAds",
              {player.gender(), PromotionAudience::ageOf(player.birthday(), DateUtil::unixTime())});
}

// The game waits behind a spinner while the advert runs. It is put back after each dialog that opens.
void PlaytemAdvert::opened() {
    const auto wait = [this] { _spinner = _systemManager.spinnerManager()->show("advert"); };
    _dialogListener = _systemManager.dialogManager()->on(DialogConstants::SHOW_COMPLETE, wait);
    wait();
}

// The advert may have brought a reward, which the game server knows of.
void PlaytemAdvert::finished() {
    _dialogListener.stop();
    _spinner.reset();
    _systemManager.getController<PlayerController>()->getUserProfile();
}
