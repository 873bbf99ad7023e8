// The buttons in the lower left corner of the maps and the home: the settings, the phone's games service, and
// a guest's login. They are drawn in the group "SettingsButtons":
//
//     attach<CornerButtons>("SettingsButtons");
#pragma once

#include "framework/components/Component.h"

class CornerButtons : public Component {
    void assignView() override;
    void placeParts() override;
};
