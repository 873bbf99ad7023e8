#include "game/tutorial/PurchaseLesson.h"

#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "game/GameScreen.h"
#include "heroes/SkillsController.h"
#include "hud/panels/CoinsPanel.h"
#include "player/PlayerController.h"
#include "services/BackKey.h"

template <class Controller> static Controller& purchaseService() {
    return *SystemManager::getInstance()->getController<Controller>();
}

PurchaseLesson::PurchaseLesson(GameScreen& screen, std::function<void()> next, std::function<void()> finish)
    : _screen(screen),
      _next(std::move(next)),
      _finish(std::move(finish)) {}

PurchaseLesson::~PurchaseLesson() {
    if (_areCoinsShown)
        _screen.showCoinsInsteadOfSettings(false);
}

// A player whose skill is charged already has nothing to learn about buying a charge.
void PurchaseLesson::waitForDialog(std::function<void()> onOpening) {
    const auto isIt = [](const Dialog* dialog) {
        return dialog->request().type() == TypeKey::of<ChargeHeroSkill>();
    };
    auto& dialogs = *SystemManager::getInstance()->dialogManager();
    _listeners.push_back(
        purchaseService<SkillsController>().on(HeroSkillEvent::ACTIVATION_START, [this] { _finish(); }));
    _listeners.push_back(
        dialogs.on(DialogConstants::SHOW_START, [this, isIt, onOpening](const Dialog* dialog) {
            if (!isIt(dialog))
                return;
            _backHold = purchaseService<BackKey>().hold("lesson"); // the way on leads through this dialog
            onOpening();
        }));
    _listeners.push_back(dialogs.on(DialogConstants::SHOW_COMPLETE, [this, isIt](const Dialog* dialog) {
        if (!isIt(dialog))
            return;
        _dialog = dialog->viewObject();
        _next();
    }));
}

void PurchaseLesson::showCoins() {
    _areCoinsShown = true;
    _screen.showCoinsInsteadOfSettings(true);
}

// The counter only pretends that coins are given, since the charge that this lesson buys is free.
void PurchaseLesson::showPresent() {
    constexpr int PRESENT = 29;
    _screen.coinsPanel().animateCountTo(purchaseService<PlayerController>().mePlayerModel().coins() +
                                        PRESENT);
}

void PurchaseLesson::waitForPurchase() {
    auto& skills = purchaseService<SkillsController>();
    _listeners.push_back(skills.on(HeroSkillEvent::UPDATE_COUNT_ACTIVE_SKILL, [this, &skills] {
        if (!skills.cantUseSkill(HeroTypes::DESTROY_SKILL))
            bought();
    }));
    _listeners.push_back(SystemManager::getInstance()->dialogManager()->on(
        DialogConstants::DIALOGS_QUEUE_COMPLETE, [this] { _finish(); }));
}

// The present is spent, so the counter returns to the coins that the player really has.
void PurchaseLesson::bought() {
    _dialog.reset();
    _backHold = nullptr;
    _screen.coinsPanel().animateCountTo(purchaseService<PlayerController>().mePlayerModel().coins());
    use();
}

// Under some dialogs the board stands still until the last one has gone, and takes no skill.
void PurchaseLesson::use() {
    stopWaiting();
    auto& skills = purchaseService<SkillsController>();
    auto& dialogs = *SystemManager::getInstance()->dialogManager();
    skills.activateSkill(HeroTypes::DESTROY_SKILL);
    if (skills.isSkillActivated())
        return _next();
    if (!dialogs.currentDialog())
        return _finish();
    _listeners.push_back(dialogs.on(DialogConstants::DIALOGS_QUEUE_COMPLETE, [this] { use(); }));
}
