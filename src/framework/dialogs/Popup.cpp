#include "framework/dialogs/Popup.h"

#include "core/Log.h"
#include "core/utils/DisplayTreeUtil.h"
#include "framework/layouts/ResizeManager.h"
#include "platform/display/Stage.h"
#include "platform/motion/Skeleton.h"
#include "resource/ResourceManager.h"

namespace {

// The art is drawn for an upright window of 3:4. In a taller one a dialog grows with the window's height
// until it fills the width, so that its words can be read on a phone.
void growInPortrait(GUIView& view, const ResizeManager& screen) {
    constexpr float MOST_OF_WIDTH = 0.98f;
    if (!screen.isPortraitOrientation() || !view.options().isScale || view.options().isFluidScaleMode)
        return;
    const float filling = MOST_OF_WIDTH * screen.stageWidth() * view.scaleX() / view.size().x;
    view.setScale(std::max(screen.appScale(), std::min(screen.appScaleY(), filling)));
}

}

bool Popup::isLoading() const {
    return assetManager() && assetManager()->isLoading();
}

bool Popup::isLoaded() const {
    return assetManager() && assetManager()->isLoaded() && assetManager()->isAllChildrenLoaded();
}

std::string Popup::assetPackName() const {
    std::string name = viewClassName();
    return name.substr(0, name.find('.'));
}

void Popup::dispose() {
    stopMoving();
    if (_state != State::HIDDEN)
        finishShowing();
    GUIComponentExt::dispose();
}

void Popup::setState(State state) {
    _state = state;
    if (state == State::COMING || state == State::GOING)
        _rotationHold = resizeManager()->rotationLock().hold(viewClassName());
    else if (state != State::SHOWN)
        _rotationHold.reset();
}

void Popup::finishShowing() {
    setState(State::HIDDEN);
    _showingAlive.reset();
    _showingListeners.clear();
    _showingHolds.clear();
    _rebuildingHold.reset();
    endShowing();
}

void Popup::doShow() {
    if (isShowing() || isShown()) { // to the top
        if (viewContainer() && viewObject())
            viewContainer()->add(viewObject());
        return;
    }
    finishHiding();
    setState(State::BUILDING);
    _hasComeIn = false;
    beginShowing();
    load();
}

void Popup::stopMoving() {
    _steps.reset();
    _animationListener.stop();
    _frameListener.stop();
}

void Popup::load() {
    stopMoving();
    if (!assetManager()) {
        _loadedFor = viewClassName();
        setAssetManager(resourceManager()->getAssetManagerByPackName(assetPackName(), additionalPackNames(),
                                                                     postLoadPackNames()));
    }
    if (!assetManager() || isLoaded())
        return build();
    if (_state == State::BUILDING) {
        setState(State::LOADING);
        tell(Moment::LOAD_START);
    }
    assetManager()->load(_steps.guard([this] { build(); }));
}

void Popup::build() {
    if (viewClassName() != _loadedFor) // the packs that have come hold the view of the other orientation
        return built();
    if (useAsyncDialogMode)
        return asyncCheckCreateView(_steps.guard([this](bool) { built(); }));
    checkCreateView();
    built();
}

void Popup::built() {
    if (viewClassName() != _loadedFor) { // the phone was turned meanwhile
        disposeView();
        setAssetManager(nullptr);
        return load();
    }
    if (displayLevel() < 0 && viewContainer() && viewObject())
        viewContainer()->insert(viewObject(), 0);
    if (_state == State::LOADING) {
        setState(State::BUILDING);
        onLoadComplete();
        tell(Moment::LOAD_COMPLETE);
    }
    if (isShowDelayed)
        DisplayUtil::doInNextFrame(_steps.guard([this] { callShowStart(); }));
    else
        callShowStart();
}

void Popup::startShow() {
    const bool isFirstView = _state == State::BUILDING;
    if (!isFirstView && _state != State::REBUILDING)
        return;
    if (!viewObject()) {
        Log::error(LOG, this,
                   "--[DLG](showStart) <onHideCompleteCallback;return> Dialog has no viewObject! viewObject:",
                   "null", viewClassName());
        return completeHide(true);
    }
    setState(State::COMING);
    viewObject()->setVisible(true);
    viewObject()->setTouchable(false);
    placeParts();
    tell(Moment::SHOW_START);
    comeIn(isFirstView);
}

