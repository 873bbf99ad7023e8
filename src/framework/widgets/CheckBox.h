// A button that carries a tick, which each click sets or takes away.
#pragma once

#include "framework/widgets/ZButton.h"

class CheckBox : public ZButton {
public:
    static constexpr Event<> CHANGE{"change"};

    std::string viewNameCheck = "check"; // the path of the tick; read when a view is assigned

    bool checked() const { return _checked; }
    void setChecked(bool checked);
    bool toggle(); // the new state

protected:
    void beginView() override;
    void endView() override;
    void updateView() override;
    void runClickCallbacks() override; // they see the new state

private:
    std::shared_ptr<DisplayObject> _tick;
    Container* _home = nullptr; // where the tick was drawn
    Point _place;               // and at which place there
    bool _checked = false;
};
