/*
 * Runs the one open stage: its SDL window or offscreen canvas, its GL context, its input and its
 * frames. A frame goes through runFrame, which measures the time, turns SDL events into touches,
 * keys and changes of state, advances the clock by way of step, draws if something is out of date
 * and sleeps for what is left. The state behind this lies in Stage::Window, which goes down with
 * the stage, but hands an offscreen window and its context on to the next one. Listeners may let
 * go of the stage while they are being told something, so runFrame, step, touch, key and setActive
 * hold a shared pointer to it until they return.
 */
#include "platform/display/Stage.h"

#include "platform/display/Fingers.h"
#include "platform/display/Gpu.h"
#include "platform/display/LargePages.h"
#include "platform/display/Painter.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <chrono>
#include <cmath>

namespace {

// Set by the constructor and emptied by the destructor; while it is set, Stage::open refuses to
// open another.
Stage* openStage = nullptr;

// Stages without a window follow each other in one process, and draw with the same context: to make one takes
// longer than many such a stage is open.
struct {
    // This one alone tells whether there is a spare: Stage::open empties it when it takes the pair
    // and leaves `context` as it was.
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
} spare;

// Marks a place in `touching` that the next new finger may take.
constexpr SDL_FingerID LIFTED = -1;
// In seconds. After a pause of ten seconds the game goes on by one.
constexpr double LONGEST_STEP = 1;
constexpr double LONGEST_SLICE = 1.0 / 30;
constexpr int SLICES_MAX = 30; // as many as the longest frame has

bool isSideways(Orientation orientation) {
    return orientation == Orientation::ROTATED_LEFT || orientation == Orientation::ROTATED_RIGHT;
}

// Where the window opens. How high its title bar is, is known only once it is there.
SDL_Rect placeOnScreen(const StageSetup& setup, bool offscreen) {
    constexpr int WIDTH = 1280, HEIGHT = 960, TITLE_BAR = 40;
    SDL_Rect place{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, WIDTH, HEIGHT}, free;
    // Both sides must be given, or neither counts.
    if (setup.width > 0 && setup.height > 0) {
        place.w = setup.width;
        place.h = setup.height;
    } else if (!offscreen && SDL_GetDisplayUsableBounds(0, &free) == 0) {
        free.h -= TITLE_BAR;
        // Shrinks but never enlarges: 1920 x 520 usable pixels leave 480 below the title bar, so
        // the scale is 0.5 and the window 640 x 480.
        const float scale = std::min({1.0f, float(free.w) / WIDTH, float(free.h) / HEIGHT});
        place.w = int(WIDTH * scale);
        place.h = int(HEIGHT * scale);
        place.x = free.x + (free.w - place.w) / 2;
        place.y = free.y + (free.h - place.h) / 2;
    }
    return place;
}

// From a clock that does not jump when the time of day is set.
double secondsNow() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}

struct Stage::Window {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    // Made when setPointer first asks for it, and kept until the window goes.
    SDL_Cursor* hand = nullptr;
    std::unique_ptr<Painter> painter;
    std::shared_ptr<GpuTexture> screen; // what is drawn into without a window
    Clock clock;
    Fingers fingers;
    // The place in this list, counted from 1, is the finger's number for the rest of the program.
    std::vector<SDL_FingerID> touching;

    // The size of what is drawn, which on a dense screen is larger than the window's size as SDL
    // tells it.
    int pixelWidth = 0, pixelHeight = 0;
    Orientation orientation = Orientation::DEFAULT;
    Color color = 0;
    double lastFrame = 0, secondsPerFrame = 1.0 / 60;
    bool hasRun = false; // in real time, and not only by the steps of a test
    bool offscreen = false, active = true, ended = false;
    bool keepsAwake = false;
    bool stale = true; // the window shows something else than the last frame

    ~Window();
    std::string openContext();
    bool isSeen() const;
    Point point(float windowX, float windowY) const;
    int fingerNumber(SDL_FingerID finger);
    std::shared_ptr<GpuTexture> canvas();
};

