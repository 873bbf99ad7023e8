// The standard button:
//
//     attach<ZButton>("BtnPlay").click([this] { play(); });
#pragma once

#include "framework/Component.h"

class ZButton : public Component {
public:
    // Called when a finger came down on the button and went up there.
    ZButton& click(std::function<void()> callback);

private:
    void beginView() override;

    std::vector<std::function<void()>> _clicks;
};
