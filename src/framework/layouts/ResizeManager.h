// The size of the screen, and how the art, drawn for one wide size, is scaled onto it. One update tells first
// that the screen turned, then that other art is shown, then that the size changed: so a view is built anew
// before it is placed anew.
#pragma once

#include "core/BaseManager.h"
#include "core/Lock.h"
#include "platform/basics/Geometry.h"
#include "platform/motion/Clock.h"
#include "platform/phone/Orientation.h"

class DisplayObject;

class ResizeManager : public BaseManager {
public:
    static constexpr const char* LOG = "framework.resize.manager";
    static constexpr Event<> RESIZE{"resize"}, FULL_SCREEN_CHANGE{"fullScreenChange"},
        ORIENTATION_CHANGE{"orientationChange"}, QUALITY_TYPE_CHANGE{"qualityTypeChange"};
    static constexpr int DELAY_SWITCH_AUTOORIENTS = 2000; // milliseconds

    void initialize(SystemManager& systemManager) override;
    void dispose() override;

    int stageWidth() const { return _stageWidth; } // pixels of the screen
    int stageHeight() const { return _stageHeight; }
    int appWidth() const { return _appWidth; } // pixels of the art, always wide
    int appHeight() const { return _appHeight; }
    int appLeft() const { return (_stageWidth - _appWidth) / 2; }
    int appTop() const { return (_stageHeight - _appHeight) / 2; }
    // Screen pixels for one of the art, and the smaller of both. A phone held upright turns the art.
    float appScaleX() const { return _appScaleX; }
    float appScaleY() const { return _appScaleY; }
    float appScale() const { return _appScaleX < _appScaleY ? _appScaleX : _appScaleY; }
    bool isPortraitOrientation() const { return _isPortrait; }
    // The screen's rectangle in the coordinates of something that lies on it. Whoever places parts along the
    // edges measures with this: while a turn waits, the edges of the window are others.
    Rect screenIn(const DisplayObject& part) const;

    // While it is held no view is built anew for a turned screen. A window that changes its shape all the
    // same shows the present layout scaled to fit, and the turn is told when the last hold has ended.
    Lock& rotationLock() { return _rotationLock; }
    // Whether the picture follows a phone that is turned: only once the lock has been free for a while.
    bool isOrientationRotateAvailable() const { return _isRotateAvailable; }

    // The size that the art is drawn for; 2048 x 1536 unless told, and for 0.
    void setInitialHDAssetsSize(int width, int height);
    int initialHDWidth() const { return _designWidth; }
    int initialHDHeight() const { return _designHeight; }

    bool isFullScreenAvailable() const;
    bool isFullScreen() const { return _isFullScreen; }
    void setFullScreen(bool isFullScreen);
    void toggleFullScreen() { setFullScreen(!_isFullScreen); }

private:
    void stageResized();
    void rotationLockChanged(bool isHeld);
    void followDevice();
    void update();
    void fitLayoutInto(int width, int height);

    int _designWidth = 2048, _designHeight = 1536;
    int _stageWidth = 0, _stageHeight = 0, _appWidth = 0, _appHeight = 0;
    float _appScaleX = 1, _appScaleY = 1;
    bool _isPortrait = false, _isFullScreen = false;
    std::string_view _qualityType;
    Listener _stageListener, _orientationListener;
    CallId _update = 0, _poll = 0, _permission = 0;
    bool _isTurnWaiting = false, _canAutoOrient = false, _isRotateAvailable = true;
    Orientation _deviceOrientation = Orientation::DEFAULT; // the last one that was followed
    std::shared_ptr<DisplayObject> _frame;                 // around the layout, while a turn waits
    Lock _rotationLock{[this](bool isHeld) { rotationLockChanged(isHeld); }};
};
