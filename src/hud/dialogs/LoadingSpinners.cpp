/*
 * Shows that something loads, in three ways: a wheel that turns in steps, a title in the middle,
 * and bars that fill up. The wheel counts frames of the stage, while the bars go by the clock. The
 * wheel and the title are embedded images.
 */
#include "hud/dialogs/LoadingSpinners.h"

#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/EmbeddedImage.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"

#include <numbers>

ImageSpinner::ImageSpinner() : _wheel(embeddedImage(Machine::current().install, "Spinner.png")) {
    constexpr float SIDE = 100;
    // With its pivot in the middle the wheel turns on the spot instead of swinging around a
    // corner.
    _wheel->setPivot(_wheel->ownBounds().center());
    _wheel->setWidth(SIDE);
    _wheel->setHeight(SIDE);
    add(_wheel);
    if (Stage* stage = SystemManager::getInstance()->stage())
        _frameListener = stage->on(Stage::FRAME, [this, stage] {
            // The listener hears the stage's frames even while the wheel is not displayed, so the
            // count has to stop here.
            if (root() == stage)
                countFrame();
        });
}

// It jumps from step to step, like the hand of a clock.
void ImageSpinner::countFrame() {
    constexpr int FRAMES_OF_STEP = 5, STEPS = 8;
    // A round has 5 * 8 = 40 frames. Frame 12 is in step 12 / 5 = 2, which is 2 / 8 of a turn or
    // 90 degrees; after frame 39 it starts again at 0.
    _frames = (_frames + 1) % (FRAMES_OF_STEP * STEPS);
    const int step = _frames / FRAMES_OF_STEP;
    _wheel->setRotation(static_cast<float>(step) / STEPS * 2 * std::numbers::pi_v<float>);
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
    // Measured before the container is emptied, because afterwards there is nothing left to tell
    // where the middle was.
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
    // With _step at 2, the bars 0 to 2 are visible, which are the parts ending in 1 to 3. At 0
    // there is still one bar.
    for (int bar = 0; bar < BARS; ++bar)
        part("ConectionPower_" + std::to_string(bar + 1)).setVisible(bar <= _step);
    _step = (_step + 1) % BARS;
    // Each step orders the next one, so a round takes 4 * 0.7 = 2.8 seconds.
    clock().call(STEP_SECONDS, forView([this] { step(); }));
}
