/*
 * Keeps the size of the screen and the scale of the art in step with the window, and tells
 * listeners what has changed. A new window size hides the display root and starts a short wait,
 * after which update stores the size, fits the root into the window, sends the events and shows
 * the root again. While the rotation lock is held, a turned window changes only the fit, and the
 * stored size stays as it was. A separate poll makes the picture follow the phone, where the phone
 * allows it. The methods reach stage, clock and root through the system manager, so initialize has
 * to come first.
 */
#include "framework/layouts/ResizeManager.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/Device.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"

void ResizeManager::initialize(SystemManager& systemManager) {
    BaseManager::initialize(systemManager);
    Log::log(LOG, this, "(initialize)");
    // The stored sizes are still 0 here, so a window of any other size is told as a RESIZE.
    update();
    Stage* stage = systemManager.stage();
    if (!stage)
        return;
    const PhoneFacts& phone = Machine::current().phone.facts;
    _canAutoOrient = phone.autoOrients && phone.aspectRatio == "any";
    _stageListener = stage->on(Stage::RESIZED, [this] { stageResized(); });
    _orientationListener = stage->on(Stage::ORIENTATION_CHANGING,
                                     [this] { Log::log(LOG, this, "(stage_orientationChanging)"); });
    // The orientation is asked for once a second, so a turn can be followed up to a second late.
    _poll = systemManager.clock().repeat(1, [this] { followDevice(); });
}

void ResizeManager::dispose() {
    if (!isInitialized())
        return;
    _stageListener.stop();
    _orientationListener.stop();
    // The lock can still change after this. With both flags down such a change plans no further
    // call.
    _isTurnWaiting = _canAutoOrient = false;
    if (_frame)
        std::exchange(_frame, nullptr)->removeFromParent();
    // These calls hold a bare `this`, so none may stay planned. The clock is reached through the
    // system manager, hence before the base class is disposed.
    for (CallId call : {_update, _poll, _permission})
        systemManager()->clock().cancel(call);
    BaseManager::dispose();
}

void ResizeManager::setInitialHDAssetsSize(int width, int height) {
    _designWidth = width > 0 ? width : Device::INITIAL_HD_WIDTH;
    _designHeight = height > 0 ? height : Device::INITIAL_HD_HEIGHT;
    update();
}

// A window being dragged tells many sizes. Nothing is seen until it has settled.
void ResizeManager::stageResized() {
    constexpr double SETTLED_SECONDS = 0.25;
    Log::log(LOG, this, "(stageResized)");
    Clock& clock = systemManager()->clock();
    // Each new size starts the wait again, so update runs a quarter of a second after the last
    // one.
    clock.cancel(_update);
    // Otherwise a lock let go during the wait would plan an update of its own, before the size has
    // settled.
    _isTurnWaiting = false;
    _update = clock.call(SETTLED_SECONDS, [this] { update(); });
    systemManager()->displayRoot()->setVisible(false);
}

// Not at once: whoever lets go may be in the middle of something, and the next hold may follow in this frame.
void ResizeManager::rotationLockChanged(bool isHeld) {
    // Taking the flag down along with the test lets one release plan one update. That update looks
    // at the lock again, so a hold taken meanwhile makes the turn wait once more.
    if (!isHeld && std::exchange(_isTurnWaiting, false))
        _update = systemManager()->clock().call(0, [this] { update(); });
    if (!_canAutoOrient)
        return;
    Clock& clock = systemManager()->clock();
    // A permission still on its way from an earlier release must not end the new hold. After the
    // last release the picture may turn again in 2000 / 1000 = 2 seconds.
    clock.cancel(std::exchange(_permission, 0));
    if (isHeld)
        _isRotateAvailable = false;
    else
        _permission = clock.call(DELAY_SWITCH_AUTOORIENTS / 1000.0, [this] { _isRotateAvailable = true; });
}

// The picture turns against the phone, so that it stays upright.
void ResizeManager::followDevice() {
    using enum Orientation;
    const Orientation device = Machine::current().phone.orientation;
    if (!_canAutoOrient || !_isRotateAvailable || device == _deviceOrientation)
        return;
    // Remembered even when unknown, so that the same orientation counts as new when it comes back.
    // While turning is not allowed nothing is remembered, and the turn is made up for later.
    _deviceOrientation = device;
    if (device == UNKNOWN)
        return;
    Log::log(LOG, this, "(followDevice) deviceOrientation:", device);
    systemManager()->stage()->setOrientation(device == ROTATED_LEFT    ? ROTATED_RIGHT
                                             : device == ROTATED_RIGHT ? ROTATED_LEFT
                                                                       : device);
}

