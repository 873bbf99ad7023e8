// The standard button: any part of a drawing that can be pressed.
//
//     attach<ZButton>("BtnPlay").click([this] { play(); });
//
// Where the drawing has parts named "up", "over", "down" or "disabled", each is shown in its state; otherwise
// the whole button takes that state's filter. A part "hit" is where it can be touched, "label" carries its
// text.
#pragma once

#include "framework/components/Component.h"
#include "platform/display/OneFinger.h"
#include "platform/motion/Tween.h"

#include <array>

class ButtonPictures;
class Filter;

class ZButton : public Component {
public:
    static constexpr int STATE_UP = 0, STATE_OVER = 1, STATE_DOWN = 2, STATE_DISABLED = 3, STATES = 4;
    static constexpr float MAX_DRAG_DIST = 50; // a finger that leaves the button by more gives up its press
    static constexpr const char* DEFAULT_CLICK_SOUND = "zbutton_default";
    static constexpr Event<> TRIGGERED{"triggered"}; // before the click's callbacks

    // A number that moves while a state is shown: of the state's part, or of one inside it.
    struct StateTween {
        std::string path; // "" for the part itself
        Property property;
        float value;
    };

    std::string viewNameLabel = "label"; // the path of the label; read when a view is assigned

    ZButton& setView(std::shared_ptr<DisplayObject> view) {
        setViewObject(std::move(view));
        return *this;
    }
    // Called when a finger that came down on the button goes up again.
    ZButton& click(std::function<void()> callback);
    // The same for a callback that is taken away again.
    using ClickId = int;
    [[nodiscard]] ClickId addClick(std::function<void()> callback);
    void removeClick(ClickId click) { _clicks.erase(click); }

    std::string text() const;
    void setText(std::string text);
    using Component::text;
    bool enabled() const { return _enabled; }
    void setEnabled(bool enabled);
    int state() const { return _currentState; }

    void setClickSound(std::string name) { _clickSound = std::move(name); }
    void disableSound() { _soundEnabled = false; }
    void enableSound() { _soundEnabled = true; }

    ZButton& setStateFilter(int state, std::shared_ptr<Filter> filter);
    ZButton& setStateTween(int state, double introTime, std::vector<StateTween> properties,
                           double outroTime = 0);
    // Makes the place to touch larger than what is seen; 1 and 1 give the button its own again.
    bool expandTouchRegion(float factorX = 1, float factorY = 1);

protected:
    void beginView() override;
    void endView() override;
    virtual void changeState(int state);
    virtual void updateView();
    virtual void runClickCallbacks();
    virtual bool isGpuFiltersSupported() const { return true; } // else each state gets a picture of its own

    // The part of the current state, or the whole view.
    const std::shared_ptr<DisplayObject>& stateView() const;

    bool _isOver = false; // a button that lights up under the pointer sets it; it ends by itself

private:
    struct StateMotion {
        double introTime = 0, outroTime = 0;
        std::vector<StateTween> properties;
        std::vector<float> from; // where they stood before
    };

    void onTouch(const Touch& touch);
    bool insideHitArea(const Touch& touch) const;
    bool farOutside(const Touch& touch) const;
    void cancelPress();
    void endHover();
    void switchState();
    void move(bool appearing, std::function<void()> done);

    std::map<ClickId, std::function<void()>> _clicks;
    ClickId _lastClick = 0;
    std::shared_ptr<ButtonPictures> _pictures;
    std::array<std::shared_ptr<DisplayObject>, STATES> _stateViews;
    std::array<std::shared_ptr<Filter>, STATES> _filters;
    std::array<StateMotion, STATES> _motions;
    std::vector<std::shared_ptr<Tween>> _tweens;
    std::shared_ptr<DisplayObject> _hit;
    std::shared_ptr<Text> _label;
    std::optional<std::string> _text;
    std::string _clickSound = DEFAULT_CLICK_SOUND;
    int _currentState = STATE_UP, _targetState = STATE_UP;
    OneFinger _finger;
    bool _enabled = true, _isDown = false, _soundEnabled = true, _appearing = false, _expanded = false;
};
