// The window with its display tree, its frames and everything the player does to it.
#pragma once

#include "platform/display/Bitmap.h"
#include "platform/display/Container.h"
#include "platform/motion/Clock.h"
#include "platform/phone/Orientation.h"

#include <memory>
#include <string>

union SDL_Event;

struct Key {
    int code = 0;      // SDL's key code; 0 where only text was typed
    bool back = false; // the phone's back key; Escape on a desktop
    bool control = false, shift = false, alt = false;
    std::string typed;
};

struct StageSetup {
    std::string title = "The paper theatre";
    int width = 0; // without a size, 1280 x 960, or as much of that shape as the screen has room for
    int height = 0;
    bool offscreen = false; // no window, the same pictures
};

class Stage : public Container {
public:
    static constexpr Event<> RESIZED{"resized"};
    static constexpr Event<> FRAME{"enterFrame"};    // before each frame is drawn
    static constexpr Event<Key> KEY_DOWN{"keyDown"}; // stopEvent() consumes it; priorities count
    static constexpr Event<> ACTIVATED{"activate"};
    static constexpr Event<> DEACTIVATED{"deactivate"};
    static constexpr Event<> ORIENTATION_CHANGING{"orientationChanging"};

    // None without a usable display driver; `problem` says why.
    static std::shared_ptr<Stage> open(const StageSetup& setup, std::string* problem = nullptr);
    static Stage* current(); // the one that is open; none between tests
    ~Stage() override;

    Clock& clock(); // advanced every frame, a long one in short slices

    // Polls input, takes a step of the time that passed, draws and waits until the next frame is due. False
    // once the game has ended.
    bool runFrame();
    // What happens in a frame but for the drawing, with time given by hand; for tests and films.
    void step(double seconds);
    void render();
    void quit();
    void clear(); // ends all that stands on it, also what a finger or the pointer rests on

    // One point of the stage is one pixel.
    float stageWidth() const { return static_cast<float>(pixelWidth()); }
    float stageHeight() const { return static_cast<float>(pixelHeight()); }
    int pixelWidth() const;
    int pixelHeight() const;
    bool portrait() const { return stageHeight() > stageWidth(); }
    void resizeWindow(int width, int height);
    Orientation orientation() const;
    void setOrientation(Orientation orientation); // a quarter turn swaps the window's sides
    void setColor(Color color);                   // of what nothing covers
    bool fullScreen() const;
    void setFullScreen(bool on);
    void setKeepAwake(bool on);
    void setFrameRate(int framesPerSecond);
    void setPointer(bool hand); // the pointer over something that can be pressed
    void showPointer(bool shown);
    bool active() const;
    bool isOffscreen() const; // asked for, or because there is no display that can be reached

    // What the window tells, callable from tests and robots.
    void touch(int id, TouchPhase phase, Point global, bool cancelled = false);
    void key(const Key& key);
    void setActive(bool active);
    void loseContext(); // textures come back by themselves
    void stopTouch();   // ends the bubbling of the touch that is being told
    // For an object that means something else from now on: fingers that came down on it press nothing.
    void giveUpPresses(const DisplayObject& object);

    Bitmap picture();                                       // of the whole stage
    Bitmap picture(DisplayObject& object, float scale = 1); // of one branch, on nothing
    Bitmap picture(DisplayObject& object, const Matrix& placement, int width, int height);

    int drawCalls() const;          // of the last frame
    std::string driverInfo() const; // who draws, and with which version of OpenGL

    // The stage itself lies under a finger that touches nothing else.
    std::shared_ptr<DisplayObject> hitTest(Point local, bool forTouch = true) override;

private:
    struct Window;
    explicit Stage(std::unique_ptr<Window> window);
    void pollInput();
    void handle(const SDL_Event& event);
    void handleMouseButton(const SDL_Event& event);
    void handleFinger(const SDL_Event& event);
    void handleWindow(const SDL_Event& event);
    void resized(int pixelWidth, int pixelHeight);
    std::unique_ptr<Window> _window;
};
