// The window with its display tree, its frames and everything the player does to it.
#pragma once

#include "platform/Bitmap.h"
#include "platform/Clock.h"
#include "platform/Container.h"

#include <memory>
#include <string>

struct Key {
    int code = 0;      // SDL's key code
    bool back = false; // the phone's back key; Escape on a desktop
    bool control = false, shift = false;
    std::string typed;
};

struct StageSetup {
    std::string title = "The paper theatre";
    int width = 1280;
    int height = 960;
    bool resizable = true;
    bool offscreen = false; // no window, the same pictures
};

class Stage : public Container {
public:
    static constexpr Event<> RESIZED{"resized"};
    static constexpr Event<> FRAME{"enterFrame"};    // before each frame is drawn
    static constexpr Event<Key> KEY_DOWN{"keyDown"}; // stopEvent() consumes it; priorities count
    static constexpr Event<Key> KEY_UP{"keyUp"};
    static constexpr Event<> ACTIVATED{"activate"};
    static constexpr Event<> DEACTIVATED{"deactivate"};
    static constexpr Event<> CONTEXT_LOST{"contextLost"}; // textures come back by themselves
    static constexpr Event<> CLOSING{"closing"};          // the player closed the window

    // None without a usable display driver; `problem` says why.
    static std::shared_ptr<Stage> open(const StageSetup& setup, std::string* problem = nullptr);
    static Stage* current(); // the one that is open; none between tests
    ~Stage() override;

    Clock& clock(); // advanced once a frame, with everything on it

    // Polls input, advances the clock by the time that passed, draws. False once the game has ended.
    bool runFrame();
    // The same with time given by hand; for tests and films.
    void step(double seconds);
    void render();
    void quit();

    // The stage's own size is in points; `contentScale` pixels make one point.
    float stageWidth() const;
    float stageHeight() const;
    float contentScale() const;
    int pixelWidth() const;
    int pixelHeight() const;
    bool portrait() const { return stageHeight() > stageWidth(); }
    // Stage points are window points times this: the whole design scaled onto the window.
    void setDesignSize(float width, float height);
    void resizeWindow(int width, int height);
    bool fullScreen() const;
    void setFullScreen(bool on);
    void setKeepAwake(bool on);
    void setFrameRate(int framesPerSecond);
    void setPointer(bool hand); // the pointer over something that can be pressed
    bool active() const;

    // What the window tells, callable from tests and robots.
    void touch(int id, TouchPhase phase, Point global, bool cancelled = false);
    void key(const Key& key, bool down = true);
    void setActive(bool active);
    void loseContext();

    Bitmap picture();                                       // of the whole stage
    Bitmap picture(DisplayObject& object, float scale = 1); // of one branch, on nothing

    int drawCalls() const; // of the last frame

private:
    struct Window;
    explicit Stage(std::unique_ptr<Window> window);
    std::unique_ptr<Window> _window;
};