Stage::Window::~Window() {
    // What lives in the context goes before the context does.
    screen = nullptr;
    painter = nullptr;
    if (hand)
        SDL_FreeCursor(hand);
    if (offscreen && context) {
        static const int atExit = std::atexit(endGpuContext); // textures may outlive the driver
        static_cast<void>(atExit);
        // Returning here also leaves the video subsystem running, which the kept window needs.
        spare = {window, context};
        return;
    }
    if (context)
        SDL_GL_DeleteContext(context);
    endGpuContext();
    if (window)
        SDL_DestroyWindow(window);
    // Pairs with SDL_InitSubSystem in Stage::open, which makes a Window only after that has
    // worked. The checks above are for an open that failed halfway.
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

// Returns an empty string if it worked, or else SDL's reason.
std::string Stage::Window::openContext() {
    context = SDL_GL_CreateContext(window);
    if (!context)
        return SDL_GetError();
    newGpuContext();
    // Until this library is there, epoxy looks for it all over the disk at each function it is asked for.
    static void* const library = SDL_LoadObject("libGL.so.1");
    static_cast<void>(library);
    SDL_GL_SetSwapInterval(1);
    return {};
}

bool Stage::Window::isSeen() const {
    return !(SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN));
}

// From the window's units to pixels: in a window 800 wide with 1600 pixels, 100 becomes 200.
Point Stage::Window::point(float windowX, float windowY) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    return {windowX * pixelWidth / std::max(1, width), windowY * pixelHeight / std::max(1, height)};
}

// The system may give every touch a new id, so the numbers of lifted fingers are used again.
int Stage::Window::fingerNumber(SDL_FingerID finger) {
    // With fingers 1 and 2 down, lifting the first frees its place: the next new finger is 1
    // again, and the other stays 2 throughout.
    auto known = std::ranges::find(touching, finger);
    if (known == touching.end())
        known = std::ranges::find(touching, LIFTED);
    if (known == touching.end())
        known = touching.insert(known, finger);
    *known = finger;
    return int(known - touching.begin()) + 1;
}

// Kept from frame to frame, and made anew once the size has changed.
std::shared_ptr<GpuTexture> Stage::Window::canvas() {
    if (!screen || screen->width != pixelWidth || screen->height != pixelHeight)
        screen = std::make_shared<GpuTexture>(pixelWidth, pixelHeight);
    return screen;
}

Stage::Stage(std::unique_ptr<Window> window) : _window(std::move(window)) {
    openStage = this;
}

Stage::~Stage() {
    // While the children go, current() still gives this stage and the window is still there, as
    // members are destroyed after this body.
    removeAll();
    openStage = nullptr;
}

Stage* Stage::current() {
    return openStage;
}

std::shared_ptr<Stage> Stage::open(const StageSetup& setup, std::string* problem) {
    auto fail = [problem](const std::string& why) {
        if (problem)
            *problem = why;
        return nullptr;
    };
    if (openStage)
        return fail("a stage is open already");
    useLargePages();
    // The driver is chosen when the video subsystem starts, so this has to come before it.
    if (setup.offscreen)
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    // Otherwise SDL would make mouse events out of touches and touches out of mouse events, and
    // one press would be told twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO))
        return fail(SDL_GetError());

    auto window = std::make_unique<Window>();
    // Asks which driver is really running, since SDL can end up with this one without `setup`
    // asking for it.
    window->offscreen = SDL_GetCurrentVideoDriver() == std::string_view("offscreen");
    // These count for windows and contexts made afterwards, so they come before both.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    const SDL_Rect place = placeOnScreen(setup, window->offscreen);
    constexpr uint32_t FLAGS = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE;
    // The spare window brings its context along, so openContext is left out and just the size is
    // set.
    if (window->offscreen && spare.window) {
        window->window = std::exchange(spare.window, nullptr);
        window->context = spare.context;
        SDL_SetWindowSize(window->window, place.w, place.h);
    } else {
        window->window = SDL_CreateWindow(setup.title.c_str(), place.x, place.y, place.w, place.h, FLAGS);
        if (!window->window)
            return fail(SDL_GetError());
        if (std::string why = window->openContext(); !why.empty())
            return fail(why);
    }
    window->painter = std::make_unique<Painter>();
    if (window->offscreen) {
        window->pixelWidth = place.w;
        window->pixelHeight = place.h;
    } else {
        SDL_GL_GetDrawableSize(window->window, &window->pixelWidth, &window->pixelHeight);
    }
    // Without this, the first frame would measure its time from the beginning of the steady clock.
    window->lastFrame = secondsNow();
    // The constructor is private, which rules out std::make_shared.
    return std::shared_ptr<Stage>(new Stage(std::move(window)));
}

Clock& Stage::clock() {
    return _window->clock;
}