Rect ResizeManager::screenIn(const DisplayObject& part) const {
    const Matrix way = part.matrixTo(systemManager()->displayRoot());
    // Uses the stored size and not that of the window. The inverse leads from the root's
    // coordinates back into those of the part.
    return way.inverse().map({0, 0, static_cast<float>(_stageWidth), static_cast<float>(_stageHeight)});
}

void ResizeManager::fitLayoutInto(int width, int height) {
    const Point window{static_cast<float>(width), static_cast<float>(height)};
    const Point layout{static_cast<float>(_stageWidth), static_cast<float>(_stageHeight)};
    // Normally the layout has just taken the window's size, which gives scale 1 at 0, 0. If a turn
    // waits, a layout of 1000 x 500 in a window of 500 x 1000 gets scale 0.5 and stands at 0, 375.
    const float scale = layout.x > 0 && layout.y > 0 ? std::min(window.x / layout.x, window.y / layout.y) : 1;
    Container& root = *systemManager()->displayRoot();
    root.setScale(scale);
    root.setPosition((window - layout * scale) * 0.5f);

    // While a turn waits, the layout is a picture in a dark frame.
    constexpr Color NIGHT = 0x060e2d;
    root.setClip(_isTurnWaiting ? std::optional(Rect{0, 0, layout.x, layout.y}) : std::nullopt);
    // The old frame has the size of an earlier window, so it is made anew each time.
    if (_frame)
        std::exchange(_frame, nullptr)->removeFromParent();
    if (_isTurnWaiting)
        systemManager()->stage()->insert(_frame = std::make_shared<Quad>(window.x, window.y, NIGHT), 0);
}

void ResizeManager::update() {
    Stage* stage = systemManager()->stage();
    int width = stage ? stage->pixelWidth() : _designWidth;
    int height = stage ? stage->pixelHeight() : _designHeight;

    const bool isResized = width != _stageWidth || height != _stageHeight;
    // A square window counts as wide.
    const bool isTurned = (width < height) != _isPortrait;
    const bool isOtherQuality = Device::qualityType() != _qualityType;
    _isTurnWaiting = isTurned && _rotationLock.isHeld();
    // While the turn waits, the old values stay, so the next update finds the same difference
    // again and can tell it then.
    if (!_isTurnWaiting) {
        _stageWidth = width;
        _stageHeight = height;
        _isPortrait = width < height;
        _qualityType = Device::qualityType();
    }
    fitLayoutInto(width, height);
    if (_isTurnWaiting) {
        Log::log(LOG, this, "(update) the turn waits for", _rotationLock.holders());
        // No event is sent, so views keep their layout, but the root has to be shown again after
        // stageResized hid it.
        return systemManager()->displayRoot()->setVisible(true);
    }

    _appWidth = static_cast<int>(static_cast<float>(_designWidth) * Device::qualityCoeff());
    _appHeight = static_cast<int>(static_cast<float>(_designHeight) * Device::qualityCoeff());
    // On an upright phone the art's height lies along the screen's width. Art of 1024 x 768 on a
    // screen of 1536 x 2048 gives 1536 / 768 = 2 and 2048 / 1024 = 2.
    bool isArtTurned = Device::isMobile() && _isPortrait;
    _appScaleX = static_cast<float>(width) / static_cast<float>(isArtTurned ? _appHeight : _appWidth);
    _appScaleY = static_cast<float>(height) / static_cast<float>(isArtTurned ? _appWidth : _appHeight);
    Log::log(LOG, this, "(update) stage:", width, "x", height, "app:", _appWidth, "x", _appHeight,
             "appScale:", appScale());

    // Sizes and scales are all set by now, so a listener to any of these events may ask for them.
    if (isTurned)
        dispatch(ORIENTATION_CHANGE);
    if (isOtherQuality)
        dispatch(QUALITY_TYPE_CHANGE);
    if (isResized)
        dispatch(RESIZE);
    // Full screen can also change without setFullScreen. A change made there has already set the
    // flag and is not told twice.
    if (stage && stage->fullScreen() != _isFullScreen) {
        _isFullScreen = stage->fullScreen();
        dispatch(FULL_SCREEN_CHANGE);
    }
    // Last, so that what the listeners rebuild is not seen half done.
    systemManager()->displayRoot()->setVisible(true);
}

bool ResizeManager::isFullScreenAvailable() const {
    return systemManager()->stage() != nullptr;
}

void ResizeManager::setFullScreen(bool isFullScreen) {
    if (_isFullScreen == isFullScreen || !isFullScreenAvailable())
        return;
    // Set before the stage is told, so that an update during that call sees no difference to
    // report.
    _isFullScreen = isFullScreen;
    systemManager()->stage()->setFullScreen(isFullScreen);
    dispatch(FULL_SCREEN_CHANGE);
}
