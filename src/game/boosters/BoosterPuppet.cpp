/*
 * Shows a booster's armature in the layer under the dialogs, moves it and fades it out.
 */
#include "game/boosters/BoosterPuppet.h"

#include "core/SystemManager.h"
#include "framework/layouts/ResizeManager.h"
#include "hud/Puppet.h"
#include "platform/motion/Tween.h"

BoosterPuppet::BoosterPuppet(const PlayStage& stage, const char* name, float scale) {
    if (stage.pack)
        _armature = makePuppet(*stage.pack, "AnimBooster", name);
    if (_armature)
        _display->add(_armature->display());
    _display->setTouchable(false);
    const SystemManager* systemManager = SystemManager::getInstance();
    if (!systemManager || !systemManager->underDialogsLayer())
        return;
    _display->setScale(scale * systemManager->resizeManager()->appScale());
    systemManager->underDialogsLayer()->add(_display);
}

BoosterPuppet::~BoosterPuppet() {
    _display->removeFromParent(true);
}

void BoosterPuppet::play(const char* animation) {
    if (_armature && _armature->lastAnimation() != animation)
        _armature->play(animation);
}

void BoosterPuppet::moveTo(Point global) {
    // _display has no parent where that layer is missing, and the global point is then taken as it
    // is.
    _display->setPosition(_display->parent() ? _display->parent()->toLocal(global) : global);
}

void BoosterPuppet::fadeOut() {
    const SystemManager* systemManager = SystemManager::getInstance();
    if (!systemManager)
        return;
    // The callback holds display and armature, so both can outlive the puppet until the fade ends.
    tween(systemManager->clock(), _display, 0.5, Ease::OUT)
        .to(ALPHA, 0)
        .onComplete([display = _display, armature = _armature] { display->removeFromParent(true); });
    // A fresh container lets the destructor and moveTo() go on working without touching the one
    // that fades.
    _display = std::make_shared<Container>();
    _armature.reset();
}