// Input comes before the step and the step before the drawing, so a touch can already show in the
// frame that polled it.
bool Stage::runFrame() {
    // Even a frame that is late gives uploads this much, or they would stand still on a slow
    // machine.
    constexpr double LEAST_UPLOAD_SECONDS = 0.001;
    auto alive = shared_from_this();
    double now = secondsNow();
    double passed = std::clamp(now - _window->lastFrame, 0.0, LONGEST_STEP);
    _window->lastFrame = now;
    // Asked once, in the first frame: llvmpipe draws with the processor, so its pictures lie in
    // ordinary memory.
    if (!std::exchange(_window->hasRun, true) && driverInfo().find("llvmpipe") != std::string::npos)
        touchLargePagesAhead();
    pollInput();
    step(passed);
    // While nobody can see the window, the game goes on, but neither draws nor keeps the screen from going
    // dark.
    const bool isSeen = _window->isSeen();
    isSeen && _window->keepsAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    if (isSeen && (_window->stale || !_window->painter->upToDate(*this)))
        render();
    // What is left of half a frame is for pictures that will be needed soon.
    GpuTexture::continueUploads(
        std::max(LEAST_UPLOAD_SECONDS, now + _window->secondsPerFrame / 2 - secondsNow()));
    // Counted from the start of the frame. If 5 of 16.7 milliseconds are used up, 11.7 are left
    // and the delay is 11, as the fraction is cut off.
    double rest = now + _window->secondsPerFrame - secondsNow();
    if (rest > 0.001)
        SDL_Delay(uint32_t(rest * 1000));
    return !_window->ended;
}

void Stage::step(double seconds) {
    auto alive = shared_from_this();
    _window->fingers.rest(*this);
    // Told once for each step, before the clock moves, however many slices follow.
    dispatch(FRAME);
    // A long frame is many short ones, so that nothing starts after what should have ended it.
    Clock& clock = _window->clock;
    const double end = clock.now() + seconds;
    // 0.1 seconds make 3 slices; the 0.01 keeps a rounding error from making it 4. A step of 0
    // still gets one slice, and one of 5 seconds gets 30 longer ones.
    const int slices = std::clamp(int(std::ceil(seconds / LONGEST_SLICE - 0.01)), 1, SLICES_MAX);
    for (int slice = 1; slice < slices; slice++)
        clock.advance(seconds / slices);
    // The last slice goes up to `end` itself, so rounding in the others does not add up.
    clock.advance(end - clock.now());
}

void Stage::render() {
    // Cleared before the drawing, so that a setColor in the middle of it still leads to another
    // frame.
    _window->stale = false;
    // Framebuffer 0 is the window's own.
    GpuTarget target{0, _window->pixelWidth, _window->pixelHeight, true};
    if (_window->offscreen)
        target = {_window->canvas()->framebuffer(), _window->pixelWidth, _window->pixelHeight, false};
    target.color = _window->color;
    _window->painter->drawFrame(*this, target);
    if (!_window->offscreen)
        SDL_GL_SwapWindow(_window->window);
}

void Stage::quit() {
    // runFrame reads this at its end, so a frame that is under way is finished first.
    _window->ended = true;
    setActive(false); // the phone's notices count from now
}

void Stage::pollInput() {
    // Small moves of one finger between two frames count as one. A long way is told step by step, so that a
    // line over gems misses none of them, however few pictures a slow phone shows.
    const float longestStep = 0.01f * std::hypot(stageWidth(), stageHeight());
    // The motion that has not been told yet: `start` is where the waiting stretch began, `place`
    // where it has got to.
    struct Move {
        int finger = 0;
        Point start, place;
        bool waits = false;
    } move;
    auto tellMove = [&] {
        if (std::exchange(move.waits, false))
            touch(move.finger, TouchPhase::MOVED, move.place);
    };
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        const bool mouse = event.type == SDL_MOUSEMOTION, finger = event.type == SDL_FINGERMOTION;
        if (mouse || finger) {
            int id = mouse ? Fingers::MOUSE : _window->fingerNumber(event.tfinger.fingerId);
            // SDL gives the mouse in window units, but fingers as shares of the window from 0 to
            // 1.
            Point place = mouse ? _window->point(event.motion.x, event.motion.y)
                                : Point{event.tfinger.x * stageWidth(), event.tfinger.y * stageHeight()};
            // On 1600 x 1200 pixels the longest step is 20. Moves to 0, 8, 16 and 24 are told as
            // 16 when 24 arrives, and 24 begins a new stretch.
            if (id != move.finger || (place - move.start).length() > longestStep)
                tellMove();
            move = {id, move.waits ? move.start : place, place, true};
            continue;
        }
        // Any other event has to find the finger where it had got to, so the waiting move is told
        // first.
        tellMove();
        handle(event);
    }
    tellMove();
}

