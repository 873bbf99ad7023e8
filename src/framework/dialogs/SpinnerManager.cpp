/*
 * Shows a spinner above a shade and hands out holds on it. The public methods choose a kind and a
 * lock, and the private show() either adds a hold to the spinner that is there or calls start()
 * and then blocks the screens. released() reverses this and hides the spinners, which stay in a
 * table by type to be used again.
 */
#include "framework/dialogs/SpinnerManager.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/ScreenManager.h"

namespace {

constexpr double SHADE_IN_SECONDS = 0.01, SHADE_OUT_SECONDS = 0.25;

}

void SpinnerManager::initialize(SystemManager& systemManager) {
    BaseManager::initialize(systemManager);
    _shade = std::make_shared<Shade>();
    _layer = std::make_shared<Container>();
    systemManager.spinnerLayer()->add(_shade);
    systemManager.spinnerLayer()->add(_layer);
}

void SpinnerManager::dispose() {
    // The table is emptied first, so that nothing a spinner's disposal sets off can change what is
    // being walked through.
    for (auto& [type, spinner] : std::exchange(_spinners, {}))
        spinner->dispose();
    _current = nullptr;
    _isShowing = false;
    _touchHold.reset();
    BaseManager::dispose();
}

Hold SpinnerManager::show(std::string who) {
    return show(_loading, std::move(who), _lock);
}

Hold SpinnerManager::showInternetLoading(std::string who) {
    Log::warn(LOG, this, "SpinnerManager::showInternetLoading - internetSpinnerType =", _internet.type,
              "| _isShowing =", _isShowing);
    // The loading spinner stands in for one that can't be shown.
    const Hold hold = show(_internet, who, _lock);
    return hold ? hold : show(_loading, std::move(who), _lock);
}

Hold SpinnerManager::showUntilLetGo(std::string who) {
    const Hold hold = show(_internet, who, _firmLock);
    return hold ? hold : show(_loading, std::move(who), _firmLock);
}

std::string SpinnerManager::holders() const {
    const std::string firm = _firmLock.holders(), others = _lock.holders();
    return firm + (firm.empty() || others.empty() ? "" : ", ") + others;
}

Hold SpinnerManager::show(const Kind& kind, std::string who, Lock& lock) {
    // A spinner that is there serves whatever kind is asked for: the caller gets a hold on it, and
    // kind is not looked at.
    if (_isShowing)
        return lock.hold(std::move(who));
    if (!kind.type)
        return nullptr;
    _current = systemManager()->screenManager()->currentScreen() ? start(kind) : nullptr;
    if (!_current)
        return nullptr;
    _isShowing = true;
    _shade->fade(true, SHADE_IN_SECONDS);
    _touchHold = systemManager()->screensTouchLock().hold("spinner");
    return lock.hold(std::move(who));
}

Spinner* SpinnerManager::start(const Kind& kind) {
    std::shared_ptr<Spinner> spinner;
    try {
        spinner = _spinners.contains(kind.type) ? _spinners[kind.type] : kind.make();
        // The table owns the spinner, so the plain pointer returned below outlives this call; one
        // whose showing fails is kept too, for the next try.
        _spinners[kind.type] = spinner;
        spinner->setViewContainer(_layer);
        spinner->doShow();
        return spinner.get();
    } catch (const std::exception& error) {
        Log::fatal(LOG, this, "Error while showing Spinner!", "error:", error.what());
        if (spinner)
            spinner->abandon();
        return nullptr;
    }
}

void SpinnerManager::released() {
    if (!_isShowing || !_current)
        return;
    // The flag falls before the spinners are hidden, so that a listener's show() starts one
    // instead of holding the one that leaves.
    _isShowing = false;
    _touchHold.reset();
    _shade->vanish(SHADE_OUT_SECONDS);
    // Whoever hears of it may show another spinner, which adds to the table.
    for (auto& [type, spinner] : std::unordered_map(_spinners)) {
        // A listener in an earlier round has shown this one anew, so it must not be hidden.
        if (_isShowing && spinner.get() == _current)
            continue;
        // One that is already out of sight still reports HIDE_COMPLETE, and one that is moving out
        // is left to finish.
        if (spinner->isShowing() || spinner->isShown())
            spinner->doHide();
        else if (!spinner->isHiding())
            spinner->dispatch(Spinner::HIDE_COMPLETE, spinner.get());
    }
}
