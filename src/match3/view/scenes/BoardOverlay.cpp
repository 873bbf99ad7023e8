/*
 * Puts an announcement over the board and runs it through to its end. `show` builds the overlay,
 * initializes it with the pack of the current orientation, adds its view to the layer under the
 * dialogs and hands over to `play`. From then on the motion on the given clock carries it: the
 * last tween holds the overlay, disposes it and calls back. Where no view can be had, `show` calls
 * back at once, so that the caller's flow goes on.
 */
#include "match3/view/scenes/BoardOverlay.h"

#include "core/Log.h"
#include "core/utils/DisplayTreeUtil.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/layouts/ResizeManager.h"
#include "match3/art/BoardSound.h"
#include "match3/mechanics/queue/BaseGameCommand.h"
#include "platform/motion/Tween.h"
#include "resource/ResourceManager.h"

// Indexed by `Kind`, so the rows must stand in the order of the enum.
static constexpr struct {
    const char *layout, *title, *text;
} KINDS[] = {{"CoolZuntAnimation", "AllCoolZuntImage.tfTitle", "magification_text"},
             {"VictoryAnimation", "AllVictoryImage.tfTitle", "win_lvl_title"}};

static constexpr struct {
    const char *name, *picture;
} HEROES[] = {{"cat", "AllCoolZuntImage.CatZunt"},
              {"pig", "AllCoolZuntImage.PigZunt"},
              {"girl", "AllCoolZuntImage.RedZunt"}};

void BoardOverlay::show(Kind kind, const std::string& hero, Clock& clock, std::function<void()> complete) {
    if (!systemManager())
        return complete();
    if (kind == VICTORY && audioManager())
        audioManager()->stopMusic();
    if (kind == BONUS_TIME)
        Log::warn(BaseGameCommand::LOG, "START BONUS GAME",
                  SoundType::getType(SoundType::BONUS_TIME_START).name);
    BoardSound::play(kind == VICTORY ? AudioName::WIN : AudioName::BONUS_TIME);
    const auto overlay = makeComponent<BoardOverlay>(kind);
    // Must be set before the view is assigned, as `assignView` picks the picture by it.
    overlay->_hero = hero;
    const char* screen = resizeManager()->isPortraitOrientation() ? "ScreenGameV" : "ScreenGameH";
    overlay->initialize(resourceManager()->getAssetManagerByPackName(screen), nullptr);
    if (!overlay->viewObject())
        return complete();
    systemManager()->underDialogsLayer()->add(overlay->viewObject());
    overlay->play(clock, std::move(complete));
}

BoardOverlay::BoardOverlay(Kind kind) : _kind(kind) {
    setViewClassName(KINDS[kind].layout);
}

void BoardOverlay::assignView() {
    if (_kind == BONUS_TIME)
        for (const auto& hero : HEROES)
            part(hero.picture).setVisible(_hero == hero.name);
    PivotUtil::center(*viewObject());
}

void BoardOverlay::updateTexts() {
    translate(KINDS[_kind].title, KINDS[_kind].text);
}

void BoardOverlay::placeParts() {
    viewObject()->setPosition(Point{static_cast<float>(resizeManager()->stageWidth()),
                                    static_cast<float>(resizeManager()->stageHeight())} *
                              0.5f);
}

void BoardOverlay::play(Clock& clock, std::function<void()> complete) {
    static constexpr double APPEAR_TIME = 0.3, GROW_TIME = 2, LEAVE_TIME = 0.4;
    const std::shared_ptr<DisplayObject> view = viewObject();
    const float scale = view->scaleX();
    // Measured before the view shrinks to 0.6. With a stage 1000 wide and a view 500 wide in
    // portrait, `fill` is 2 and the swell ends at twice the resting scale.
    const float fill = resizeManager()->isPortraitOrientation()
                           ? static_cast<float>(resizeManager()->stageWidth()) / view->width()
                           : static_cast<float>(resizeManager()->stageHeight()) / view->height();
    view->setScale(0.6f * scale);
    view->setAlpha(0.5f);

    auto swell = std::make_shared<Tween>(view, LEAVE_TIME, Ease::IN);
    // The fade out is created only when the swell starts; created here, it would run along with
    // the fade in.
    swell->to(SCALE, fill * scale).onStart([&clock, view] { tween(clock, view, LEAVE_TIME).to(ALPHA, 0); });
    // The motion holds the overlay, which ends with it.
    swell->onComplete([self = shared_from_this(), complete = std::move(complete)] {
        self->dispose();
        complete();
    });
    tween(clock, view, APPEAR_TIME).to(ALPHA, 1);
    tween(clock, view, GROW_TIME, Ease::OUT).to(SCALE, scale).next(std::move(swell));
}