// It may be closed again by whoever hears that it comes.
void Popup::comeIn(bool isMoving) {
    if (_state == State::COMING)
        showStart();
    if (_state != State::COMING)
        return;
    if (!isMoving)
        return completeShow();
    _framesSeen.reset();
    _hasArrived = false;
    animate(showAnimationName, isShowTweenEnabled ? animateShowByTweenFun : nullptr, [this] {
        _hasArrived = true;
        completeSeenShow();
    });
    if (Stage* stage = systemManager()->stage(); stage && _state == State::COMING) {
        _framesSeen = 0;
        _frameListener = stage->on(Stage::FRAME, [this] {
            ++*_framesSeen;
            completeSeenShow();
        });
    }
}

// On a slow phone the whole way in may fall into one long frame. A finger that comes down then means what lay
// here before, so the popup is seen for a moment before it can be touched.
void Popup::completeSeenShow() {
    constexpr int LEAST_FRAMES = 3;
    if (_hasArrived && _framesSeen.value_or(LEAST_FRAMES) >= LEAST_FRAMES)
        completeShow();
}

void Popup::animate(const std::string& move, const Slide::Function& tween, std::function<void()> onComplete) {
    auto armature = guiArmature();
    if (armature && armature->hasAnimation(move)) {
        _animationListener = armature->on(Armature::COMPLETE, std::move(onComplete));
        armature->play(move, 0);
    } else if (tween) {
        if (_state == State::COMING)
            Log::info(LOG, this, "--[DLG] (animateShow) <tween>");
        tween(viewObject(), _steps.guard(std::move(onComplete)));
    } else {
        onComplete();
    }
}

// Also when it is closed on its way in.
void Popup::completeShow() {
    stopMoving();
    setState(State::SHOWN);
    if (viewObject()) {
        clock().removeWithTarget(viewObject().get());
        viewObject()->setTouchable(true);
        placeParts();
        onShowComplete();
    }
    _rebuildingHold.reset();
    tell(Moment::SHOW_COMPLETE);
    _hasComeIn |= isShown(); // it may have been shown again from there
    if (isShown() && assetManager())
        assetManager()->postLoad(_steps.guard([this] { onPostLoadComplete(); }));
    if (isShown())
        onAutoOrientationChangeOnShowComplete();
}

void Popup::doHide(bool force) {
    if (isShowing())
        completeShow();
    if (!isShown()) // it has gone, or goes already
        return;
    setState(State::GOING);
    if (force)
        return completeHide(true);
    if (viewObject())
        viewObject()->setTouchable(false);
    tell(Moment::HIDE_START);
    hideStart();
    animate(hideAnimationName, isHideTweenEnabled ? animateHideByTweenFun : nullptr,
            [this] { completeHide(false); });
}

void Popup::finishHiding() {
    if (isHiding())
        completeHide(true);
}

void Popup::completeHide(bool force) {
    stopMoving();
    finishShowing();
    if (isHideOnHideComplete || force)
        doHidden();
    tell(Moment::HIDE_COMPLETE);
}

void Popup::abandon() {
    stopMoving();
    finishShowing();
    doHidden();
}

void Popup::doHidden() {
    if (viewObject()) {
        viewObject()->setVisible(false);
        viewObject()->setTouchable(false);
    }
    if (!isDisposeViewOnHide)
        return;
    disposeView();
    if (isDisposeAssetsOnHide)
        setAssetManager(nullptr);
}

// The new view appears without moving in. A popup that is moving out keeps its old one.
void Popup::recreateView() {
    if (!isShowing() && !isShown())
        return;
    setState(State::REBUILDING);
    disposeView();
    setAssetManager(nullptr);
    load();
}

void Popup::beginView() {
    GUIComponentExt::beginView();
    keep(resizeManager()->on(ResizeManager::FULL_SCREEN_CHANGE, [this] {
        if (_state == State::COMING)
            rebuildInPlace();
    }));
}

// The movement belonged to the old view, so the new one moves in again.
void Popup::rebuildInPlace() {
    stopMoving();
    disposeView();
    checkCreateView();
    if (!viewObject())
        return completeHide(true);
    viewObject()->setTouchable(false);
    comeIn(true);
}

void Popup::placeParts() {
    auto& view = viewObject();
    if (!isCenter || !view)
        return;
    const ResizeManager& screen = *resizeManager();
    if (guiView() && displayLevel() >= 0)
        growInPortrait(*guiView(), screen);
    const Point size = guiView() ? guiView()->size() : Point{view->width(), view->height()};
    view->setX(std::trunc((static_cast<float>(screen.stageWidth()) - size.x) / 2));
    view->setY(std::trunc((static_cast<float>(screen.stageHeight()) - size.y) / 2));
}
