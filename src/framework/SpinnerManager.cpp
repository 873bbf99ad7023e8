/*
 * Keeps one spinner of each type and shows at most one at a time, above a shade. Showing needs a
 * type that has been set and a current screen; without them the caller gets null.
 */
#include "framework/SpinnerManager.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/ResizeManager.h"
#include "framework/ScreenManager.h"

namespace {

constexpr double SHOW_MODAL_SECONDS = 0.01, HIDE_MODAL_SECONDS = 0.25;

}

void SpinnerManager::initialize(SystemManager& systemManager) {
    BaseManager::initialize(systemManager);
    _shade = std::make_shared<Shade>();
    _layer = std::make_shared<Container>();
    systemManager.spinnerLayer()->add(_shade);
    systemManager.spinnerLayer()->add(_layer);
}

void SpinnerManager::dispose() {
    for (auto& [type, spinner] : std::exchange(_spinners, {}))
        spinner->dispose();
    _current = nullptr;
    _isShowing = false;
    BaseManager::dispose();
}

Spinner* SpinnerManager::show() {
    return show(_loading);
}

Spinner* SpinnerManager::showInternetLoading() {
    Log::warn(LOG, "SpinnerManager::showInternetLoading - internetSpinnerType =", _internet.type,
              "| _isShowing =", _isShowing);
    Spinner* spinner = show(_internet);
    // Null while one is showing means that it stays. Null otherwise means that this kind could not
    // be shown, so the loading spinner is tried.
    return spinner || _isShowing ? spinner : show();
}

Spinner* SpinnerManager::show(const Kind& kind) {
    if (!kind.type || _isShowing)
        return nullptr;
    // Cleared before the screen check, so that checkShowing reports a failed attempt.
    _current = nullptr;
    if (!systemManager()->screenManager()->currentScreen())
        return nullptr;
    // Creates an empty entry on first use; later calls find the finished spinner and reuse it.
    auto& spinner = _spinners[kind.type];
    if (!spinner) {
        spinner = kind.make();
        spinner->setViewContainer(_layer);
    }
    _current = spinner.get();
    _isShowing = true;
    const ResizeManager& screen = *systemManager()->resizeManager();
    _shade->resize(static_cast<float>(screen.stageWidth()), static_cast<float>(screen.stageHeight()));
    _shade->fade(true, SHOW_MODAL_SECONDS);
    spinner->doShow();
    return spinner.get();
}

void SpinnerManager::hide() {
    if (!_isShowing || !_current)
        return;
    // Dropped before the fade ends, so a new show is accepted meanwhile.
    _isShowing = false;
    _shade->fade(false, HIDE_MODAL_SECONDS);
    _current->doHide();
}