void Stage::handle(const SDL_Event& event) {
    switch (event.type) {
    case SDL_QUIT:
        quit();
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        handleMouseButton(event);
        break;
    case SDL_FINGERDOWN:
    case SDL_FINGERUP:
        handleFinger(event);
        break;
    case SDL_KEYDOWN: {
        int code = event.key.keysym.sym, held = event.key.keysym.mod;
        const bool back = code == SDLK_AC_BACK || code == SDLK_ESCAPE;
        if (back && event.key.repeat)
            break; // held, it would close one thing after the other
        key({.code = code,
             .back = back,
             .control = (held & KMOD_CTRL) != 0,
             .shift = (held & KMOD_SHIFT) != 0,
             .alt = (held & KMOD_ALT) != 0});
        break;
    }
    case SDL_TEXTINPUT:
        // Typed text has no key code. A letter can thus come twice, once as a key that went down
        // and once as text.
        key({.typed = event.text.text});
        break;
    case SDL_APP_WILLENTERBACKGROUND:
        setActive(false);
        break;
    case SDL_APP_DIDENTERFOREGROUND:
        setActive(true);
        break;
    case SDL_RENDER_DEVICE_RESET: // the phone has taken the context and opened a new one
        _window->context = SDL_GL_GetCurrentContext();
        newGpuContext();
        _window->painter->contextLost();
        break;
    case SDL_WINDOWEVENT:
        handleWindow(event);
        break;
    }
}

void Stage::handleMouseButton(const SDL_Event& event) {
    if (event.button.button != SDL_BUTTON_LEFT)
        return;
    const Point place = _window->point(event.button.x, event.button.y);
    touch(Fingers::MOUSE, event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::BEGAN : TouchPhase::ENDED, place);
    // The mouse is still there after the button is up, which a lifted finger is not.
    if (event.type == SDL_MOUSEBUTTONUP)
        touch(Fingers::MOUSE, TouchPhase::HOVER, place);
}

void Stage::handleFinger(const SDL_Event& event) {
    const int id = _window->fingerNumber(event.tfinger.fingerId);
    touch(id, event.type == SDL_FINGERDOWN ? TouchPhase::BEGAN : TouchPhase::ENDED,
          {event.tfinger.x * stageWidth(), event.tfinger.y * stageHeight()});
    // The place is freed after the touch is told; from then on another finger may get the number.
    if (event.type == SDL_FINGERUP)
        _window->touching[id - 1] = LIFTED;
}

void Stage::handleWindow(const SDL_Event& event) {
    if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
        setActive(false);
    if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED)
        setActive(true);
    // The system has uncovered the window, so the next frame draws even if nothing on the stage
    // has changed.
    if (event.window.event == SDL_WINDOWEVENT_EXPOSED)
        _window->stale = true;
    // The event tells the size in window units, so the pixels are asked for.
    if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED && !_window->offscreen) {
        int width = 0, height = 0;
        SDL_GL_GetDrawableSize(_window->window, &width, &height);
        resized(width, height);
    }
}

int Stage::pixelWidth() const {
    return _window->pixelWidth;
}

int Stage::pixelHeight() const {
    return _window->pixelHeight;
}

// Offscreen the new size counts at once. A window's size comes back as an event, and handleWindow
// passes it on.
void Stage::resizeWindow(int width, int height) {
    if (_window->offscreen)
        resized(width, height);
    else
        SDL_SetWindowSize(_window->window, width, height);
}

void Stage::resized(int pixelWidth, int pixelHeight) {
    // A size of zero is ignored, and the same size again tells nobody.
    if (pixelWidth <= 0 || pixelHeight <= 0 ||
        (pixelWidth == _window->pixelWidth && pixelHeight == _window->pixelHeight))
        return;
    _window->pixelWidth = pixelWidth;
    _window->pixelHeight = pixelHeight;
    _window->painter->drawAllAnew();
    dispatch(RESIZED);
}

Orientation Stage::orientation() const {
    return _window->orientation;
}

void Stage::setOrientation(Orientation orientation) {
    if (orientation == _window->orientation)
        return;
    // Listeners still find the old orientation and the old size.
    dispatch(ORIENTATION_CHANGING);
    // From ROTATED_LEFT to ROTATED_RIGHT is a half turn and leaves the size alone; from upright to
    // either, 1280 x 960 becomes 960 x 1280.
    const bool isQuarterTurn = isSideways(orientation) != isSideways(_window->orientation);
    _window->orientation = orientation;
    if (isQuarterTurn)
        resizeWindow(pixelHeight(), pixelWidth());
}

void Stage::setColor(Color color) {
    _window->color = color;
    _window->stale = true;
}

