// A component whose view suits the way the phone is held: where there is a drawing for each way, it is built
// anew when the phone is turned. So it is when other art is shown; a change of size only places it anew.
#pragma once

#include "framework/components/GUIComponent.h"

class GUIComponentExt : public GUIComponent {
protected:
    std::string viewClassName() const override;
    // One for both ways of holding a phone, or one for each. A desktop has its own, or else the landscape
    // one.
    void setViewClassName(const std::string& name) { setViewClassNames(name, name); }
    void setViewClassNames(std::string portrait, std::string landscape, std::string desktop = {});

    virtual void recreateView(); // ends the view and builds it anew
    virtual void onAppResize();  // places every part of the view anew

    void beginView() override;

    bool isRotatable = true;

private:
    std::string _portrait, _landscape, _desktop;
};
