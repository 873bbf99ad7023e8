// The part of a dialog that asks to see the player's friends, over the place where they would be.
//
//     _permission = &attach<AskPermissionFriendPanel>("PermissionShowFriendsMail");
//     _permission->onUpdate = [this](bool isGranted) { ... };
#pragma once

#include "framework/components/Component.h"

class AskPermissionFriendPanel : public Component {
public:
    // The names of its parts, which count when it gets its view.
    std::string descriptionName = "txt", buttonName = "BtnOK";
    std::string buttonText = "ok_btn";               // the text's name
    std::string descriptionText = "solve_friends_3"; // the text's name
    std::function<void(bool isGranted)> onUpdate;    // after the player has answered

    void setVisible(bool isVisible);

private:
    void assignView() override;
    void updateTexts() override;
};