bool Stage::fullScreen() const {
    return SDL_GetWindowFlags(_window->window) & SDL_WINDOW_FULLSCREEN;
}

void Stage::setFullScreen(bool on) {
    SDL_SetWindowFullscreen(_window->window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

// Takes effect in the next runFrame, which also looks at whether the window can be seen.
void Stage::setKeepAwake(bool on) {
    _window->keepsAwake = on;
}

void Stage::setFrameRate(int framesPerSecond) {
    // Zero and less count as one frame in a second.
    _window->secondsPerFrame = 1.0 / std::max(1, framesPerSecond);
}

void Stage::setPointer(bool hand) {
    if (hand && !_window->hand)
        _window->hand = SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND);
    SDL_SetCursor(hand ? _window->hand : SDL_GetDefaultCursor());
}

void Stage::showPointer(bool shown) {
    SDL_ShowCursor(shown);
}

bool Stage::active() const {
    return _window->active;
}

bool Stage::isOffscreen() const {
    return _window->offscreen;
}

void Stage::touch(int id, TouchPhase phase, Point global, bool cancelled) {
    auto alive = shared_from_this();
    _window->fingers.touch(*this, id, phase, global, cancelled);
}

void Stage::stopTouch() {
    _window->fingers.stop();
}

void Stage::giveUpPresses(const DisplayObject& object) {
    _window->fingers.giveUp(object);
}

void Stage::key(const Key& key) {
    auto alive = shared_from_this();
    dispatch(KEY_DOWN, key);
}

void Stage::setActive(bool active) {
    // Leaving a game can bring both a lost focus and the move to the background; listeners hear of
    // it once.
    if (active == _window->active)
        return;
    auto alive = shared_from_this();
    _window->active = active;
    if (!active) {
        // Touches are cancelled before DEACTIVATED is told, but active() is false already.
        _window->fingers.cancel(*this);
        // Phones take the context only from a game that is in the background.
        _window->painter->keepCanvases();
    }
    dispatch(active ? ACTIVATED : DEACTIVATED);
}

void Stage::loseContext() {
    // Has to come first, as canvases can be read only while their context exists.
    _window->painter->keepCanvases();
    SDL_GL_DeleteContext(_window->context);
    _window->openContext();
    _window->painter->contextLost();
}

Bitmap Stage::picture() {
    std::shared_ptr<GpuTexture> canvas = _window->canvas();
    _window->painter->drawFrame(
        *this, {canvas->framebuffer(), _window->pixelWidth, _window->pixelHeight, false, _window->color});
    // This frame went into the canvas and not to the window, so the next runFrame has to draw
    // again.
    _window->stale = true;
    Bitmap picture = canvas->read();
    // With a window, render has no use for the canvas; offscreen it is drawn into again.
    if (!_window->offscreen)
        _window->screen = nullptr;
    return picture;
}

Bitmap Stage::picture(DisplayObject& object, float scale) {
    Rect area = object.ownBounds();
    // Moves the object's top left corner to 0: with area.x = -10 and scale 2, the shift is 20.
    // Fractions of a pixel at the far edges are cut off.
    return picture(object, {scale, 0, 0, scale, -area.x * scale, -area.y * scale}, int(area.width * scale),
                   int(area.height * scale));
}

Bitmap Stage::picture(DisplayObject& object, const Matrix& placement, int width, int height) {
    if (width <= 0 || height <= 0)
        return {};
    GpuTexture canvas(width, height);
    _window->painter->drawInto(canvas, object, placement);
    return canvas.read();
}

int Stage::drawCalls() const {
    return _window->painter->drawCalls();
}

std::string Stage::driverInfo() const {
    const auto ask = [](GLenum what) {
        // Null if there is no current context.
        const GLubyte* text = glGetString(what);
        return std::string(text ? reinterpret_cast<const char*>(text) : "unknown");
    };
    return ask(GL_RENDERER) + ", " + ask(GL_VERSION);
}

std::shared_ptr<DisplayObject> Stage::hitTest(Point local, bool forTouch) {
    // A search that is not for a touch leaves out this check, and so finds a hidden stage too.
    if (forTouch && (!visible() || !touchable()))
        return nullptr;
    auto hit = Container::hitTest(local, forTouch);
    return hit ? hit : shared_from_this();
}

void Stage::clear() {
    // Fingers forget what they rest on before it is removed.
    _window->fingers.forget();
    // From the last child down, with the count asked anew each time, since removing one may change
    // the others.
    while (count() > 0)
        remove(at(count() - 1).get());
}
