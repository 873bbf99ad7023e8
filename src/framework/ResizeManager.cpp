/*
 * Keeps the size of the stage, the size of the art and the scale between them, and tells listeners
 * what has changed. Stage events pass through a short delay, while initialize and
 * setInitialHDAssetsSize update at once.
 */
#include "framework/ResizeManager.h"

#include "core/Device.h"
#include "core/Log.h"
#include "core/SystemManager.h"
#include "platform/Stage.h"

void ResizeManager::initialize(SystemManager& systemManager) {
    BaseManager::initialize(systemManager);
    update();
    if (Stage* stage = systemManager.stage())
        _stageListener = stage->on(Stage::RESIZED, [this] { stageResized(); });
}

void ResizeManager::dispose() {
    if (!isInitialized())
        return;
    _stageListener.stop();
    // An update still waiting would otherwise run after the end.
    systemManager()->clock().cancel(_update);
    BaseManager::dispose();
}

void ResizeManager::setInitialHDAssetsSize(int width, int height) {
    _designWidth = width;
    _designHeight = height;
    // The update in initialize still used the earlier design size, so the scales are worked out
    // anew.
    update();
}

// A window being dragged tells many sizes. Nothing is seen until it has settled.
void ResizeManager::stageResized() {
    constexpr double SETTLED_SECONDS = 0.25;
    Clock& clock = systemManager()->clock();
    // Each new size starts the wait again, so a drag ends in one update.
    clock.cancel(_update);
    _update = clock.call(SETTLED_SECONDS, [this] { update(); });
    systemManager()->displayRoot()->setVisible(false);
}

void ResizeManager::update() {
    Stage* stage = systemManager()->stage();
    int width = stage ? stage->pixelWidth() : _designWidth;
    int height = stage ? stage->pixelHeight() : _designHeight;

    bool isResized = std::exchange(_stageWidth, width) != width;
    // With |= the height is stored even when the width has already changed.
    isResized |= std::exchange(_stageHeight, height) != height;
    bool isTurned = std::exchange(_isPortrait, width < height) != _isPortrait;
    bool isOtherQuality = std::exchange(_qualityType, Device::qualityType()) != _qualityType;

    _appWidth = static_cast<int>(static_cast<float>(_designWidth) * Device::qualityCoeff());
    _appHeight = static_cast<int>(static_cast<float>(_designHeight) * Device::qualityCoeff());
    // Turned art swaps its sides: with an app size of 500 x 400, a portrait stage of 800 x 1000
    // gives 800 / 400 = 2 and 1000 / 500 = 2.
    bool isArtTurned = Device::isMobile() && _isPortrait;
    _appScaleX = static_cast<float>(width) / static_cast<float>(isArtTurned ? _appHeight : _appWidth);
    _appScaleY = static_cast<float>(height) / static_cast<float>(isArtTurned ? _appWidth : _appHeight);
    Log::log(LOG, "(update) stage:", width, "x", height, "app:", _appWidth, "x", _appHeight,
             "appScale:", appScale());

    // Sizes and scales are all set by now, so listeners read the new ones.
    if (isTurned)
        dispatch(ORIENTATION_CHANGE);
    if (isOtherQuality)
        dispatch(QUALITY_TYPE_CHANGE);
    if (isResized)
        dispatch(RESIZE);
    if (stage && std::exchange(_isFullScreen, stage->fullScreen()) != _isFullScreen)
        dispatch(FULL_SCREEN_CHANGE);
    // Ends the hiding that stageResized began.
    systemManager()->displayRoot()->setVisible(true);
}

bool ResizeManager::isFullScreenAvailable() const {
    return systemManager()->stage() != nullptr;
}

void ResizeManager::setFullScreen(bool isFullScreen) {
    if (_isFullScreen == isFullScreen || !isFullScreenAvailable())
        return;
    _isFullScreen = isFullScreen;
    systemManager()->stage()->setFullScreen(isFullScreen);
    dispatch(FULL_SCREEN_CHANGE);
}
