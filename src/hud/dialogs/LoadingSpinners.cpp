#include "hud/dialogs/LoadingSpinners.h"

#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/EmbeddedImage.h"
#include "platform/display/Image.h"
#include "platform/machine/Machine.h"
#include "platform/motion/Tween.h"

#include <numbers>

ImageSpinner::ImageSpinner() {
    constexpr float SIDE = 100, STEPS = 8;
    constexpr double ROUND_SECONDS = 2.0 / 3;
    auto wheel = embeddedImage(Machine::current().install, "Spinner.png");
    wheel->setPivot(wheel->ownBounds().center());
    wheel->setWidth(SIDE);
    wheel->setHeight(SIDE);
    add(wheel);
    // It jumps from step to step, like the hand of a clock.
    auto turn = [wheel = wheel.get()](float round) {
        wheel->setRotation(std::floor(round * STEPS) / STEPS * 2 * std::numbers::pi_v<float>);
    };
    tween(SystemManager::getInstance()->clock(), wheel, ROUND_SECONDS)
        .to([] { return 0.0f; }, turn, 1)
        .repeat(0);
}

LoadingSpinnerMobile::LoadingSpinnerMobile() {
    setViewClassName("SpinnerAnimation");
    isShowTweenEnabled = isHideTweenEnabled = false;
}

// The words are pictures, because there may be no texts yet.
void LoadingSpinnerMobile::assignView() {
    const bool isRussian = languageManager()->currentLanguageCode() == "ru";
    auto title =
        embeddedImage(Machine::current().install, isRussian ? "SpinnerTitleRU.png" : "SpinnerTitleEN.png");
    const Point middle = displayContainer()->ownBounds().center();
    displayContainer()->removeAll(true);
    title->setPosition(middle - title->ownBounds().center());
    displayContainer()->add(title);
}

LoadingInternetSpiner::LoadingInternetSpiner() {
    setViewClassName("CommonElements.WifiConnectionLost");
    isShowTweenEnabled = isHideTweenEnabled = false;
}

void LoadingInternetSpiner::step() {
    constexpr int BARS = 4;
    constexpr double STEP_SECONDS = 0.7;
    for (int bar = 0; bar < BARS; ++bar)
        part("ConectionPower_" + std::to_string(bar + 1)).setVisible(bar <= _step);
    _step = (_step + 1) % BARS;
    clock().call(STEP_SECONDS, forView([this] { step(); }));
}
